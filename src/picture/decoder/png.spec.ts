import { expect, it } from "vitest";
import type { Bytes } from "@/imaging/Bytes";
import { PNGChunkType } from "@/imaging/png/PNGChunkType";
import palette from "@/imaging/png/samples/palette.png?url";
import { deflate } from "@/imaging/png/zlib";
import { readSample } from "@/imaging/testing/readSample";
import { concatArrays } from "@/zirca/array";
import { PngImageDecoder } from "./png";

type Chunk = readonly [type: PNGChunkType, data?: ArrayLike<number>];

const uint32 = (value: number) => [
  value >>> 24,
  (value >> 16) & 255,
  (value >> 8) & 255,
  value & 255,
];
const header = (depth: number, colorType: number): Chunk => [
  PNGChunkType.IHDR,
  [...uint32(40), ...uint32(30), depth, colorType, 0, 0, 0],
];
const gamma = (value: number): Chunk => [PNGChunkType.gAMA, uint32(value)];
const IMAGE: Chunk = [PNGChunkType.IDAT];
const END: Chunk = [PNGChunkType.IEND];

/** The checksums are all wrong. */
function createPng(...chunks: readonly Chunk[]): Bytes {
  const bytes = chunks.flatMap(([type, data = []]) => [
    ...uint32(data.length),
    ...uint32(type),
    ...Array.from(data),
    ...uint32(0),
  ]);
  return Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, ...bytes);
}

function createProfileChunk(name: string, data = new Uint8Array(128).fill(2)): Chunk {
  data.set(new TextEncoder().encode("RGB XYZ "), 16);
  return [PNGChunkType.iCCP, concatArrays(new TextEncoder().encode(name), deflate(data))];
}

const read = (data: Bytes) => PngImageDecoder.create(data)!.readInfo();

it("reads a file of other software", async () => {
  const info = await read(await readSample(palette));
  expect(info).toMatchObject({ type: "image/png", colorType: "RGB", alphaChannel: false });
});

it.each([
  ["true colours", [header(8, 2)], "RGB", false, "FullSupport"],
  ["a palette", [header(8, 3)], "RGB", false, "FullSupport"],
  ["grey with alpha", [header(16, 4)], "Gray", true, "FullSupport"],
  ["a depth that is not allowed", [header(4, 2)], "Other", undefined, "MaybeWrongColors"],
  ["the usual gamma in grey", [header(8, 0), gamma(45_455)], "Gray", false, "FullSupport"],
  ["another gamma in grey", [header(8, 0), gamma(100_000)], "Gray", false, "MaybeWrongColors"],
  ["another gamma in colour", [header(8, 2), gamma(100_000)], "RGB", false, "FullSupport"],
  ["a profile", [header(8, 6), createProfileChunk("sRGB\0\0")], "RGB", true, "FullSupport"],
  [
    "a profile in grey",
    [header(8, 0), createProfileChunk(`${"x".repeat(79)}\0\0`)],
    "Gray",
    false,
    "MaybeWrongColors",
  ],
])("%s", async (_, chunks, colorType, alphaChannel, support) => {
  const info = await read(createPng(...(chunks as Chunk[]), IMAGE, END));
  expect(info).toMatchObject({ width: 40, height: 30, colorType, support });
  expect(info.alphaChannel).toBe(alphaChannel);
});

it.each([
  ["without a header", createPng(IMAGE, END), "First chunk must be IHDR chunk"],
  ["without an image", createPng(header(8, 2), END), "Missing IDAT chunk"],
  ["without an end", createPng(header(8, 2), IMAGE), RangeError],
  [
    "with a profile packed in an unknown way",
    createPng(header(8, 2), createProfileChunk("sRGB\0\x01"), IMAGE, END),
    "Invalid ICC chunk compression method",
  ],
  [
    "with a profile that unfolds without end",
    createPng(header(8, 2), createProfileChunk("x\0\0", new Uint8Array(2 ** 25)), IMAGE, END),
    "Compressed data exceed",
  ],
])("refuses a file %s", async (_, data, message) => {
  await expect(read(data)).rejects.toThrow(message);
});
