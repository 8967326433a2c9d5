import { describe, expect, it } from "vitest";
import type { Bytes } from "@/imaging/Bytes";
import { Endianness } from "@/imaging/Endianness";
import { Exif } from "@/imaging/exif/Exif";
import { JPEGMarker } from "@/imaging/jpeg/JPEGMarker";
import { JPEGSegment } from "@/imaging/jpeg/JPEGSegment";
import camera from "@/imaging/jpeg/samples/camera.jpg?url";
import cmyk from "@/imaging/jpeg/samples/cmyk.jpg?url";
import gray from "@/imaging/jpeg/samples/gray.jpg?url";
import progressive from "@/imaging/jpeg/samples/progressive.jpg?url";
import { readSample } from "@/imaging/testing/readSample";
import { concatArrays } from "@/zirca/array";
import { Dimension } from "@/zirca/math/Dimension";
import { JpegImageDecoder, type JpegInfoOptions, type JpegMetaData } from "./jpeg";

type Segment = readonly [marker: JPEGMarker, payload?: ArrayLike<number>, identifier?: string];

const FRAME: Segment = [JPEGMarker.SOF0, [8, 0, 30, 0, 40, 3]];

function createJpeg(...segments: readonly Segment[]): Bytes {
  const all: Segment[] = [[JPEGMarker.SOI], ...segments, [JPEGMarker.EOI]];
  return concatArrays(...all.map((segment) => JPEGSegment.create(...segment).getData()));
}

const read = (data: Bytes, options?: JpegInfoOptions) =>
  (JpegImageDecoder.create(data) as JpegImageDecoder).readInfo(options);

function createExif(orientation: number, date: string, endianness?: Endianness): Segment {
  const exif = new Exif();
  exif.setTagValue(Exif.Image.Orientation, orientation);
  exif.setTagValue(Exif.Photo.DateTimeOriginal, date);
  exif.setTagValue(Exif.Photo.PixelXDimension, 40);
  return [JPEGMarker.APP1, exif.write(endianness), "Exif\0"];
}

function createProfile(version: number, spaces: string): Uint8Array {
  const profile = new Uint8Array(128).fill(7);
  profile.set([version, 0x10, 0, 0], 8);
  profile.set(new TextEncoder().encode(spaces), 16);
  return profile;
}

const withProfile = (...profile: Parameters<typeof createProfile>): Segment => [
  JPEGMarker.APP2,
  [1, 1, ...createProfile(...profile)],
  "ICC_PROFILE",
];

it.each([
  [
    "a photo",
    camera,
    { orientation: 6, quality: 80, creationDate: new Date("2019-07-14T10:20:30Z") },
  ],
  ["a progressive file", progressive, { orientation: 8, quality: 75, colorType: "RGB" }],
  ["a grey file", gray, { quality: 90, colorType: "Gray", support: "FullSupport" }],
  ["a CMYK file", cmyk, { quality: 80, colorType: "CMYK", support: "MaybeWrongColors" }],
])("%s of other software tells its facts", async (_, url, expected) => {
  const info = await read(await readSample(url));
  expect(info).toMatchObject({ type: "image/jpeg", width: 24, height: 16, ...expected });
});

