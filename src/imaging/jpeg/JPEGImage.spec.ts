/*
 * Exercises JPEG files as lists of segments: samples are read, edited and optimized, and damaged
 * data are built from bytes. The reading tests compare with known facts about the samples, while
 * the editing tests look at the order and content of the segments afterwards. Where the outcome of
 * optimizing must be predictable, remote.optimizeJPEG is mocked to return given bytes, so that the
 * test is about how metadata are carried over. The spies on it and on the console are undone after
 * each test.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { Rational } from "@/zirca/math/Rational";
import { DecodedImage } from "../DecodedImage";
import { Endianness } from "../Endianness";
import { Exif } from "../exif/Exif";
import { ResolutionUnit } from "../exif/tags/ResolutionUnit";
import { ICCProfile } from "../icc/ICCProfile";
import { ImageSupport } from "../icc/ImageSupport";
import { remote } from "../remote";
import { readSample } from "../testing/readSample";
import { JFIF } from "./JFIF";
import { JPEGImage } from "./JPEGImage";
import { JPEGMarker } from "./JPEGMarker";
import { JPEGSegment } from "./JPEGSegment";
import camera from "./samples/camera.jpg?url";
import cmyk from "./samples/cmyk.jpg?url";
import gray from "./samples/gray.jpg?url";
import progressive from "./samples/progressive.jpg?url";
import rgb from "./samples/rgb.jpg?url";

const load = async (url: string) => new JPEGImage(await readSample(url));

/**
 * Names the segments in file order. Those with an empty identifier fall back to the name of their
 * marker, such as SOF0.
 */
const outline = (image: JPEGImage) =>
  image
    .getSegments()
    .map((segment) => segment.getIdentifier() || JPEGMarker[segment.getMarker()])
    .join(" ");

/** A profile of the given size for RGB data. */
function createProfile(size: number): ICCProfile {
  // 251 does not divide the chunk size of 65519, so a second chunk begins with 8 instead of 0, and
  // chunks joined in the wrong order would be noticed.
  const data = Uint8Array.from({ length: size }, (_, i) => i % 251);
  // Version 2 together with the XYZ connection space below makes a profile that passes as
  // supported in all browsers.
  data.set([2, 0, 0, 0], 8);
  data.set(
    [..."RGB XYZ "].map((character) => character.charCodeAt(0)),
    16,
  );
  return new ICCProfile(data);
}

afterEach(() => {
  vi.restoreAllMocks();
});

describe("files of other software", () => {
  it.each([
    ["a photo with restart markers", camera, { type: 0, colors: "RGB", depth: 24, quality: 0.8 }],
    ["a progressive file", progressive, { type: 2, colors: "RGB", depth: 24, quality: 0.75 }],
    ["a grey file", gray, { type: 0, colors: "GRAY", depth: 8, quality: 0.9 }],
    ["a file stored as RGB", rgb, { type: 0, colors: "RGB", depth: 24, quality: 0.85 }],
    ["a CMYK file", cmyk, { type: 0, colors: "CMYK", depth: 32, quality: 0.8 }],
  ])("are understood and kept byte for byte: %s", async (_, url, expected) => {
    const image = await load(url);
    // A copy, so that the comparison below cannot be with an array that was itself changed.
    const bytes = image.getData().slice();
    expect([image.getWidth(), image.getHeight()]).toEqual([24, 16]);
    expect(image.getType()).toBe(expected.type);
    expect(image.getColorSpaceType()).toBe(expected.colors);
    expect(image.getDepth()).toBe(expected.depth);
    expect(image.getQuality()).toBe(expected.quality);

    // The first segment is left out, as it has no predecessor to be inserted after. The loop runs
    // over a copy of the list, so removing and inserting does not disturb it.
    for (const segment of image.getSegments().slice(1)) {
      // Must be asked before the removal, while the segment still has its place in the list.
      const previous = segment.getPreviousSegment()!;
      image.removeSegment(segment).insertSegmentAfter(segment, previous);
      expect(image.getData()).toEqual(bytes);
    }
  });

  it("tell their metadata", async () => {
    const image = await load(camera);
    expect(image.getExifOrientation()).toBe(6);
    // Month 6 is July. The text names no time zone, so it is taken as local time.
    expect(image.getCreationDate()).toEqual(new Date(2019, 6, 14, 10, 20, 30));
    expect(image.getComments()).toEqual(["made elsewhere"]);
    // 300 dots per inch, told per metre: an inch is 0.0254 metres, which makes about 11811.
    expect(image.getResolutionX()).toBeCloseTo(300 / 0.0254);
    expect(image.getExif()!.getThumbnail()!.getWidth()).toBe(6);
    expect(image.getExif()!.getTagValue(Exif.GPSInfo.GPSLatitudeRef)).toBe("N");
    expect((await load(progressive)).getExifOrientation()).toBe(8);
  });

  it("keep their EXIF data when these are written anew", async () => {
    const image = await load(camera);
    const exif = image.getExif()!;
    // Writing in both byte orders must not change the meaning. That the result is another object
    // shows that it was really read from the new segment.
    for (const endianness of [Endianness.BIG, Endianness.LITTLE]) {
      const written = image.clone().setExif(exif, endianness).getExif()!;
      expect(written).not.toBe(exif);
      expect(written.equals(exif)).toBe(true);
    }
  });
});

