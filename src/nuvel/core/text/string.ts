import { CRC32 } from "../crc32";
import { toFloat } from "../math";
import { getRawMessage } from "./messages";

export { format } from "./format";

export function escapeRegExp(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|/-]/g, "\\$&");
}

/** "max-width" becomes "maxWidth". */
export function toCamelCase(text: string): string {
  return text.replace(/-([a-z])/gi, (_, letter: string) => letter.toUpperCase());
}

/** "maxWidth" becomes "max-width". */
export function toDashCase(text: string): string {
  return text.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
}

/**
 * The number that a person typed or the formatter wrote. Point and comma both serve as decimal point;
 * a single separator that groups exactly three digits is the thousands separator of the locale.
 */
export function parseNumber(text: string): number {
  const compact = text.replace(/[\s']/g, "");
  const separators = compact.match(/[.,]/g) ?? [];
  const last = separators.at(-1);
  if (!last) {
    return toFloat(compact);
  }
  const isRepeated = separators.length > 1 && separators.every((separator) => separator === last);
  const isGroup =
    separators.length === 1 &&
    last === getRawMessage("nuvel.thousandsSep") &&
    /^[+-]?\d{1,3}[.,]\d{3}$/.test(compact);
  const position = isRepeated || isGroup ? -1 : compact.lastIndexOf(last);
  const digits = (part: string) => part.replace(/[.,]/g, "");
  return position < 0
    ? toFloat(digits(compact))
    : toFloat(`${digits(compact.slice(0, position))}.${compact.slice(position + 1)}`);
}

const naturalOrder = new Intl.Collator(undefined, { numeric: true });

/** Orders "Page 2" before "Page 10". */
export function naturalSort(a: string, b: string): number {
  return naturalOrder.compare(a, b);
}

/** The unsigned CRC-32 of the text in UTF-8. */
export function crc32(text: string): number {
  return new CRC32().updateArrayBuffer(new TextEncoder().encode(text)).getChecksum();
}
