/*
 * Checks the converters through real definitions, then the tables and the registry, then the tag
 * class with its names and JSON form, and last the conversion of resolutions. Raw values are
 * spelled as strings with one character for each byte, which keeps zeros and character codes
 * visible.
 */
import { describe, expect, it } from "vitest";
import { Rational } from "@/zirca/math/Rational";
import { ExifTag } from "./ExifTag";
import { type ExifTagDef, getExifTagDef } from "./ExifTagDef";
import { ExifTagGroup } from "./ExifTagGroup";
import { type ExifRawValue, ExifTagType } from "./ExifTagType";
import { getExifTagDefs } from "./getExifTagDefs";
import { gpsInfoTagDefs } from "./gpsInfoTagDefs";
import { imageTagDefs } from "./imageTagDefs";
import { photoTagDefs } from "./photoTagDefs";
import { ResolutionUnit } from "./ResolutionUnit";
import { thumbnailTagDefs } from "./thumbnailTagDefs";

/**
 * Characters must be below 256. Encoding the string as UTF-8 instead would turn the "\xc3\xa9"
 * used below into four bytes rather than two.
 */
const bytes = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0));

/**
 * The definition must have a converter; a raw kind such as `rationals` would fail here.
 */
function fromRaw<Raw extends ExifRawValue, Value>(def: ExifTagDef<Raw, Value>, raw: Raw): Value {
  return def.converter!.fromRaw(raw);
}

/**
 * Spreading gives a plain array, so results compare by their numbers and not by their array class.
 * The cast is there for the compiler: 16-bit values come through whole.
 */
function toRaw<Raw extends ExifRawValue, Value>(def: ExifTagDef<Raw, Value>, value: Value) {
  return [...(def.converter!.toRaw(value) as Uint8Array)];
}

describe("the values of tags", () => {
  it.each([
    ["with one zero", "abc\0", "abc"],
    ["with several zeros", "abc\0\0\0", "abc"],
    ["without a zero", "abc", "abc"],
    ["with a zero inside", "a\0b\0", "a\0b"],
    ["in UTF-8", "\xc3\xa9\0", "é"],
  ])("are texts %s", (_, raw, text) => {
    expect(fromRaw(imageTagDefs.Make, bytes(raw))).toBe(text);
  });

  // The Unicode row has the low byte first, as a little-endian platform stores it. In the second
  // row "ASCII" is filled up with zeros to eight bytes; in the last it has five, so no text is
  // left behind the code.
  it.each([
    ["Unicode", "UNICODE\0h\0i\0", "hi"],
    ["another code", "ASCII\0\0\0plain", "plain"],
    ["nothing but a cut-off code", "ASCII", ""],
  ])("are comments in %s", (_, raw, text) => {
    expect(fromRaw(photoTagDefs.UserComment, bytes(raw))).toBe(text);
  });

  it("are written as the format wants them", () => {
    expect(toRaw(imageTagDefs.Make, "abc")).toEqual([...bytes("abc\0")]);
    expect(toRaw(photoTagDefs.UserComment, "hi")).toEqual([...bytes("UNICODE\0h\0i\0")]);
    // Two bytes and no terminating zero, unlike the text of Make above.
    expect(toRaw(imageTagDefs.XPTitle, "é")).toEqual([0xe9, 0]);
    // The number wraps at 16 bits: 70000 - 65536 = 4464.
    expect(toRaw(imageTagDefs.Compression, 70000)).toEqual([4464]);
    expect(toRaw(imageTagDefs.Compression, null)).toEqual([]);
    // An undefined orientation is written as a value, whereas null above leaves the tag empty.
    expect(toRaw(imageTagDefs.Orientation, 0)).toEqual([0]);
  });

  it("are nothing, or an undefined unit or orientation, when the tag is empty", () => {
    expect(fromRaw(imageTagDefs.Compression, new Uint16Array())).toBeNull();
    expect(fromRaw(imageTagDefs.XResolution, [])).toBeNull();
    // Zero is the UNDEFINED member, here and for the unit below.
    expect(fromRaw(imageTagDefs.Orientation, new Uint16Array())).toBe(0);
    expect(fromRaw(imageTagDefs.ResolutionUnit, new Uint16Array())).toBe(0);
  });
});

