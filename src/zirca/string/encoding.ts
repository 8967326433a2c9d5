import { IllegalArgumentError } from "../errors";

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