describe("the EXIF data", () => {
  it.each([
    ["in one byte order", createExif(6, "2019:03:05 10:20:30", Endianness.LITTLE), 6, 1551781230],
    ["in the other", createExif(9, "2019:03:05 10:20:30", Endianness.BIG), 9, 1551781230],
    ["with an empty date", createExif(1, "0000:00:00 00:00:00"), 1, -2211753600],
    ["with another date", createExif(1, "yesterday at half past"), 1, undefined],
  ])("%s", async (_, segment, orientation, seconds) => {
    const info = await read(createJpeg(segment, FRAME));
    expect(info).toMatchObject({ width: 40, height: 30, orientation });
    expect(info.creationDate?.getTime()).toBe(seconds && 1000 * seconds);
  });

  it("with a cut-off date still tells the rest", async () => {
    const [marker, data = [], identifier] = createExif(6, "2019:03:05 10:20:30");
    const segment: Segment = [marker, Array.from(data).slice(0, -5), identifier];
    const info = await read(createJpeg(segment, FRAME));
    expect([info.orientation, info.creationDate]).toEqual([6, undefined]);
  });

  it("takes a new size in place", () => {
    const data = createJpeg(createExif(1, "", Endianness.BIG), FRAME);
    const decoder = JpegImageDecoder.create(data) as JpegImageDecoder;
    const metaData = { iccChunks: [], quantizationTables: [] } as unknown as JpegMetaData;
    decoder.readMetaData(0, metaData);
    const { index, length, setDimension } = metaData.exif!;
    setDimension(new Dimension(70_000, 5));
    const exif = Exif.read(data.subarray(index + 10, index + length));
    expect(exif.getTagValue(Exif.Photo.PixelXDimension)).toBe(70_000);
  });
});

describe("the colours", () => {
  const adobe: Segment = [JPEGMarker.APP14, [100, 0, 0, 0, 0, 2], "Adobe"];
  const grayFrame: Segment = [JPEGMarker.SOF2, [8, 0, 30, 0, 40, 1]];

  it.each([
    ["of a plain file", [FRAME], "RGB", "FullSupport"],
    ["of a grey file", [grayFrame], "Gray", "FullSupport"],
    ["that Adobe has turned", [adobe, grayFrame], "CMYK", "MaybeWrongColors"],
    ["of an old profile", [withProfile(2, "RGB XYZ "), FRAME], "RGB", "FullSupport"],
    ["of a new profile", [withProfile(4, "RGB XYZ "), FRAME], "RGB", "MaybeWrongColors"],
    ["of a Lab profile", [withProfile(2, "YCbrLab "), FRAME], "Other", "MaybeWrongColors"],
    ["of a grey profile", [withProfile(2, "GRAYXYZ "), grayFrame], "Gray", "MaybeWrongColors"],
  ])("%s", async (_, segments, colorType, support) => {
    const info = await read(createJpeg(...(segments as Segment[])));
    expect(info).toMatchObject({ colorType, support });
  });
});

it("joins the parts of a profile by their numbers", async () => {
  const profile = createProfile(2, "RGB XYZ ");
  const parts = [2, 1, 3].map((number): Segment => {
    const part = profile.subarray(50 * (number - 1), 50 * number);
    return [JPEGMarker.APP2, [number, 3, ...part], "ICC_PROFILE"];
  });
  const info = await read(createJpeg(...parts, FRAME), { returnIccProfile: true });
  expect(info.iccProfile).toEqual(profile);
});

it.each([
  ["without an end", createJpeg(FRAME).slice(0, -2), "Not a JPEG chunk at index 12"],
  ["with a cut-off frame", createJpeg(FRAME).slice(0, 8), RangeError],
  [
    "with an odd orientation",
    createJpeg([
      JPEGMarker.APP1,
      [0x4d, 0x4d, 0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 5, 0, 0, 0, 1, 0, 0, 0, 0],
      "Exif\0",
    ]),
    "unimplemented format 5 with count 1",
  ],
])("refuses a file %s", async (_, data, message) => {
  await expect(read(data)).rejects.toThrow(message);
});

it("comes to an end soon with random bytes", async () => {
  const data = await readSample(camera);
  for (let round = 0; round < 300; round++) {
    const damaged = data.map((byte, i) =>
      (i * 7919 + round) % 31 === 0 ? (i * round) % 256 : byte,
    );
    damaged.set(data.subarray(0, 3));
    const start = performance.now();
    await read(damaged).catch((error) => expect(error).toBeInstanceOf(Error));
    expect(performance.now() - start).toBeLessThan(20_000);
  }
});
