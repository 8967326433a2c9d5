/*
 * Checks JPEG and PNG metadata against files assembled on the spot: a canvas encodes the picture,
 * and handmade segments go in right behind its first marker, so the reader meets them before the
 * canvas's own headers. The JPEG tests first read such files back, sound and damaged, then look at
 * the bytes of a resized copy to see which EXIF data and colour profiles it holds. The PNG test
 * needs only the canvas.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { config } from "../../core/config";
import { Dimension } from "../../core/geometry";
import { toArrayBuffer, toImage } from "../blob";
import { createExif, createJpeg, createSegment, insertSegments } from "../testing/jpeg";
import { ImageMetaData } from "./image-metadata";
import { copyJpegMetadata, JpegMetaDataReader } from "./jpeg";
import { PngMetaDataReader } from "./png";

const reader = new JpegMetaDataReader();
const exifSegment = (...values: Parameters<typeof createExif>) =>
  createSegment(0xe1, "Exif\0\0", createExif(...values));

/** All bytes as characters, so that a text in them can be looked for. */
async function toText(blob: Blob): Promise<string> {
  // The decoder gives one character per byte, so positions in the text are positions in the file.
  // Bytes 0x80 to 0x9f do not become the character of the same code under this label; expected
  // texts must avoid them or be decoded the same way.
  return new TextDecoder("latin1").decode(await toArrayBuffer(blob));
}

describe("the metadata of a JPEG file", () => {
  it.each([false, true])("is read in either byte order (big-endian: %s)", async (bigEndian) => {
    // The first segment has the EXIF marker but another identifier, so the reader has to go on to
    // the last one for the orientation and date.
    const file = insertSegments(
      await createJpeg(30, 20),
      createSegment(0xe1, "http://ns.adobe.com/xap/1.0/\0"),
      // Conditions of arithmetic coding: no frame header, though its marker looks like one.
      createSegment(0xcc, "\0\0\0\0\0\0"),
      exifSegment({ bigEndian, orientation: 6 }),
    );
    // Months count from zero here: 6 is July, as in the default date of createExif, which is
    // expected to be read as UTC.
    const expected = new ImageMetaData(new Dimension(30, 20), 6, Date.UTC(2019, 6, 1, 12, 30));
    expect((await reader.read(file)).equals(expected)).toBe(true);
  });

  it.each([
    ["a pointer that leads outside", [0x69, 0x87, 4, 0, 1, 0, 0, 0, 0xff, 0xff]],
    ["a second orientation", [0x12, 0x01, 3, 0, 1, 0, 0, 0, 3, 0]],
  ])("keeps the orientation that is followed by %s", async (_, entry) => {
    const exif = createExif({ orientation: 6 });
    // The first directory starts at 8 with a two-byte count and entries of 12 bytes, so 22 is its
    // second entry, after the orientation at 10. The ten bytes are little-endian; the bad pointer
    // becomes 65535 in a payload of 200 bytes.
    exif.set(entry, 22);
    const file = insertSegments(await createJpeg(3, 2), createSegment(0xe1, "Exif\0\0", exif));
    expect((await reader.read(file)).getOrientation()).toBe(6);
  });

  it("has no date when the camera's clock was never set", async () => {
    const date = "    :  :     :  :  ";
    const file = insertSegments(await createJpeg(3, 2), exifSegment({ date }));
    expect((await reader.read(file)).getCreationDate()).toBeNull();
  });

  // The nine bytes hold the whole 8-byte header and then break off within the entry count of the
  // first directory.
  it.each([
    ["empty", new Uint8Array()],
    ["damaged", createExif({}).subarray(0, 9)],
  ])("is read in spite of %s EXIF data, after bytes that fill up", async (_, exif) => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    // Inserted last, these stand between the EXIF segment and the next marker. The reader moves on
    // by one byte for each of them.
    const fill = Uint8Array.of(0xff, 0xff);
    const file = insertSegments(
      await createJpeg(30, 20),
      createSegment(0xe1, "Exif\0\0", exif),
      fill,
    );
    expect((await reader.read(file)).equals(new ImageMetaData(new Dimension(30, 20)))).toBe(true);
    warn.mockRestore();
  });

  it("includes the embedded thumbnail when asked for", async () => {
    const thumbnail = new Uint8Array(await toArrayBuffer(await createJpeg(16, 12)));
    const file = insertSegments(await createJpeg(30, 20), exifSegment({ thumbnail }));
    const metaData = await new JpegMetaDataReader({ loadThumbnails: true }).read(file);
    expect(metaData.getThumbnail()?.naturalWidth).toBe(16);
    expect(metaData.getThumbnailOrientation()).toBe(8);
    // The same file read without the option: the thumbnail is there but must not be reported.
    expect((await reader.read(file)).getThumbnail()).toBeNull();
  });

  // The text fails at byte 0. The second file announces a segment of 18 bytes from byte 2, so the
  // next marker is looked for at byte 20, beyond the ten bytes there are.
  it.each([
    ["a text", "hello"],
    ["a file cut off in its headers", "\u00ff\u00d8\u00ff\u00e0\0\u0010JFIF"],
  ])("cannot be read from %s", async (_, text) => {
    const bytes = Uint8Array.from(text, (letter) => letter.charCodeAt(0));
    await expect(reader.read(new Blob([bytes]))).rejects.toThrow("Not a JPEG file");
  });
});

