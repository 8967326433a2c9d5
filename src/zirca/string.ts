import { IllegalArgumentError } from "./errors";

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

const XML_ESCAPES: Readonly<Record<string, string>> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&apos;",
};

export function escapeXml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => XML_ESCAPES[character]);
}

/** The text as a string of a style sheet, which it can't break out of. */
export function quoteCSS(text: string): string {
  const toEscape = (character: string) => `\\${toHex(character.charCodeAt(0))} `;
  return `'${text.replace(/['\\\n\r\f]/g, toEscape)}'`;
}

/** Escapes control characters only; a backslash in the text stays as it is. */
export function escapeBackslashes(text: string): string {
  return text.replace(/\p{Cc}/gu, (character) => JSON.stringify(character).slice(1, -1));
}

const CONTROL_LETTERS: Readonly<Record<string, string>> = {
  n: "\n",
  r: "\r",
  t: "\t",
  b: "\b",
  f: "\f",
  v: "\v",
};

/** Reads the escapes of a string literal. Octal escapes go up to `\377`, so `\400` is `\40` and a 0. */
export function unescapeBackslashes(text: string): string {
  return text.replace(
    /\\(?:([0-3][0-7]{2}|[0-7]{1,2})|u([0-9A-Fa-f]{4})|x([0-9A-Fa-f]{2})|(.))/g,
    (_, octal?: string, unit?: string, byte?: string, other?: string) => {
      if (other !== undefined) return CONTROL_LETTERS[other] ?? other;
      return String.fromCharCode(
        octal !== undefined ? parseInt(octal, 8) : parseInt((unit ?? byte)!, 16),
      );
    },
  );
}