describe("a JPEG image", () => {
  it("must begin as one", () => {
    expect(JPEGImage.accepts(Uint8Array.of(0xff, 0xd8, 0xff))).toBe(true);
    expect(JPEGImage.accepts(Uint8Array.of(0xff, 0xd8))).toBe(false);
    expect(() => new JPEGImage(new Uint8Array()).getWidth()).toThrow("JPEG data is empty");
    // The constructor accepts this well-formed segment without its start marker, and the error
    // comes with the first question that needs the segments.
    const headless = new JPEGImage(Uint8Array.of(0xff, 0xe0, 0, 2));
    expect(() => headless.getWidth()).toThrow("JPEG data does not start with SOI marker");
    const frameless = new JPEGImage(Uint8Array.of(0xff, 0xd8, 0xff, 0xd9));
    expect(() => frameless.getWidth()).toThrow("No SOF segment found in JPEG");
  });

  it("puts new segments in their order, whatever the order of adding", async () => {
    const image = await load(gray);
    // Clears the way, so that the outline below shows only application segments added here.
    image.deleteSegments((segment) => segment.isAPP());
    const create = (marker: JPEGMarker, identifier: string) =>
      JPEGSegment.create(marker, [], identifier);
    image
      .addComment("first")
      .addSegments([
        create(JPEGMarker.APP13, "Photoshop"),
        create(JPEGMarker.APP1, "http"),
        create(JPEGMarker.APP0, "AVI1"),
        create(JPEGMarker.APP0, "JFXX"),
      ]);
    image.setExif(new Exif()).setJFIF(new JFIF()).addComment("second");
    // The marker number alone does not decide: JFXX and AVI1 are both APP0, yet one follows JFIF
    // directly and the other comes after Exif. Comments go behind the application segments and
    // keep the order in which they were added.
    expect(outline(image)).toBe(
      "SOI JFIF JFXX Exif AVI1 http Photoshop COM COM DQT SOF0 DHT DHT SOS EOI",
    );
    expect(image.getComments()).toEqual(["first", "second"]);
  });

  it("finds, replaces and removes comments", async () => {
    const image = await load(gray);
    image.addComment("one").addComment("two").addComment("größer");
    // The third comment has an ö but no o, so it is left out.
    expect(image.getComments(/o/g)).toEqual(["one", "two"]);
    // A string must equal the whole comment, whereas a pattern may match a part of it. Of several
    // comments, getComment gives the first.
    expect([image.hasComment("tw"), image.hasComment(/tw/), image.getComment()]).toEqual([
      false,
      true,
      "one",
    ]);
    expect(image.removeComment("two").removeComment(/^o/).getComments()).toEqual(["größer"]);
    expect(image.setComment("new").getComments()).toEqual(["new"]);
    // The length field has 16 bits and counts its own two bytes, which leaves 65533 for the
    // payload. The refused comment must not cost the old one, as the next line checks.
    expect(() => image.setComment("x".repeat(65534))).toThrow("must not exceed");
    expect(image.getComments()).toEqual(["new"]);
  });

  // A chunk holds 65533 bytes less 12 for the identifier with its zero and 2 for number and count,
  // which is 65519. So the sizes give one full chunk, one byte too many for it, and four chunks.
  it.each([65519, 65520, 200000])("keeps a profile of %d bytes", async (size) => {
    const image = await load(gray);
    const profile = createProfile(size);
    // The first profile must vanish completely, or its chunk would be counted below.
    image.setICCProfile(createProfile(100)).setICCProfile(profile);
    const chunks = image.getSegments(JPEGMarker.APP2, "ICC_PROFILE");
    expect(chunks).toHaveLength(Math.ceil(size / 65519));
    expect(image.getICCProfile()!.equals(profile)).toBe(true);
    // The chunks go by their numbers, not by their order.
    image.insertSegmentBefore(chunks.at(-1)!, chunks[0]);
    expect(image.getICCProfile()!.equals(profile)).toBe(true);
    expect(image.setICCProfile(null).getICCProfile()).toBeNull();
  });

  it("refuses a profile with too many chunks and keeps the old one", async () => {
    const image = (await load(gray)).setICCProfile(createProfile(128));
    // The number of chunks is stored in one byte, and this profile is one byte larger than 255
    // full chunks.
    const huge = new ICCProfile(new Uint8Array(255 * 65519 + 1));
    expect(() => image.setICCProfile(huge)).toThrow("too large");
    expect(image.getICCProfile()!.getData()).toHaveLength(128);
  });

  it("tells how well browsers show its colours", async () => {
    const [color, grey] = [await load(camera), await load(gray)];
    expect([color.getSupport(), grey.getSupport()]).toEqual(["FullSupport", "FullSupport"]);
    // The profile is for RGB data, so it suits the colour photo but not the grey file.
    const profile = createProfile(128);
    expect(color.setICCProfile(profile).getSupport()).toBe(ImageSupport.FullSupport);
    expect(grey.setICCProfile(profile).getSupport()).toBe(ImageSupport.MaybeWrongColors);
    expect((await load(cmyk)).getSupport()).toBe(ImageSupport.MaybeWrongColors);
  });

  it.each([
    ["EXIF data with a unit", ResolutionUnit.IN, 300 / 0.0254],
    ["the default when these have no absolute unit", ResolutionUnit.NONE, 100 / 0.0254],
    ["the JFIF record when these have no unit", null, 10000],
  ])("takes its resolution from %s", async (_, unit, expected) => {
    const exif = new Exif();
    exif.setTagValue(Exif.Image.XResolution, new Rational(300));
    if (unit !== null) exif.setTagValue(Exif.Image.ResolutionUnit, unit);
    // The record says 100 per centimetre, or 10000 per metre, and the EXIF data say 300 without
    // regard to the unit. The expected values differ in all three cases, so the source of the
    // result can be told.
    const image = (await load(gray)).setJFIF(new JFIF(ResolutionUnit.CM, 100, 100)).setExif(exif);
    expect(image.getResolutionX()).toBeCloseTo(expected);
  });

  it("does not share later changes with its copy", async () => {
    const image = await load(gray);
    const copy = image.clone().addComment("copy");
    expect([image.getComments(), copy.getComments()]).toEqual([[], ["copy"]]);
  });
});

