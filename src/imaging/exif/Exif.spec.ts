/*
 * Checks EXIF blocks down to their bytes, and the list of tags that `Exif` keeps in memory. The
 * first group compares written blocks with the expected layout, reads them back in both byte
 * orders and refuses broken headers. The second covers adding, replacing, selecting and removing
 * tags, and the independence of a clone. The helpers build a new `Exif` on each call, so a test
 * may change its own.
 */
import { describe, expect, it } from "vitest";
import { Endianness } from "../Endianness";
import { JPEGImage } from "../jpeg/JPEGImage";
import { Exif } from "./Exif";
import { ExifTag } from "./tags/ExifTag";
import { ExifTagGroup } from "./tags/ExifTagGroup";

const { BIG, LITTLE } = Endianness;

const toHexText = (bytes: Uint8Array) =>
  Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join(" ");

const fromHexText = (text: string) =>
  Uint8Array.from(text.split(" "), (pair) => Number.parseInt(pair, 16));

function createExif(fill: (exif: Exif) => void): Exif {
  const exif = new Exif();
  fill(exif);
  return exif;
}

const turned = () => createExif((exif) => exif.setTagValue(Exif.Image.Orientation, 6));

/** Something in every directory, with values inside and outside the entries. */
const full = () =>
  createExif((exif) => {
    exif.setTagValue(Exif.Image.Make, "Maker");
    exif.setTagValue(Exif.Image.Orientation, 3);
    exif.setTagValue(Exif.Photo.DateTimeOriginal, "2019:07:14 10:20:30");
    exif.setTagValue(Exif.Photo.UserComment, "hi");
    exif.setTagValue(Exif.Iop.InteroperabilityIndex, "R98");
    exif.setTagValue(Exif.GPSInfo.GPSLatitudeRef, "N");
    exif.setTagValue(Exif.Thumbnail.Orientation, 3);
    // Just a JPEG's start and end markers, with one more byte behind them.
    exif.setThumbnail(new JPEGImage(Uint8Array.of(0xff, 0xd8, 0xff, 0xd9, 7)));
  });

describe("an EXIF block", () => {
  // An empty block takes 14 bytes: 8 for the header, 2 for the number of entries and 4 for the
  // next directory's offset. An entry adds 12. The orientation is a short at the start of its
  // four-byte field, hence `06 00 00 00` in one byte order and `00 06 00 00` in the other.
  it.each([
    ["nothing", new Exif(), LITTLE, "49 49 2a 00 08 00 00 00 00 00 00 00 00 00"],
    [
      "an orientation",
      turned(),
      LITTLE,
      "49 49 2a 00 08 00 00 00 01 00 12 01 03 00 01 00 00 00 06 00 00 00 00 00 00 00",
    ],
    [
      "the same for big-endian readers",
      turned(),
      BIG,
      "4d 4d 00 2a 00 00 00 08 00 01 01 12 00 03 00 00 00 01 00 06 00 00 00 00 00 00",
    ],
  ])("with %s has the bytes of its format", (_, exif, endianness, expected) => {
    expect(toHexText(exif.write(endianness))).toBe(expected);
  });

  it("puts long texts behind their directory, which IFD0 points to", () => {
    const exif = turned();
    exif.setTagValue(Exif.Photo.DateTimeOriginal, "2019:07:14 10:20:30");
    const view = new DataView(exif.write(BIG).buffer);
    // The header takes 8 bytes, IFD0 with the orientation and the pointer 2 + 2 * 12 + 4 = 30, the
    // photo directory 2 + 12 + 4 = 18, and the text 19 characters and a zero byte: 8 + 30 + 18 +
    // 20 = 76. So the photo directory starts at 38 and its text at 56.
    expect(view.byteLength).toBe(76);
    // The pointer's value, the next directory, the text's offset, the end of the last directory.
    expect([30, 34, 48, 52].map((offset) => view.getUint32(offset))).toEqual([38, 0, 56, 0]);
  });

  it.each([BIG, LITTLE])("gives everything back in the byte order %d", (endianness) => {
    const exif = full();
    // The byte order is not passed on; reading has to find it from the mark at the block's start.
    const read = Exif.read(exif.write(endianness));
    expect(read.equals(exif)).toBe(true);
    expect(toHexText(read.write(endianness))).toBe(toHexText(exif.write(endianness)));
  });

  it("can hold an interoperability directory or a thumbnail alone", () => {
    // The format reaches this directory through the photo directory, which has no tag of its own
    // here.
    const iop = createExif((exif) => exif.setTagValue(Exif.Iop.InteroperabilityIndex, "R98"));
    expect(Exif.read(iop.write()).equals(iop)).toBe(true);
    const thumbnail = new Exif([], new JPEGImage(Uint8Array.of(1, 2, 3)));
    // An empty IFD0 with the header, then a second directory with three entries that nobody added,
    // then the three bytes of the thumbnail: 59 in all.
    expect(thumbnail.write()).toHaveLength(14 + 2 + 3 * 12 + 4 + 3);
    expect(Exif.read(thumbnail.write()).equals(thumbnail)).toBe(true);
  });

  // The second block has 14 bytes and places its directory at 13, where the two-byte count no
  // longer fits. The third ends at 12, but the next directory's offset would take bytes 10 to 13.
  it.each([
    ["an unknown byte order", "4a 4a 00 2a 00 00 00 08 00 00 00 00 00 00", /header: 4a4a$/],
    ["its first directory outside", "4d 4d 00 2a 00 00 00 0d 00 00 00 00 00 00", /bounds/],
    ["no room for the next directory's offset", "4d 4d 00 2a 00 00 00 08 00 00 00 00", /bounds/],
  ])("cannot be read with %s", (_, block, message) => {
    expect(() => Exif.read(fromHexText(block))).toThrow(message);
  });

  it("can lie anywhere in a buffer", () => {
    const block = turned().write();
    const memory = new Uint8Array(50);
    // With the block at 5, reading works only if offsets count from the block's start and not from
    // the buffer's.
    memory.set(block, 5);
    expect(Exif.read(memory.buffer, 5, block.length).equals(turned())).toBe(true);
    expect(Exif.read(memory.subarray(5, 5 + block.length)).equals(turned())).toBe(true);
  });
});