describe("the definitions", () => {
  it("have one entry for each number of a group, in ascending order", () => {
    const sizes = [0, 1, 2, 3, 4].map((group: ExifTagGroup) => {
      const tags = Object.values(getExifTagDefs(group)).map(({ tag }) => tag);
      // The set drops repeated numbers and the sort orders the rest, so a duplicate or a misplaced
      // entry makes the lists differ. The comparison function is needed because the default order
      // is that of texts, with 10 before 9.
      expect(tags).toEqual([...new Set(tags)].sort((a, b) => a - b));
      return tags.length;
    });
    // In the order of the enum: Image, Thumbnail, Photo, Iop, GPSInfo. The first two agree because
    // the thumbnail's table is made from the image's, and GPSInfo has the numbers 0 to 30.
    expect(sizes).toEqual([210, 210, 69, 5, 31]);
    expect(() => getExifTagDefs(5 as ExifTagGroup)).toThrow("Unknown Exif tag group: 5");
  });

  it("differ by group", () => {
    // 274 is defined for the image as well, so this shows that the registry keeps the groups apart
    // and returns the very object of the table.
    expect(getExifTagDef(ExifTagGroup.Thumbnail, 274)).toBe(thumbnailTagDefs.Orientation);
    expect(ExifTag.create(imageTagDefs.Orientation, Uint16Array.of(1))).toSatisfy(
      (tag: ExifTag) =>
        tag.matches(imageTagDefs.Orientation) && !tag.matches(thumbnailTagDefs.Orientation),
    );
    // One name can stand for different types in two groups.
    expect(imageTagDefs.SubjectDistance.type).toBe(ExifTagType.SRATIONAL);
    expect(photoTagDefs.SubjectDistance.type).toBe(ExifTagType.RATIONAL);
    expect(gpsInfoTagDefs.GPSAltitudeRef.type).toBe(ExifTagType.BYTE);
  });
});

describe("a tag", () => {
  it("is named after its definition, or its number", () => {
    const raw = bytes("a\0");
    const date = ExifTag.create(photoTagDefs.DateTimeOriginal, raw);
    expect(date.getName()).toBe("Exif.Photo.DateTimeOriginal");
    // No definition has this number in Photo, so the number becomes the name. Stored as ASCII it
    // still reads as a text; stored as SHORT, below, it stays an array.
    const unknown = new ExifTag(ExifTagGroup.Photo, 18246, ExifTagType.ASCII, raw);
    expect(unknown.getName()).toBe("Exif.Photo.18246");
    expect(unknown.getValue()).toBe("a");
    const number = new ExifTag(ExifTagGroup.Photo, 18246, ExifTagType.SHORT, Uint16Array.of(3));
    expect(number.getValue()).toEqual(Uint16Array.of(3));
  });

  it("goes through JSON", () => {
    // The second fraction is written in lowest terms, 10/100 as "1/10", and the tag read back must
    // still equal the first.
    const values = [new Rational(300), new Rational(10, 100)];
    const tag = ExifTag.create(imageTagDefs.WhitePoint, values);
    // JSON.stringify calls `toJSON` by itself.
    const json = JSON.parse(JSON.stringify(tag));
    expect(json).toEqual({ group: 0, tag: 318, type: 5, value: ["300/1", "1/10"] });
    expect(ExifTag.fromJSON(json).equals(tag)).toBe(true);
    // 13 is the first number after DOUBLE, the last type.
    expect(() => ExifTag.fromJSON({ ...json, type: 13 })).toThrow("Unknown Exif tag type: 13");
  });
});

// Inches give 100 * 72 / 2.54 = 2834.645669. The last two units have no length, so the default of
// 99 comes back in place of the resolution.
it.each([
  [72, ResolutionUnit.IN, 2834.645669],
  [300, ResolutionUnit.CM, 30000],
  [3, ResolutionUnit.MM, 3000],
  [3, ResolutionUnit.UM, 3000000],
  [3, ResolutionUnit.M, 3],
  [3, ResolutionUnit.NONE, 99],
  [3, ResolutionUnit.UNDEFINED, 99],
])("a resolution of %d with unit %d is %d dots per metre", (resolution, unit, expected) => {
  expect(ResolutionUnit.toDPM(resolution, unit, 99)).toBeCloseTo(expected, 5);
});
