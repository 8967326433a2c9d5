import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import type { PictureInfo } from "./readPictureInfo";

export interface Pixels {
  readonly width: number;
  readonly height: number;
  /** Red, green, blue and opacity, one byte each. */
  readonly data: Uint8ClampedArray<ArrayBuffer>;
}

export interface Codec {
  decode(file: ArrayBuffer): Promise<Pixels>;
  encode(pixels: Pixels): Promise<ArrayBuffer>;
}

const QUALITY = 88;

// The codecs make their answers with this browser class, which Node doesn't have.
globalThis.ImageData ??= class {
  constructor(
    readonly data: Uint8ClampedArray,
    readonly width: number,
    readonly height: number,
  ) {}
} as unknown as typeof ImageData;

/** In browsers the codecs fetch their programs themselves. */
async function start(file: string, init: (program: never) => Promise<unknown>): Promise<void> {
  const path = createRequire(import.meta.url).resolve(`@jsquash/${file}`);
  await init((await WebAssembly.compile(new Uint8Array(await readFile(path)))) as never);
}

export const codecs: Readonly<Record<PictureInfo["mimeType"], () => Promise<Codec>>> = {
  async "image/jpeg"() {
    const decoder = await import("@jsquash/jpeg/decode.js");
    const encoder = await import("@jsquash/jpeg/encode.js");
    await start("jpeg/codec/dec/mozjpeg_dec.wasm", decoder.init);
    await start("jpeg/codec/enc/mozjpeg_enc.wasm", encoder.init);
    return {
      decode: decoder.default,
      encode: (pixels) => encoder.default(pixels as ImageData, { quality: QUALITY }),
    };
  },
  async "image/png"() {
    const decoder = await import("@jsquash/png/decode.js");
    const encoder = await import("@jsquash/png/encode.js");
    await start("png/codec/pkg/squoosh_png_bg.wasm", decoder.init);
    await start("png/codec/pkg/squoosh_png_bg.wasm", encoder.init);
    return {
      decode: decoder.default,
      encode: (pixels) => encoder.default(pixels as ImageData),
    };
  },
  async "image/webp"() {
    const decoder = await import("@jsquash/webp/decode.js");
    const encoder = await import("@jsquash/webp/encode.js");
    await start("webp/codec/dec/webp_dec.wasm", decoder.init);
    await start("webp/codec/enc/webp_enc_simd.wasm", encoder.init);
    return {
      decode: decoder.default,
      encode: (pixels) => encoder.default(pixels as ImageData, { quality: QUALITY }),
    };
  },
};
