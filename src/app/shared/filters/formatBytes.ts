import { filter } from "../../utils/bridge/marks";
import { languageTag } from "./localizeDate";

const UNITS = [
  ["KB", "kilobyte"],
  ["MB", "megabyte"],
  ["GB", "gigabyte"],
  ["TB", "terabyte"],
] as const;

/** Rounds up to tenths, so that no file seems to be empty. */
function measure(size: number) {
  let power = UNITS.length;
  while (power > 1 && size < 1024 ** power) power--;
  const [symbol, unit] = UNITS[power - 1];
  return { amount: Math.ceil((size * 10) / 1024 ** power) / 10, symbol, unit };
}

/** The same in every language. */
export function formatBytes(size: number): string {
  const { amount, symbol } = measure(size);
  return `${amount} ${symbol}`;
}

/** As customers write it: "1,5 Mo" in French. */
export function localizeBytes(size: number): string {
  const { amount, unit } = measure(size);
  return amount.toLocaleString(languageTag(), { style: "unit", unit });
}

filter(formatBytes, "formatBytes");
