/*
 * Turns JPEG, PNG and WebP files into RGBA pixels and back with WebAssembly codecs. Calling an
 * entry of the table imports its modules, compiles their programs from the installed packages and
 * starts them before it hands out the codec, so decoding never meets a program that isn't ready.
 * The compiled programs aren't kept here: a second call compiles them again.
 */
import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { decodeJpeg } from "../../src/nuvel/io/decode-jpeg";
import type { PictureInfo } from "./readPictureInfo";

export interface Pixels {
  readonly width: number;
  readonly height: number;
  /** Red, green, blue and opacity, one byte each. */
  readonly data: Uint8ClampedArray<ArrayBuffer>;
}

export interface Codec {
  /** JPEG files are made smaller on the way, as long as their longer side keeps at least `side` pixels. */
  decode(file: ArrayBuffer, side?: number): Promise<Pixels>;
  encode(pixels: Pixels): Promise<ArrayBuffer>;
}

/**
 * For JPEG and WebP; PNG loses nothing and takes no quality.
 */
const QUALITY = 88;

// The codecs make their answers with this browser class, which Node doesn't have.
globalThis.ImageData ??= class {
  constructor(
    readonly data: Uint8ClampedArray,
    readonly width: number,
    readonly height: number,
  ) {}
} as unknown as typeof ImageData;

async function compile(path: string): Promise<WebAssembly.Module> {
  // Resolved from this module, so the working directory doesn't matter.
  const file = createRequire(import.meta.url).resolve(path);
  return await WebAssembly.compile(new Uint8Array(await readFile(file)));
}

/** In browsers the codecs fetch their programs themselves. */
async function start(file: string, init: (program: never) => Promise<unknown>): Promise<void> {
  await init((await compile(`@jsquash/${file}`)) as never);
}

export const codecs: Readonly<Record<PictureInfo["mimeType"], () => Promise<Codec>>> = {
  async "image/jpeg"() {
    const encoder = await import("@jsquash/jpeg/encode.js");
    await start("jpeg/codec/enc/mozjpeg_enc.wasm", encoder.init);
    const module = await compile("@cwasm/jpeg-turbo/jpeg-turbo.wasm");
    return {
      // With no size given, no reduction could keep the longer side at infinity, so the picture
      // stays whole.
      async decode(file, size = Number.POSITIVE_INFINITY) {
        const { pixels, width, height } = await decodeJpeg({ module, file, size });
        // Width and height are those after any reduction, so the count matches the pixels that
        // came out.
        return { width, height, data: withOpacity(pixels, width * height) };
      },
      encode: (pixels) => encoder.default(pixels as ImageData, { quality: QUALITY }),
    };
  },
  async "image/png"() {
    const decoder = await import("@jsquash/png/decode.js");
    const encoder = await import("@jsquash/png/encode.js");
    await start("png/codec/pkg/squoosh_png_bg.wasm", decoder.init);
    // Decoder and encoder share one program file, but each has its own init.
    await start("png/codec/pkg/squoosh_png_bg.wasm", encoder.init);
    return {
      decode: (file) => decoder.default(file),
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

/** From one byte a pixel for grey, or three for colour. */
function withOpacity(pixels: Uint8Array, count: number): Pixels["data"] {
  const data = new Uint8ClampedArray(count * 4);
  // 2048 pixels in 6144 bytes give a step of 3, in 2048 bytes a step of 1.
  const step = pixels.length / count;
  for (let from = 0, to = 0; to < data.length; from += step, to += 4) {
    data[to] = pixels[from]!;
    // Grey repeats its single byte in all three colours.
    data[to + 1] = pixels[from + (step === 1 ? 0 : 1)]!;
    data[to + 2] = pixels[from + (step === 1 ? 0 : 2)]!;
    data[to + 3] = 255;
  }
  return data;
}
