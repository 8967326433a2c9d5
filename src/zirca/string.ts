import { isDecimal } from "./string/characters";

export * from "./string/characters";
export * from "./string/encoding";
export * from "./string/escapes";
export * from "./string/format";

/** `foo bar`, `foo_bar` and `FOO-BAR` become `fooBar`. */
export function toCamelCase(text: string): string {
  return text.toLowerCase().replace(/[ _-]([a-z])/g, (_, letter: string) => letter.toUpperCase());
}

/** `fooBar` becomes `foo-bar`. */
export function toDashCase(text: string): string {
  return text.replace(/[A-Z]/g, "-$&").toLowerCase();
}

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();
}

/** Characters to remove: those of a text, or a list of single characters. */
export type CharacterSet = string | readonly string[];

export function strip(s: string, chars: CharacterSet): string {
  return stripStart(stripEnd(s, chars), chars);
}

export function stripStart(s: string, chars: CharacterSet): string {
  let start = 0;
  while (start < s.length && chars.includes(s[start])) start++;
  return s.slice(start);
}

export function stripEnd(s: string, chars: CharacterSet): string {
  let end = s.length;
  while (end > 0 && chars.includes(s[end - 1])) end--;
  return s.slice(0, end);
}

/** The first of the shortest texts; null when none is given. */
export function shortest(...texts: readonly string[]): string | null {
  return texts.length
    ? texts.reduce((best, text) => (text.length < best.length ? text : best))
    : null;
}

/** The first of the longest texts; null when none is given. */
export function longest(...texts: readonly string[]): string | null {
  return texts.length
    ? texts.reduce((best, text) => (text.length > best.length ? text : best))
    : null;
}

const collator = new Intl.Collator();

/** Orders texts as people expect: `img2` before `img10`, without regard to case. */
export function naturalCompare(a: unknown, b: unknown): number {
  const runsA = String(a).match(/\d+|\D+/g) ?? [];
  const runsB = String(b).match(/\d+|\D+/g) ?? [];
  const common = Math.min(runsA.length, runsB.length);
  for (let i = 0; i < common; i++) {
    const runA = runsA[i];
    const runB = runsB[i];
    if (isDecimal(runA[0]) && isDecimal(runB[0])) {
      const valueA = Number(runA);
      const valueB = Number(runB);
      if (valueA !== valueB) return valueA < valueB ? -1 : 1;
    }
    const order = collator.compare(runA.toLowerCase(), runB.toLowerCase());
    if (order !== 0) return order;
  }
  return runsA.length - runsB.length;
}
