/*
 * Checks how `ExifDataView` writes and reads single entries and how it copes with damaged
 * directories. The first group sends a value of nearly every type through both byte orders and
 * compares one entry byte by byte. The second puts a broken entry between two good ones, or states
 * far too many entries, and counts the warnings, for which it replaces `console.warn`.
 */
import { afterEach, beforeEach, describe, expect, it, type MockInstance, vi } from "vitest";
import { Rational } from "@/zirca/math/Rational";
import { ExifDataView } from "./ExifDataView";
import { ExifTag } from "./tags/ExifTag";
import { ExifTagGroup } from "./tags/ExifTagGroup";
import { type ExifRawValue, ExifTagType } from "./tags/ExifTagType";
import { imageTagDefs } from "./tags/imageTagDefs";

const { Image } = ExifTagGroup;

/**
 * Picks out the pairs of digits, so spaces are free.
 */
const hex = (text: string) =>
  Uint8Array.from(text.match(/[0-9a-f]{2}/gi)!, (pair) => Number.parseInt(pair, 16));

function tagOf(type: ExifTagType, value: ExifRawValue): ExifTag {
  return new ExifTag(Image, 1, type, value);
}

describe("an EXIF entry", () => {
  // Sizes on both sides of the four bytes that fit into an entry: two shorts stay inside, while
  // the text with its five bytes goes to the data offset. A zero denominator and an empty value
  // must survive too.
  const extremes: readonly (readonly [string, ExifTag])[] = [
    ["bytes", tagOf(ExifTagType.BYTE, Uint8Array.of(1, 255))],
    ["a text", tagOf(ExifTagType.ASCII, Uint8Array.of(97, 98, 99, 100, 0))],
    ["unsigned shorts", tagOf(ExifTagType.SHORT, Uint16Array.of(1, 65535))],
    ["unsigned longs", tagOf(ExifTagType.LONG, Uint32Array.of(1, 4294967295))],
    ["fractions", tagOf(ExifTagType.RATIONAL, [new Rational(4294967295, 2), new Rational(5, 0)])],
    ["signed bytes", tagOf(ExifTagType.SBYTE, Int8Array.of(-1))],
    ["signed shorts", tagOf(ExifTagType.SSHORT, Int16Array.of(-1, -32768, 3))],
    ["signed longs", tagOf(ExifTagType.SLONG, Int32Array.of(-2147483648))],
    ["signed fractions", tagOf(ExifTagType.SRATIONAL, [new Rational(-1, 3)])],
    ["floats", tagOf(ExifTagType.FLOAT, Float32Array.of(-0.5))],
    ["doubles", tagOf(ExifTagType.DOUBLE, Float64Array.of(Math.PI))],
    ["nothing", tagOf(ExifTagType.LONG, new Uint32Array())],
  ];

  it.each(extremes)("keeps %s in both byte orders", (_, tag) => {
    for (const littleEndian of [true, false]) {
      // At an odd offset in a larger buffer, as they come in files.
      const view = new ExifDataView(new Uint8Array(64).subarray(3));
      // The entry takes bytes 1 to 12, so 13 is the first free offset for a longer value.
      const size = view.setExifTag(1, tag, 13, littleEndian);
      expect(size).toBe(tag.getByteSize() > 4 ? tag.getByteSize() : 0);
      expect(view.getExifTag(1, Image, littleEndian).equals(tag)).toBe(true);
    }
  });

  it("has the bytes that the format prescribes", () => {
    const tag = ExifTag.create(imageTagDefs.Orientation, Uint16Array.of(6));
    // The filling shows that the two unused bytes behind the short are set to zero and not left as
    // they were.
    const written = new Uint8Array(12).fill(0xee);
    new ExifDataView(written).setExifTag(0, tag, 0, true);
    expect(written).toEqual(hex("12 01 03 00 01 00 00 00 06 00 00 00"));
    new ExifDataView(written).setExifTag(0, tag, 0, false);
    expect(written).toEqual(hex("01 12 00 03 00 00 00 01 00 06 00 00"));
  });

  it("cannot be written with an unknown type", () => {
    const view = new ExifDataView(new Uint8Array(64));
    // Creating the tag must succeed; the error is expected from writing it.
    const tag = tagOf(13 as ExifTagType, Uint8Array.of(1));
    expect(() => view.setExifTag(0, tag, 12, true)).toThrow("Unknown Exif tag type: 13");
  });
});

/** A view of these bytes alone, in a memory that goes on behind them. */
function viewOf(text: string): ExifDataView {
  const bytes = hex(text);
  // The bytes stand there twice and the view covers the first half, so a read beyond its end would
  // find memory and has to be stopped by the view's own bounds.
  return new ExifDataView(Uint8Array.from([...bytes, ...bytes]).subarray(0, bytes.length));
}

describe("a directory with damaged entries", () => {
  let warn: MockInstance<typeof console.warn>;

  beforeEach(() => {
    warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  });

  afterEach(() => {
    warn.mockRestore();
  });

  it.each([
    ["an unknown type", "00 02 00 0d 00 00 00 01 00 00 00 00", "Unknown Exif tag type: 13"],
    ["numbers beyond the end", "00 02 00 04 00 00 00 02 00 00 00 28", /bounds/],
    ["bytes beyond the end", "00 02 00 07 00 00 00 05 00 00 00 28", /bounds/],
    ["more values than any file has", "00 02 00 05 ff ff ff ff 00 00 00 08", /bounds/],
  ])("gives the others and warns of %s", (_, entry, message) => {
    const good = (tag: string) => `00 ${tag} 00 03 00 00 00 01 00 07 00 00`;
    // The directory has 2 + 3 * 12 + 4 = 42 bytes. Values at 0x28 = 40 with 8 or 5 bytes thus run
    // over the end. The count ffffffff would mean 34 gigabytes of fractions and is refused by its
    // size before anything is read.
    const view = viewOf(`00 03 ${good("01")} ${entry} ${good("03")} 00 00 00 00`);
    const tags = view.getExifTags(0, Image, false);
    expect(tags.map((tag) => tag.getTag())).toEqual([1, 3]);
    expect(warn).toHaveBeenCalledExactlyOnceWith(
      typeof message === "string" ? `Warning: ${message}` : expect.stringMatching(message),
    );
  });

  it("does not go on for long behind its end", () => {
    // States 65535 entries but has room for one. The second would start at 14, right at the end:
    // it fails with a warning, and the loop stops there.
    const view = viewOf("ff ff 00 01 00 03 00 00 00 01 00 07 00 00");
    expect(view.getExifTags(0, Image, false)).toHaveLength(1);
    expect(warn).toHaveBeenCalledOnce();
  });
});