describe("the orientation and date of a photo", () => {
  it("are set, changed and removed", async () => {
    const image = await load(gray);
    const bytes = image.getData();
    // Upright and unset both need no entry in a file without one, so the very same array must come
    // back and no EXIF block is made.
    expect(image.setExifOrientation(1).setExifOrientation(0).getData()).toBe(bytes);
    expect(image.setExifOrientation(6).getExifOrientation()).toBe(6);
    expect(image.setExifOrientation(0).getExifOrientation()).toBe(0);
    // Only the orientation is gone, and the block that held it stays.
    expect(image.getExif()).not.toBeNull();
  });

  // Zeros and blanks stand for an unknown date. Passed on to Date as numbers, the zeros would give
  // a day in November 1899 instead of null.
  it.each([
    ["2019:07:14 10:20:30", new Date(2019, 6, 14, 10, 20, 30)],
    ["2019-07-14 10:20:30", new Date(2019, 6, 14, 10, 20, 30)],
    ["2019:07:14", new Date(2019, 6, 14)],
    ["0000:00:00 00:00:00", null],
    ["    :  :     :  :  ", null],
    ["", null],
  ])("are read from the text '%s'", async (text, expected) => {
    const exif = new Exif();
    exif.setTagValue(Exif.Photo.DateTimeOriginal, text);
    expect((await load(gray)).setExif(exif).getCreationDate()).toEqual(expected);
  });

  it("are told as far as they can be read when the EXIF data are damaged", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const image = await load(camera);
    const data = image.getData().slice();
    // The thumbnail now ends far behind the block.
    const length = data.findIndex(
      (_, i) => data[i] === 2 && data[i + 1] === 2 && data[i + 2] === 4,
    );
    // The entry is little-endian with its value at byte 8, so byte 10 adds 0xff << 16, over 16
    // million, to the length.
    data[length + 10] = 0xff;
    const damaged = new JPEGImage(data);
    // Reading the whole block is strict and throws, while orientation and date are still found on
    // their own.
    expect(() => damaged.getExif()).toThrow(RangeError);
    expect(damaged.getExifOrientation()).toBe(6);
    expect(damaged.getCreationDate()).toEqual(image.getCreationDate());
    expect(damaged.getWidth()).toBe(24);

    // No byte-order mark.
    data[image.getSegment(JPEGMarker.APP1)!.getOffset() + 10] = 0;
    // The block begins 10 bytes into the segment, behind marker, length and identifier. The image
    // shares the array with the test and sees the change, so neither answer may be remembered from
    // before.
    expect([damaged.getExifOrientation(), damaged.getCreationDate()]).toEqual([0, null]);
    expect(warn).toHaveBeenCalledWith(expect.stringMatching(/^Ignoring unreadable Exif data/));
  });
});