describe("the list of tags", () => {
  it("holds one tag several times", () => {
    const exif = turned();
    exif.addTagValue(Exif.Image.Orientation, 8);
    expect(exif.getTagValues(Exif.Image.Orientation)).toEqual([6, 8]);
    expect(Exif.read(exif.write()).getTagValue(Exif.Image.Orientation)).toBe(6);
    const [first] = exif.getTags(Exif.Image.Orientation);
    // Removal goes by identity: the second call no longer finds the object and leaves the other
    // orientation, 8, in place.
    expect([exif.removeTag(first), exif.removeTag(first)]).toEqual([true, false]);
    exif.setTagValues(Exif.Image.Orientation, [1, 2, 3]);
    // Three and not four, since `setTagValues` has replaced the remaining 8.
    expect(exif.removeTags(Exif.Image.Orientation)).toHaveLength(3);
    expect(exif.getTagValue(Exif.Image.Orientation)).toBeNull();
  });

  it("is selected by group", () => {
    const exif = full();
    expect(exif.getTags(ExifTagGroup.Photo)).toHaveLength(2);
    exif.removeTags(ExifTagGroup.Photo);
    // The groups in the order in which `full` set them: two of Image, then Iop, GPSInfo and
    // Thumbnail.
    expect(exif.getTags().map((tag) => tag.getGroup())).toEqual([0, 0, 3, 4, 1]);
  });

  it("refuses what follows from the layout, and leaves it out when writing", () => {
    const pointer = ExifTag.create(Exif.Image.ExifTag, Uint32Array.of(99));
    expect(() => new Exif().addTag(pointer)).toThrow(
      "Automatically generated tag must not be added manually: Exif.Image.ExifTag",
    );
    // The constructor takes the pointer without complaint, but the block is as long as an empty
    // one.
    expect(new Exif([pointer]).write()).toHaveLength(14);
  });

  it("is the copy's own", () => {
    const exif = full();
    const copy = exif.clone();
    copy.removeTags();
    expect(exif.equals(full())).toBe(true);
    expect(copy.getThumbnail()).not.toBe(exif.getThumbnail());
  });
});