describe("a resized copy", () => {
  // The configuration is shared by all tests, so a case that keeps profiles must not affect the
  // next one.
  afterEach(() => config.setValue("qem.upload.picture.resize.keepColorProfile", null));

  it.each([
    ["drops the colour profile", false, []],
    [
      "keeps the colour profile when configured",
      true,
      ["\x01\x02first", "\x02\x02second", "\x01\x01"],
    ],
  ])("takes over the EXIF data with its own size and %s", async (_, keep, profile) => {
    config.setValue("qem.upload.picture.resize.keepColorProfile", keep);
    const source = insertSegments(
      await createJpeg(40, 30),
      exifSegment({ orientation: 6 }),
      createSegment(0xe2, "ICC_PROFILE\0\x01\x02first"),
      createSegment(0xe2, "ICC_PROFILE\0\x02\x02second"),
    );
    // This orientation must vanish: the EXIF segment of the target is cut out and the source's
    // takes its place.
    const target = insertSegments(await createJpeg(20, 15), exifSegment({ orientation: 3 }));
    const copy = await copyJpegMetadata(source, target);

    const text = await toText(copy);
    const exif = createExif({ orientation: 6, width: 20, height: 15 });
    // Compares the whole payload, so nothing but width and height may differ from the source's
    // 4000 by 3000.
    expect(text.split("Exif\0\0")[1]?.startsWith(await toText(new Blob([exif])))).toBe(true);
    // The last one is the canvas's.
    const profiles = text.split("ICC_PROFILE\0").slice(1);
    // The source comes from a canvas too and brings that profile as its third; the target's own is
    // cut out either way. With an empty expectation no profile at all may be left.
    expect(profiles.map((part, i) => part.slice(0, profile[i]?.length))).toEqual(profile);
    // Orientation 6 is a quarter turn, so the stored 20 by 15 pixels are shown 15 wide.
    expect((await toImage(copy)).naturalWidth).toBe(15);
  });

  it("of a file without EXIF data gets an empty EXIF segment", async () => {
    const bare = await createJpeg(40, 30);
    const copy = await copyJpegMetadata(bare, await createJpeg(20, 15));
    // The length of 8 counts its own two bytes and the six of the identifier, with no payload
    // behind them.
    expect(await toText(copy.slice(2, 12))).toBe("\u00ff\u00e1\0\x08Exif\0\0");
    expect((await toImage(copy)).naturalWidth).toBe(20);
  });
});

it("a PNG file tells its size", async () => {
  // A width above 255 needs two bytes, 1 and 44, and so shows that they are read in the right
  // order.
  const canvas = new OffscreenCanvas(300, 7);
  canvas.getContext("2d");
  const png = await canvas.convertToBlob();
  const pngReader = new PngMetaDataReader();
  const metaData = await pngReader.read(png);
  expect(metaData.equals(new ImageMetaData(new Dimension(300, 7)))).toBe(true);
  await expect(pngReader.read(png.slice(1))).rejects.toThrow("Not a PNG file");
});
