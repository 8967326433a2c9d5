/*
 * Checks the bytes of a JFIF record, its way back from them, and the conversion of its thumbnail
 * to pixels and back.
 */
import { expect, it } from "vitest";
import { ResolutionUnit } from "../exif/tags/ResolutionUnit";
import { JFIF } from "./JFIF";

it("a JFIF record has the layout of its format", () => {
  expect([...new JFIF().write()]).toEqual([1, 2, 1, 0, 96, 0, 96, 0, 0]);
  // 258 is 0x0102, which shows the byte order. The height follows from the data: 6 / 3 / 2 = 1.
  const jfif = new JFIF()
    .setDensity(ResolutionUnit.CM, 258, 3)
    .setThumbnail(Uint8Array.of(1, 2, 3, 4, 5, 6), 2);
  const written = jfif.write();
  expect([...written]).toEqual([1, 2, 2, 1, 2, 0, 3, 2, 1, 1, 2, 3, 4, 5, 6]);
  expect(JFIF.read(written)).toEqual(jfif);
  // The last byte of the thumbnail is missing.
  expect(() => JFIF.read(written.subarray(0, 14))).toThrow(RangeError);
});

it("its thumbnail goes through pixels, the last one included", () => {
  // The alpha of 9 is not stored and comes back as 255.
  const pixels = new ImageData(new Uint8ClampedArray([1, 2, 3, 9, 4, 5, 6, 9]), 1, 2);
  const jfif = new JFIF().setThumbnailImageData(pixels);
  expect([...jfif.getThumbnailImageData().data]).toEqual([1, 2, 3, 255, 4, 5, 6, 255]);
  expect(jfif.hasThumbnail()).toBe(true);
  expect(jfif.removeThumbnail().hasThumbnail()).toBe(false);
  expect(() => jfif.setThumbnail(new Uint8Array(256 * 3), 256)).toThrow("must not exceed 255");
});
