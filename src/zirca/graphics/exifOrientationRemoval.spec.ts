/*
 * Builds tiny JPEG headers by hand and runs removeExifOrientation over them. Each case compares
 * the whole array afterwards, because the function edits its argument: a turned picture must end
 * up byte for byte like one built with orientation 1, and a skipped one must stay as it was.
 */
import { describe, expect, it } from "vitest";
import { removeExifOrientation } from "./exifOrientationRemoval";

const LITTLE = true;
const BIG = false;

interface Entry {
  readonly tag?: number;
  readonly type?: number;
  readonly count?: number;
}

/** The start of a JPEG with one entry in its EXIF directory. */
function jpeg(littleEndian: boolean, orientation: number, entry: Entry = {}): Uint8Array {
  // The segment length 36 counts from offset 4 and so ends at 40; less its own 2 bytes and the 6
  // of the EXIF header, 28 remain for the TIFF data that starts at 12. The directory lies 8 bytes
  // into that data.
  const bytes = new Uint8Array(42);
  bytes.set([0xff, 0xd8, 0xff, 0xe1, 0, 36, 0x45, 0x78, 0x69, 0x66]);
  const tiff = new DataView(bytes.buffer, 12);
  tiff.setUint16(0, littleEndian ? 0x4949 : 0x4d4d);
  tiff.setUint32(4, 8, littleEndian);
  tiff.setUint16(8, 1, littleEndian);
  tiff.setUint16(10, entry.tag ?? 0x112, littleEndian);
  tiff.setUint16(12, entry.type ?? 3, littleEndian);
  tiff.setUint32(14, entry.count ?? 1, littleEndian);
  tiff.setUint16(18, orientation, littleEndian);
  return bytes;
}

/**
 * Puts one extra 0xff between the start of the image and the APP1 marker.
 */
const filled = (bytes: Uint8Array) => Uint8Array.of(0xff, 0xd8, 0xff, ...bytes.slice(2));

describe("removing the EXIF orientation", () => {
  it.each([
    ["little-endian", jpeg(LITTLE, 6), jpeg(LITTLE, 1)],
    ["big-endian", jpeg(BIG, 8), jpeg(BIG, 1)],
    ["behind a fill byte", filled(jpeg(BIG, 6)), filled(jpeg(BIG, 1))],
  ])("makes it normal (%s)", (_, bytes, expected) => {
    expect(removeExifOrientation(bytes)).toBe(true);
    expect(bytes).toEqual(expected);
  });

  it.each([
    ["that is normal", jpeg(BIG, 1)],
    ["of another type", jpeg(BIG, 6, { type: 4 })],
    ["of two values", jpeg(BIG, 6, { count: 2 })],
    ["under another tag", jpeg(BIG, 6, { tag: 0x113 })],
    ["in a file of another kind", jpeg(BIG, 6).fill(0, 0, 1)],
    [
      "after the start of the scan",
      Uint8Array.of(0xff, 0xd8, 0xff, 0xda, ...jpeg(BIG, 6).slice(2)),
    ],
  ])("leaves alone one %s", (_, bytes) => {
    // A copy, since comparing the array with itself would hide a change.
    const before = bytes.slice();
    expect(removeExifOrientation(bytes)).toBe(false);
    expect(bytes).toEqual(before);
  });

  it("fails where the data is cut short", () => {
    // The segment still claims 28 TIFF bytes from offset 12, but only 24 are left, so creating the
    // view over them throws.
    expect(() => removeExifOrientation(jpeg(BIG, 6).slice(0, 36))).toThrow(RangeError);
  });
});
