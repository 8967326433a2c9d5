/*
 * Converts between bytes and base64 text through a pair of lookup tables. Encoding runs through a
 * generator that fills one reused buffer block by block; the caller either joins the blocks at
 * once or pauses between them when a time limit is given. Decoding is a single synchronous pass
 * that computes the output size first and then fills it.
 */
import { sleep } from "./async";
import { fromUTF8, hasEncodingAPI, toUTF8 } from "./string";

const ALPHABET = toUTF8("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/");
const PADDING = "=".charCodeAt(0);

/** Characters outside the alphabet count as 0. */
const VALUES = new Uint8Array(256);
// Inverts the alphabet: `A` maps to 0 and `/` to 63, and entries that are not set stay 0.
for (let value = 0; value < ALPHABET.length; value++) VALUES[ALPHABET[value]] = value;

/** In characters. */
export const defaultBufferSize = 2048;

export interface EncodeBase64Options {
  /** Characters that are encoded at once. */
  readonly bufferSize?: number | null;
  /** Milliseconds after which other work gets a turn between two blocks; give `bufferSize` as well. */
  readonly maxEncodeTime?: number | null;
  /**
   * When set, the default block size becomes `defaultBufferSize` instead of the whole text; the
   * option is also handed on to `fromUTF8`.
   */
  readonly noTextDecoder?: boolean;
}

/** The padded base64 text of bytes, or of a text's UTF-8 bytes. */
export function encodeBase64(
  data: string | ArrayLike<number>,
  options?: EncodeBase64Options & { readonly maxEncodeTime?: null },
): string;
export function encodeBase64(
  data: string | ArrayLike<number>,
  options: EncodeBase64Options & { readonly maxEncodeTime: number },
): Promise<string>;
/**
 * The kind of result depends on `maxEncodeTime` being a number, so even 0 gives a promise.
 */
export function encodeBase64(
  data: string | ArrayLike<number>,
  options: EncodeBase64Options = {},
): string | Promise<string> {
  const blocks = encodeBlocks(typeof data === "string" ? toUTF8(data) : data, options);
  const { maxEncodeTime } = options;
  return typeof maxEncodeTime === "number"
    ? joinInSlices(blocks, maxEncodeTime)
    : Array.from(blocks).join("");
}

async function joinInSlices(blocks: Iterable<string>, maxTime: number): Promise<string> {
  let text = "";
  let start = Date.now();
  for (const block of blocks) {
    text += block;
    // The clock is read only after a finished block, so one block is the shortest stretch of work
    // between pauses.
    if (Date.now() > start + maxTime) {
      await sleep();
      start = Date.now();
    }
  }
  return text;
}

function* encodeBlocks(data: ArrayLike<number>, options: EncodeBase64Options): Generator<string> {
  const length = 4 * Math.ceil(data.length / 3);
  const wholeAtOnce = hasEncodingAPI() && !options.noTextDecoder;
  const wanted = options.bufferSize ?? (wholeAtOnce ? length : defaultBufferSize);
  // Rounds up to whole groups of 4 characters, so 5 becomes 8 and 0 becomes 4. Each block then
  // starts at a whole group of 3 bytes, and padding can occur only in the last one.
  const blockSize = 4 * Math.ceil(Math.max(wanted, 1) / 4);
  const buffer = new Uint8Array(Math.min(blockSize, length));

  for (let start = 0; start < length; start += blockSize) {
    // The view shares the buffer, and `subarray` clamps its end, so only the last block can be
    // shorter. The block has to become text before the next round overwrites it.
    const block = buffer.subarray(0, length - start);
    encodeGroups(data, (start / 4) * 3, block);
    yield fromUTF8(block, 0, block.length, options);
  }
}

/**
 * Expects entries from 0 to 255. "Man" is 77, 97, 110, which gives the values 19, 22, 5, 46 and so
 * "TWFu".
 */
function encodeGroups(data: ArrayLike<number>, start: number, target: Uint8Array): void {
  const valueAt = (index: number) => (index < data.length ? data[index] : 0);
  for (let from = start, to = 0; to < target.length; from += 3, to += 4) {
    const b0 = data[from];
    const b1 = valueAt(from + 1);
    const b2 = valueAt(from + 2);
    target[to] = ALPHABET[b0 >> 2];
    target[to + 1] = ALPHABET[((b0 << 4) | (b1 >> 4)) & 63];
    // Missing bytes count as 0 in the bits, but their characters become padding: "M" alone gives
    // "TQ==".
    target[to + 2] = from + 1 < data.length ? ALPHABET[((b1 << 2) | (b2 >> 6)) & 63] : PADDING;
    target[to + 3] = from + 2 < data.length ? ALPHABET[b2 & 63] : PADDING;
  }
}

/** Decodes leniently: padding may be missing, and nothing in the range is skipped or refused. */
export function decodeBase64(
  encoded: string,
  offset = 0,
  length = encoded.length - offset,
): Uint8Array<ArrayBuffer> {
  // Padding must go before the size is computed, or it would add bytes. The scan stops at
  // `offset`, so text before the range is untouched.
  let end = offset + length;
  while (end > offset && encoded.charCodeAt(end - 1) === PADDING) end--;

  // Three characters give 2 bytes and five give 3; a single leftover character holds too few bits
  // for a byte.
  const bytes = new Uint8Array(Math.floor(((end - offset) * 3) / 4));
  const valueAt = (index: number) => (index < end ? VALUES[encoded.charCodeAt(index)] : 0);
  for (let from = offset, to = 0; to < bytes.length; from += 4, to += 3) {
    const c2 = valueAt(from + 1);
    const c3 = valueAt(from + 2);
    // The platform ignores what is written beyond the end.
    bytes[to] = (valueAt(from) << 2) | (c2 >> 4);
    // No mask is needed, since the array stores only the low eight bits.
    bytes[to + 1] = (c2 << 4) | (c3 >> 2);
    bytes[to + 2] = (c3 << 6) | valueAt(from + 3);
  }
  return bytes;
}
