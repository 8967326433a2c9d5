import { describe, expect, it } from "vitest";
import { Exif } from "../exif/Exif";
import { ICCProfile } from "../icc/ICCProfile";
import { ImageSupport } from "../icc/ImageSupport";
import { readSample } from "../testing/readSample";
import { PNGChunk } from "./PNGChunk";
import { PNGChunkType } from "./PNGChunkType";
import { PNGColorType } from "./PNGColorType";
import { PNGImage } from "./PNGImage";
import palette from "./samples/palette.png?url";

const SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10];

/** A file without pixels. */
function createImage(colorType = PNGColorType.RGBA, depth = 8, ...chunks: PNGChunk[]): PNGImage {
  const header = [0, 0, 0, 4, 0, 0, 0, 2, depth, colorType, 0, 0, 0];
  const bytes = [
    PNGChunk.create(PNGChunkType.IHDR, Uint8Array.from(header)),
    ...chunks,
    PNGChunk.create(PNGChunkType.IDAT, new Uint8Array(5)),
    PNGChunk.create(PNGChunkType.IEND, new Uint8Array()),
  ].flatMap((chunk) => [...chunk.getData()]);
  return new PNGImage(Uint8Array.from([...SIGNATURE, ...bytes]));
}

const outline = (image: PNGImage) =>
  image
    .getChunks()
    .map((chunk) => PNGChunkType.toString(chunk.getType()))
    .join(" ");

/** A profile that every browser understands when its version is 2. */
function createProfile(version: number, name?: string): ICCProfile {
  const data = new Uint8Array(128);
  data[8] = version;
  data.set(
    [..."XYZ "].map((character) => character.charCodeAt(0)),
    20,
  );
  return new ICCProfile(data, name);
}

describe("a PNG file of another program", () => {
  it("tells its metadata and is kept byte for byte", async () => {
    const image = new PNGImage(await readSample(palette));
    const bytes = image.getData().slice();
    expect(PNGImage.accepts(bytes)).toBe(true);
    expect([image.getWidth(), image.getHeight(), image.getDepth()]).toEqual([24, 16, 8]);
    expect(image.getExifOrientation()).toBe(8);
    expect(image.getCreationDate()).toEqual(new Date(2020, 0, 2, 3, 4, 5));
    expect(image.getGamma()).toBe(0.45455);
    expect(image.getText("exif:ColorSpace")?.value).toBe("65535");
    expect(image.getChunks().every((chunk) => chunk.validate())).toBe(true);

    for (const chunk of image.getChunks().slice(1)) {
      const previous = chunk.getPreviousChunk()!;
      image.removeChunk(chunk).insertChunkAfter(chunk, previous);
      expect(image.getData()).toEqual(bytes);
    }
    expect((await image.setExifOrientation(6).decode()).getWidth()).toBe(24);
  });
});

