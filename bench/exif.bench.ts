/*
 * Compares the project's own reader with exifr on one JPEG of 2000 by 1500 pixels held in memory.
 * The photo is made once, with an embedded thumbnail and a large maker note, and both benchmarks
 * read its orientation, date and size. Each checks its answers, so a reader that fails quickly
 * cannot look fast.
 */
import { parse } from "exifr";
import { bench, describe } from "vitest";
import { createEncodedImage } from "@/imaging";
import { DecodedImage } from "@/imaging/DecodedImage";
import { Exif } from "@/imaging/exif/Exif";
import { JPEGImage } from "@/imaging/jpeg/JPEGImage";
import { Rational } from "@/zirca/math/Rational";

/** A photo with about the metadata that cameras write. */
async function createPhoto(): Promise<Uint8Array<ArrayBuffer>> {
  // The pattern is computed, not random, so each run encodes the same photo.
  const pixels = (width: number, height: number) =>
    new DecodedImage(
      Uint8ClampedArray.from({ length: width * height * 4 }, (_, i) => (i * i) % 251),
      width,
      height,
    );
  // The small image becomes the thumbnail inside the metadata.
  const exif = new Exif([], await JPEGImage.encode(pixels(160, 120), 0.7));
  exif.setTagValue(Exif.Image.Make, "Maker");
  exif.setTagValue(Exif.Image.Model, "Model 1");
  exif.setTagValue(Exif.Image.Orientation, 6);
  exif.setTagValue(Exif.Image.DateTime, "2019:07:14 10:20:30");
  exif.setTagValue(Exif.Photo.DateTimeOriginal, "2019:07:14 10:20:30");
  exif.setTagValue(Exif.Photo.PixelXDimension, 2000);
  exif.setTagValue(Exif.Photo.PixelYDimension, 1500);
  // Adds 20,000 bytes that neither reader is asked for.
  exif.setTagValue(Exif.Photo.MakerNote, new Uint8Array(20_000).fill(7));
  for (const tag of [Exif.Photo.ExposureTime, Exif.Photo.FNumber, Exif.Photo.FocalLength]) {
    exif.setTagValue(tag, new Rational(1, 125));
  }
  return (await JPEGImage.encode(pixels(2000, 1500), 0.9)).setExif(exif).getData();
}

const photo = await createPhoto();

describe("orientation, date and size of a photo", () => {
  bench("our reader", () => {
    // A new object each time, so no result can be kept on it from the last iteration.
    const image = createEncodedImage(photo);
    const size = [image.getWidth(), image.getHeight()];
    if (image.getExifOrientation() !== 6 || !image.getCreationDate() || size[0] !== 2000) {
      throw new Error("Wrong answer");
    }
  });

  bench("exifr", async () => {
    const pick = ["Orientation", "DateTimeOriginal", "ExifImageWidth", "ExifImageHeight"];
    // Untranslated, the orientation stays the number 6 instead of a text. ExifImageWidth is this
    // library's name for PixelXDimension.
    const tags = await parse(photo, { pick, translateValues: false });
    if (tags.Orientation !== 6 || !tags.DateTimeOriginal || tags.ExifImageWidth !== 2000) {
      throw new Error("Wrong answer");
    }
  });
});