describe("optimizing", () => {
  /** A picture with slopes and grain, which takes many bytes at the best quality. */
  async function createPhoto(width: number, height: number): Promise<JPEGImage> {
    const image = new DecodedImage(
      new Uint8ClampedArray(width * height * 4).fill(255),
      width,
      height,
    );
    image.getData().forEach((_, i, data) => {
      // Four bytes make a pixel: at width 200, index 805 belongs to pixel 201, which is x = 1, y =
      // 1. The colours stay between 18 and 238, so none is clamped, and alpha keeps its 255.
      const [x, y] = [(i >> 2) % width, Math.floor((i >> 2) / width)];
      if (i % 4 < 3) data[i] = 128 + 90 * Math.sin((x + 40 * (i % 4)) / 30) + 20 * Math.sin(y * x);
    });
    return JPEGImage.encode(image, 1);
  }

  it("makes a file smaller and keeps its metadata", async () => {
    const exif = (await load(camera)).getExif()!;
    const photo = (await createPhoto(200, 100))
      .setExif(exif)
      .setICCProfile(createProfile(300))
      .addComment("mine");
    // Kept to show that optimizing returns a new image and leaves this one's array in place.
    const bytes = photo.getData();

    const optimized = await photo.optimize({ resizeWidth: 100 });
    expect(photo.getData()).toBe(bytes);
    expect(optimized.getSize()).toBeLessThan(photo.getSize() / 2);
    // Just the width was given, and the height follows in proportion: 100 * 100 / 200 = 50.
    expect([optimized.getWidth(), optimized.getHeight()]).toEqual([100, 50]);
    expect(optimized.getICCProfile()).toEqual(photo.getICCProfile());
    expect(optimized.getComments()).toEqual(["mine", "Optimized by composer/imaging"]);
    const newExif = optimized.getExif()!;
    // The old thumbnail is dropped, and the tags for the pixel size follow the new picture.
    expect(newExif.getThumbnail()).toBeNull();
    expect(newExif.getTagValue(Exif.Photo.PixelXDimension)).toBe(100);
    expect(newExif.getTagValue(Exif.Photo.PixelYDimension)).toBe(50);
    expect(newExif.getTagValue(Exif.Image.ImageWidth)).toBeNull();
    expect(optimized.getExifOrientation()).toBe(6);
    // A second run has nothing to do and gives back the same object.
    expect(await optimized.optimize()).toBe(optimized);
  });

  it.each([
    ["a file stored as RGB", rgb],
    ["a grey file", gray],
    ["a CMYK file", cmyk],
    ["a file that cannot become smaller", progressive],
  ])("leaves %s as it is", async (_, url) => {
    const image = await load(url);
    // Identity is stricter than equal bytes: the image is not even copied.
    expect(await image.optimize()).toBe(image);
  });

  it("does not move a segment that the end of the file cuts off", async () => {
    const image = await load(progressive);
    // As when a damaged scan looks like the start of a segment, and the browser shows it all the same.
    const data = [...image.getData().subarray(0, -2), 0xff, 0xe1, 0xff, 0, 1];
    // The file's last two bytes gave way to an APP1 marker that promises 0xff00 = 65280 bytes but
    // has one. The mocked result is the intact file, three bytes shorter than the input.
    vi.spyOn(remote, "optimizeJPEG").mockResolvedValue(image.getData());
    const optimized = await new JPEGImage(Uint8Array.from(data)).optimize();
    expect(optimized.getSegments().every((segment) => segment.isComplete())).toBe(true);
    expect((await optimized.decode()).getWidth()).toBe(24);
  });
});