const PLACEHOLDER = /%(?:(\d+)\$)?(\+)?('[\s\S]|[ 0])?(-)?(\d+)?(?:\.(\d+))?([%sdfFxXbceEou])/g;

/** The most decimals that the platform writes. */
const MAX_DECIMALS = 100;

/**
 * Fills the placeholders of `pattern`:
 * `%[number$][+][padding][-][width][.precision]type`, where padding is a blank, a 0 or an apostrophe
 * and any character. Padding goes outside the sign.
 */
export function format(pattern: string, ...args: readonly (string | number)[]): string {
  let count = 0;
  return pattern.replace(
    PLACEHOLDER,
    (
      _,
      argument?: string,
      plus?: string,
      padding?: string,
      left?: string,
      width?: string,
      precision?: string,
      type?: string,
    ) => {
      if (type === "%") return "%";
      count++;
      const value = args[(Number(argument ?? 0) || count) - 1];
      let text = convert(value, type!, precision === undefined ? undefined : Number(precision));
      if (plus && /[dfF]/.test(type!) && !text.startsWith("-")) text = `+${text}`;
      const pad = padding?.slice(-1) ?? " ";
      return left ? text.padEnd(Number(width ?? 0), pad) : text.padStart(Number(width ?? 0), pad);
    },
  );
}

function convert(value: string | number, type: string, precision?: number): string {
  const decimals = precision === undefined ? undefined : Math.min(precision, MAX_DECIMALS);
  switch (type) {
    case "c":
      return String.fromCharCode(Number(value));
    case "d":
      return String(Number(value) | 0);
    case "u":
      return String(Number(value) >>> 0);
    case "x":
      return (Number(value) >>> 0).toString(16);
    case "X":
      return (Number(value) >>> 0).toString(16).toUpperCase();
    case "o":
      return (Number(value) >>> 0).toString(8);
    case "b":
      return (Number(value) >>> 0).toString(2);
    case "f":
    case "F":
      return decimals === undefined ? String(value) : Number(value).toFixed(decimals);
    case "e":
      return Number(value).toExponential(decimals);
    case "E":
      return Number(value).toExponential(decimals).toUpperCase();
    default:
      return String(value).slice(0, precision);
  }
}

/** The value, rounded to a whole number, in lower-case hexadecimal digits. */
export function toHex(value: number, minLength = 0, padCharacter = "0"): string {
  return Math.round(value).toString(16).padStart(minLength, padCharacter);
}

const SIZE_PREFIXES = ["", "K", "M", "G", "T", "P", "E", "Z", "Y"];

export interface FormatSizeOptions extends Intl.NumberFormatOptions {
  /** 1024 (the default) gives KiB, MiB and so on; 1000 gives KB, MB. */
  readonly base?: number | null;
}

/** A number of bytes for people to read, such as `1.5 KiB`. A full 1024 bytes are still bytes. */
export function formatSize(
  size: number,
  locales?: string | readonly string[],
  { base, maximumFractionDigits = 2, ...options }: FormatSizeOptions = {},
): string {
  const step = base ?? 1024;
  let scaled = size;
  let prefix = 0;
  while (scaled > step && prefix < SIZE_PREFIXES.length - 1) {
    scaled /= step;
    prefix++;
  }
  const number = new Intl.NumberFormat(locales, { ...options, maximumFractionDigits });
  const binary = step === 1024 && prefix > 0 ? "i" : "";
  return `${number.format(scaled)} ${SIZE_PREFIXES[prefix]}${binary}B`;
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

export interface DecodeOptions {
  /** Decode leniently without the platform: malformed bytes are taken as they come. */
  readonly noTextDecoder?: boolean;
}

export function hasEncodingAPI(): boolean {
  return typeof TextEncoder === "function" && typeof TextDecoder === "function";
}

export function toUTF8(text: string): Uint8Array<ArrayBuffer> {
  const encoded = hasEncodingAPI() ? attempt(() => new TextEncoder().encode(text)) : undefined;
  return encoded ?? encodeUTF8(text);
}

export function fromUTF8(
  bytes: ArrayLike<number>,
  index?: number,
  length?: number,
  options?: DecodeOptions,
): string {
  const range = cutRange(bytes, index, length);
  return decodeWithPlatform("UTF-8", range, options) ?? decodeUTF8(range);
}

export { fromUTF8 as fromByteArray, toUTF8 as toByteArray };

export function isLatin1Compatible(text: string): boolean {
  return findNonLatin1(text) < 0;
}

export function toLatin1(text: string): Uint8Array<ArrayBuffer> {
  const bad = findNonLatin1(text);
  if (bad >= 0) throw new IllegalArgumentError(`Incompatible character at index ${bad}`);
  return Uint8Array.from({ length: text.length }, (_, i) => text.charCodeAt(i));
}

/** The platform reads Latin-1 as windows-1252, so that 0x80 is the euro sign. */
export function fromLatin1(
  bytes: ArrayLike<number>,
  index?: number,
  length?: number,
  options?: DecodeOptions,
): string {
  const range = cutRange(bytes, index, length);
  return decodeWithPlatform("ISO-8859-1", range, options) ?? fromCharCodes(range);
}

/** Few enough that they fit on the stack as arguments. */
const CODES_AT_ONCE = 8192;

/** A text of any length from its UTF-16 code units. */
export function fromCharCodes(codes: Uint8Array | Uint16Array): string {
  let text = "";
  for (let i = 0; i < codes.length; i += CODES_AT_ONCE) {
    text += String.fromCharCode(...codes.subarray(i, i + CODES_AT_ONCE));
  }
  return text;
}

function findNonLatin1(text: string): number {
  for (let i = 0; i < text.length; i++) {
    if (text.charCodeAt(i) > 0xff) return i;
  }
  return -1;
}

function cutRange(bytes: ArrayLike<number>, index = 0, length?: number): Uint8Array {
  const all = bytes instanceof Uint8Array ? bytes : Uint8Array.from(bytes);
  const start = Math.min(Math.max(index, 0), all.length);
  return all.subarray(start, start + Math.max(length ?? all.length, 0));
}

function decodeWithPlatform(
  label: string,
  bytes: Uint8Array,
  options?: DecodeOptions,
): string | undefined {
  if (options?.noTextDecoder || !hasEncodingAPI()) return undefined;
  return attempt(() => new TextDecoder(label).decode(bytes));
}

/** Some hosts have coders that refuse to work; the module's own ones stand in for them. */
function attempt<T>(operation: () => T): T | undefined {
  try {
    return operation();
  } catch {
    return undefined;
  }
}

function encodeUTF8(text: string): Uint8Array<ArrayBuffer> {
  const bytes: number[] = [];
  for (const character of text) {
    let code = character.codePointAt(0)!;
    if (code >= 0xd800 && code <= 0xdfff) code = 0xfffd;
    if (code < 0x80) bytes.push(code);
    else if (code < 0x800) bytes.push(0xc0 | (code >> 6), continuation(code));
    else if (code < 0x10000) {
      bytes.push(0xe0 | (code >> 12), continuation(code >> 6), continuation(code));
    } else {
      bytes.push(
        0xf0 | (code >> 18),
        continuation(code >> 12),
        continuation(code >> 6),
        continuation(code),
      );
    }
  }
  return Uint8Array.from(bytes);
}

function continuation(code: number): number {
  return 0x80 | (code & 0x3f);
}

/**
 * Checks nothing, since old image files hold overlong forms and surrogates written one by one:
 * the lead byte alone decides, and bytes beyond the end count as 0.
 */
function decodeUTF8(bytes: Uint8Array): string {
  // A cut-off lead byte at the end can give two units, hence the extra place.
  const units = new Uint16Array(bytes.length + 1);
  let count = 0;
  let i = 0;
  const next = () => (i < bytes.length ? bytes[i++] & 0x3f : 0);
  while (i < bytes.length) {
    const lead = bytes[i++];
    if (lead < 0x80) units[count++] = lead;
    else if (lead >> 5 === 0b110) units[count++] = ((lead & 0x1f) << 6) | next();
    else if (lead >> 4 === 0b1110) {
      units[count++] = ((lead & 0x0f) << 12) | (next() << 6) | next();
    } else {
      const code = ((lead & 0x0f) << 18) | (next() << 12) | (next() << 6) | next();
      const offset = code - 0x10000;
      units[count++] = 0xd800 + ((offset >> 10) & 0x3ff);
      units[count++] = 0xdc00 + (offset & 0x3ff);
    }
  }
  return fromCharCodes(units.subarray(0, count));
}

/** Unicode's white space, without the byte order mark. */
export function isWhiteSpace(character: string): boolean {
  return /^[\t-\r \x85\xa0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000]$/.test(character);
}

export function isAlpha(character: string): boolean {
  return /^[A-Za-z]$/.test(character);
}

export function isDecimal(character: string): boolean {
  return /^[0-9]$/.test(character);
}

export function isAlphaNumeric(character: string): boolean {
  return /^[0-9A-Za-z]$/.test(character);
}

export function isHexadecimal(character: string): boolean {
  return /^[0-9A-Fa-f]$/.test(character);
}

export function isOctal(character: string): boolean {
  return /^[0-7]$/.test(character);
}

export function isBinary(character: string): boolean {
  return /^[01]$/.test(character);
}