describe("a PNG image", () => {
  it("must begin as one", () => {
    const empty = Uint8Array.from(SIGNATURE);
    expect(PNGImage.accepts(empty)).toBe(true);
    expect(PNGImage.accepts(empty.subarray(0, 7))).toBe(false);
    expect(() => new PNGImage(empty).getWidth()).toThrow("PNG data is empty");
    const image = createImage();
    image.deleteChunk(image.getFirstChunk());
    expect(() => image.getHeader()).toThrow("No IHDR chunk found in PNG");
    expect(() => new PNGImage(image.getData()).getHeader()).toThrow(
      "PNG data does not start with IHDR chunk",
    );
    expect(image.deleteChunks(() => true).getData()).toEqual(empty);
  });

  it("ends with its last chunk, whatever follows", () => {
    const image = new PNGImage(Uint8Array.from([...createImage().getData(), 1, 2, 3]));
    expect(outline(image)).toBe("IHDR IDAT IEND");
    expect(image.setExifOrientation(6).getExifOrientation()).toBe(6);
    expect([...image.getData().subarray(-3)]).toEqual([1, 2, 3]);
  });

  it.each([
    [PNGColorType.RGBA, 8, 32, true, "RGB"],
    [PNGColorType.GRAY_ALPHA, 16, 32, true, "GRAY"],
    [PNGColorType.GRAY, 1, 1, false, "GRAY"],
    [PNGColorType.PALETTE, 4, 4, false, "RGB"],
    [PNGColorType.PALETTE, 16, 16, false, "Other"],
  ])("of colour type %d with %d bits has %d bits a pixel", (type, depth, bits, alpha, space) => {
    const image = createImage(type, depth);
    expect(image.getDepth()).toBe(bits);
    expect(image.hasAlphaChannel()).toBe(alpha);
    expect(image.getColorSpaceType()).toBe(space);
  });

  it.each([
    ["colours", PNGColorType.RGB, {}, true],
    ["colours with an old profile", PNGColorType.RGB, { profile: 2 }, true],
    ["colours with a new profile", PNGColorType.RGB, { profile: 4 }, false],
    ["greys", PNGColorType.GRAY, {}, true],
    ["greys with any profile", PNGColorType.GRAY, { profile: 2 }, false],
    ["greys with the usual gamma", PNGColorType.GRAY, { gamma: 0.45455 }, true],
    ["greys with another gamma", PNGColorType.GRAY, { gamma: 1 }, false],
  ])(
    "shows %s as well as can be expected",
    (_, type, { profile, gamma }: { profile?: number; gamma?: number }, isFull) => {
      const image = createImage(type);
      if (profile) image.setICCProfile(createProfile(profile));
      if (gamma) image.setGamma(gamma);
      expect(image.getSupport()).toBe(
        isFull ? ImageSupport.FullSupport : ImageSupport.MaybeWrongColors,
      );
    },
  );

  it("keeps a profile with its name", () => {
    const image = createImage()
      .setICCProfile(createProfile(2))
      .setICCProfile(createProfile(2, "Mine"));
    expect(outline(image)).toBe("IHDR iCCP IDAT IEND");
    const profile = new PNGImage(image.getData()).getICCProfile()!;
    expect(profile.getName()).toBe("Mine");
    expect(profile.equals(createProfile(2))).toBe(true);
    expect(image.setICCProfile(createProfile(2)).getICCProfile()!.getName()).toBe("icm");
  });

  it("stores numbers with five decimals, cut off", () => {
    const white = { x: 0.3127, y: 0.329 };
    const image = createImage()
      .setGamma(0.45455)
      .setChromaticities({ white, red: white, green: white, blue: { x: 0.15, y: 0.06 } })
      .setRenderingIntent(0);
    expect([image.getGamma(), image.getRenderingIntent()]).toEqual([0.45455, 0]);
    expect(image.getChromaticities()).toMatchObject({ white: { x: 0.31269 }, blue: { x: 0.15 } });
    image.setGamma(null).setChromaticities(null).setRenderingIntent(null);
    expect(outline(image)).toBe("IHDR IDAT IEND");
  });

  it("replaces texts by keyword and adds new ones behind the last", () => {
    const image = createImage()
      .addText("A", "1")
      .addText("B", "2")
      .addText("A", "3")
      .setText("A", "vier", "de", "Titel");
    expect(image.getTexts().map(({ keyword, value }) => keyword + value)).toEqual(["B2", "Avier"]);
    expect(image.getText(/a/i, "vier")).toMatchObject({
      language: "de",
      translatedKeyword: "Titel",
    });
    expect([image.hasText("A", "1"), image.hasText("B", /\d/)]).toEqual([false, true]);
    expect(image.removeText("A", "x").removeText("B").getTexts()).toHaveLength(1);
  });

  it.each([
    [0, 100 / 0.0254],
    [1, 2835],
  ])("with the resolution unit %d has %d dots per metre", (unit, expected) => {
    const payload = Uint8Array.of(0, 0, 11, 19, 0, 0, 11, 19, unit);
    const image = createImage(undefined, undefined, PNGChunk.create(PNGChunkType.pHYs, payload));
    expect(image.getResolutionX()).toBeCloseTo(expected);
  });

  it("does not know other units", () => {
    const payload = Uint8Array.of(0, 0, 0, 1, 0, 0, 0, 1, 2);
    const image = createImage(undefined, undefined, PNGChunk.create(PNGChunkType.pHYs, payload));
    expect(() => image.getResolution()).toThrow("Unknown resolution unit: 2");
  });
});

describe("EXIF data in a raw profile text", () => {
  const exif = new Exif();
  exif.setTagValue(Exif.Image.Orientation, 6);
  const digits = Array.from(exif.write(), (byte) => byte.toString(16).padStart(2, "0")).join("");
  const profile = `\nexif\n      32\n457869660000\n${digits}\n`;

  it("count until there is a chunk for them", () => {
    const image = createImage().addText("Raw profile type exif", profile);
    expect(image.getExif()!.equals(exif)).toBe(true);
    image.setExif(new Exif());
    expect(outline(image)).toBe("IHDR eXIf IDAT IEND");
    expect(image.getExifOrientation()).toBe(0);
  });

  it.each([
    ["x\nexif", "Expected first line of profile text to be empty but got 'x'"],
    ["\niptc", "Expected second line of profile text to be 'exif' but got 'iptc'"],
    ["\nexif", "Expected third line of profile text to be profile size"],
    ["\nexif\n3\n0102", "Profile size mismatch. Expected '3' but got '2'"],
  ])("must have their form", (text, message) => {
    expect(() => createImage().parseRawProfile(text, "exif")).toThrow(message);
  });
});