describe("an EXIF block as cameras and other programs leave it", () => {
  const DATE = "2019:07:14 10:20:30";
  type Entry = readonly [tag: number, type: number, count: number, value: number];

  /** Big-endian. The date stands at 8, its directory at 28, the first directory at 46. */
  function createSegment(entries: readonly Entry[], link: number | null = 0, padding = 0) {
    // The first directory stands at 46, with 2 bytes for its count and 12 for each entry. The link
    // takes four more bytes, which null leaves out altogether.
    const end = 48 + 12 * entries.length;
    const block = new Uint8Array(end + (link === null ? 0 : 4) + padding);
    const view = new DataView(block.buffer);
    const write = (offset: number, directory: readonly Entry[]) => {
      view.setUint16(offset, directory.length);
      directory.forEach(([tag, type, count, value], i) => {
        // Tag and type share a 32-bit word: 0x112 and 3 become 0x01120003. Tags from 0x8000 turn
        // negative in the shift, but setUint32 stores the right bits all the same.
        view.setUint32(offset + 2 + 12 * i, (tag << 16) | type);
        view.setUint32(offset + 6 + 12 * i, count);
        // A 16-bit value stands in the first half of its four-byte field: 6 is written as 0, 6, 0,
        // 0.
        view.setUint32(offset + 10 + 12 * i, type === 3 ? value << 16 : value);
      });
    };
    // Big-endian mark, 42, and the offset of the first directory. The date has 19 characters and a
    // closing zero, which fills 8 to 27. Its directory takes 2 + 12 + 4 bytes from 28, so the next
    // begins at 46.
    block.set([0x4d, 0x4d, 0, 42, 0, 0, 0, 46, ...new TextEncoder().encode(DATE)]);
    write(28, [[0x9003, 2, 20, 8]]);
    write(46, entries);
    // For 0 the bytes are zero already, and for null there is no room to write to.
    if (link) view.setUint32(end, link);
    return JPEGSegment.create(JPEGMarker.APP1, block, "Exif\0");
  }
  const turned = (orientation: number): Entry => [0x112, 3, 1, orientation];
  // Orientation 6, and the pointer to the directory with the date.
  const sound: Entry[] = [turned(6), [0x8769, 4, 1, 28]];

  // Where two orientations compete, the first one counts, in the same directory as well as across
  // segments.
  it.each([
    ["a GPS pointer that leads outside", () => [createSegment([...sound, [0x8825, 4, 1, 9999]])]],
    ["a link that leads outside", () => [createSegment(sound, 9999)]],
    ["no closing link", () => [createSegment(sound, null)]],
    ["a second orientation", () => [createSegment([...sound, turned(3)])]],
    ["a second segment", () => [createSegment(sound), createSegment([turned(1)])]],
  ])("tells orientation and date despite %s, also when optimized", async (_, createSegments) => {
    vi.spyOn(console, "warn").mockReturnValue();
    // The sample's own block says 8 and has to go, or it could answer in place of the made one.
    const image = (await load(progressive)).setExif(null);
    // Taken before the segments are added, so the mocked result has no EXIF data, and what the
    // optimized file tells must have been carried over.
    vi.spyOn(remote, "optimizeJPEG").mockResolvedValue(image.getData());
    const optimized = await image.addSegments(createSegments()).optimize();
    expect(optimized).not.toBe(image);
    for (const file of [image, optimized]) {
      expect(file.getExifOrientation()).toBe(6);
      expect(file.getCreationDate()).toEqual(new Date(2019, 6, 14, 10, 20, 30));
    }
  });

  it("unfolds into no more values than it has room for", async () => {
    vi.spyOn(console, "warn").mockReturnValue();
    // The hundred entries point to the same 4000 * 8 = 32000 bytes, which the padding makes room
    // for. Read one by one, they would unfold a block of some 33 KB into 3.2 million bytes.
    const shared = Array.from({ length: 100 }, (_, i): Entry => [0x5000 + i, 5, 4000, 8]);
    const image = (await load(progressive)).setExif(null);
    image.addSegment(createSegment([...shared, turned(6)], 0, 32_000));
    // Two of the 101 entries remain, and reading ends without an error.
    expect(image.getExif()?.getTags()).toHaveLength(2);
  });
});
