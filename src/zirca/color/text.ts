import { IllegalArgumentError } from "../errors";

/** What a number in a colour text is divided by, without and with "%". An absent way is an error. */
export interface Scale {
  readonly plain?: number;
  readonly percent?: number;
}

export const ALPHA: Scale = { plain: 1 };

/** The fractions of a text such as "rgb(10%, 20, 3.5)", or null when it is not of that form. */
export function readFunction(
  text: string,
  name: string,
  scales: readonly Scale[],
): number[] | null {
  const match = /^\s*([a-z-]+)\s*\(([^()]*)\)\s*$/i.exec(text);
  const parts = match?.[2].split(",");
  if (match?.[1].toLowerCase() !== name || parts?.length !== scales.length) return null;
  const fractions = parts.map((part, i) => readFraction(part.trim(), scales[i]));
  return fractions.every((fraction) => fraction !== null) ? fractions : null;
}

/** A number without digits is 0. */
function readFraction(text: string, scale: Scale): number | null {
  const match = /^(\d*(?:\.\d+)?)\s*(%?)$/.exec(text);
  const divisor = match?.[2] ? scale.percent : scale.plain;
  return match && divisor ? Number(match[1]) / divisor : null;
}

/** The fractions of a text such as "#ff8000", or null when it has not this many digits. */
export function readHexadecimal(text: string, digits: 3 | 6 | 8): number[] | null {
  const match = /^#([0-9a-f]+)$/i.exec(text.trim());
  if (match?.[1].length !== digits) return null;
  const pairs = digits === 3 ? match[1].replace(/./g, "$&$&") : match[1];
  return pairs.match(/../g)!.map((pair) => Number.parseInt(pair, 16) / 255);
}

/** The shortest text of the rounded number. */
export function writeNumber(value: number, decimals: number): string {
  return String(Number(value.toFixed(decimals)));
}

export function toPercent(fraction: number): string {
  return `${writeNumber(100 * fraction, 3)}%`;
}

export function toByte(fraction: number): number {
  return Math.round(255 * fraction);
}

/** Equal to five decimals, more than the JSON forms keep. */
export function areClose(a: readonly number[], b: readonly number[]): boolean {
  return a.every((value, i) => Math.round(value * 100000) === Math.round(b[i] * 100000));
}

/** What a text was read as, or an error that names the text. */
export function demandColor<C>(color: C | null | undefined, kind: string, text: string): C {
  if (!color) throw new IllegalArgumentError(`Unable to parse ${kind}: ${text}`);
  return color;
}
