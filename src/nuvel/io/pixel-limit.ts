/** Lets the 200 megapixels of a phone through. */
const MAX_PIXELS = 220_000_000;

/** To be asked before decoding: a file of a few bytes can claim any size. */
export function isDecodableSize(width: number, height: number): boolean {
  return width > 0 && height > 0 && width * height <= MAX_PIXELS;
}
