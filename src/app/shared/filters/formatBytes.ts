import { filter } from "../../utils/bridge/marks";
import { languageTag } from "./localizeDate";

const units = ["kilobyte", "megabyte", "gigabyte", "terabyte"] as const;

/** Rounds up to tenths, so that no file seems to be empty. */
export function formatBytes(size: number): string {
  let power = units.length;
  while (power > 1 && size < 1024 ** power) power--;
  const amount = Math.ceil((size * 10) / 1024 ** power) / 10;
  return amount.toLocaleString(languageTag(), { style: "unit", unit: units[power - 1] });
}

filter(formatBytes, "formatBytes");
