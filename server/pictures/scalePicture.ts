import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import decode, { init as initDecoder } from "@jsquash/jpeg/decode.js";
import encode, { init as initEncoder } from "@jsquash/jpeg/encode.js";
import type { SizeRecord } from "../../src/qem/records/values";
import type { PictureInfo } from "./readPictureInfo";

const QUALITY = 88;

interface Pixels {
  readonly width: number;
  readonly height: number;
  /** RGBA. */
  readonly data: Uint8ClampedArray;
}

/**
 * The picture fitted into `box`, its stored rows and columns kept and no orientation in the file:
 * clients turn it themselves. Kinds other than JPEG, and pictures that fit already, come as they are.
 */
export async function scalePicture(
  bytes: Buffer,
  info: PictureInfo,
  box: SizeRecord,
  filters: readonly string[] = [],
): Promise<Uint8Array> {
  const { width, height } = info.size;
  const factor = Math.min(1, box.width / width, box.height / height);
  if (info.mimeType !== "image/jpeg") return bytes;
  const recolour = filters.map((name) => colourFilters[name]).filter((filter) => !!filter);
  if (factor === 1 && recolour.length === 0) return withoutOrientation(bytes, info);

  await loadCodec();
  const buffer = new Uint8Array(bytes).buffer;
  const pixels = shrink(
    await decode(buffer),
    Math.max(1, Math.round(width * factor)),
    Math.max(1, Math.round(height * factor)),
  );
  for (const filter of recolour) filter(pixels.data);
  const scaled = Buffer.from(await encode(pixels as ImageData, { quality: QUALITY }));
  // Right behind the start of the image. Without its profile a picture of a phone would look pale.
  return Buffer.concat([scaled.subarray(0, 2), ...(info.profile ?? []), scaled.subarray(2)]);
}

function withoutOrientation(bytes: Buffer, info: PictureInfo): Buffer {
  const place = info.exif?.orientationAt;
  if (!place) return bytes;
  const copy = Buffer.from(bytes);
  if (place.littleEndian) copy.writeUInt16LE(1, place.offset);
  else copy.writeUInt16BE(1, place.offset);
  return copy;
}

/** Each new pixel is the mean of the area that it covers, edges weighted by their share. */
function shrink(source: Pixels, width: number, height: number): Pixels {
  const columns = sharesOf(source.width, width);
  const rows = sharesOf(source.height, height);
  const data = new Uint8ClampedArray(width * height * 4).fill(255);
  const line = new Float32Array((width + 1) * 3);
  let sum = new Float32Array(line.length);
  let next = new Float32Array(line.length);
  const pixels = source.data;
  const weight = (width * height) / (source.width * source.height);

  for (let y = 0, i = 0; y < source.height; y++) {
    line.fill(0);
    for (let x = 0; x < source.width; x++, i += 4) {
      const share = columns.share[x]!;
      const rest = 1 - share;
      const o = columns.target[x]! * 3;
      line[o] = line[o]! + pixels[i]! * share;
      line[o + 1] = line[o + 1]! + pixels[i + 1]! * share;
      line[o + 2] = line[o + 2]! + pixels[i + 2]! * share;
      if (rest === 0) continue;
      line[o + 3] = line[o + 3]! + pixels[i]! * rest;
      line[o + 4] = line[o + 4]! + pixels[i + 1]! * rest;
      line[o + 5] = line[o + 5]! + pixels[i + 2]! * rest;
    }
    const share = rows.share[y]!;
    for (let o = 0; o < line.length; o++) {
      sum[o] = sum[o]! + line[o]! * share;
      next[o] = next[o]! + line[o]! * (1 - share);
    }
    const row = rows.target[y]!;
    if (rows.target[y + 1] === row) continue;
    for (let x = 0, o = row * width * 4; x < width * 3; x += 3, o += 4) {
      data[o] = sum[x]! * weight;
      data[o + 1] = sum[x + 1]! * weight;
      data[o + 2] = sum[x + 2]! * weight;
    }
    [sum, next] = [next, sum.fill(0)];
  }
  return { width, height, data };
}

/** For each old row or column the new one that it begins in, and how much of it lies there; the rest falls to the next. */
function sharesOf(oldLength: number, length: number) {
  const target = new Int32Array(oldLength);
  const share = new Float32Array(oldLength);
  for (let i = 0; i < oldLength; i++) {
    const start = i * length;
    const place = Math.floor(start / oldLength);
    target[i] = place;
    share[i] = Math.min(1, ((place + 1) * oldLength - start) / length);
  }
  return { target, share };
}

type ColourFilter = (data: Uint8ClampedArray) => void;

const toned =
  (red: number, green: number, blue: number): ColourFilter =>
  (data) => {
    for (let i = 0; i < data.length; i += 4) {
      const grey = 0.299 * data[i]! + 0.587 * data[i + 1]! + 0.114 * data[i + 2]!;
      data[i] = grey * red;
      data[i + 1] = grey * green;
      data[i + 2] = grey * blue;
    }
  };

const colourFilters: Readonly<Record<string, ColourFilter | undefined>> = {
  grayscale: toned(1, 1, 1),
  sepia: toned(1.08, 0.95, 0.76),
};

let codec: Promise<unknown> | undefined;

function loadCodec(): Promise<unknown> {
  codec ??= (async () => {
    // The codec makes its answers with this browser class, which Node doesn't have.
    globalThis.ImageData ??= class {
      constructor(
        readonly data: Uint8ClampedArray,
        readonly width: number,
        readonly height: number,
      ) {}
    } as unknown as typeof ImageData;
    const { resolve } = createRequire(import.meta.url);
    const load = async (file: string, init: (module: never) => Promise<void>) =>
      init((await WebAssembly.compile(new Uint8Array(await readFile(resolve(file))))) as never);
    await load("@jsquash/jpeg/codec/dec/mozjpeg_dec.wasm", initDecoder as never);
    await load("@jsquash/jpeg/codec/enc/mozjpeg_enc.wasm", initEncoder as never);
  })();
  return codec;
}
