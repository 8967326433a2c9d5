import { filter } from "../../utils/bridge/marks";

const units = ["KB", "MB", "GB", "TB"] as const;

/** Rounds up to tenths, so that no file seems to be empty. */
export function formatBytes(size: number): string {
  let power = units.length;
  while (power > 1 && size < 1024 ** power) power--;
  return `${Math.ceil((size * 10) / 1024 ** power) / 10} ${units[power - 1]}`;
}

filter(formatBytes, "formatBytes");
