/*
 * Derives a picture's transform from its EXIF orientation and loads images from the blob that
 * `getBlob` delivers. Both directions of JSON conversion throw, so code that saves pictures has to
 * keep these out.
 */
import { UnsupportedOperationError } from "@/zirca/errors";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { loadImageOfFile } from "./images";
import { LocalPicture } from "./LocalPicture";
import type { PictureImageOptions } from "./Picture";

/** A picture of a file that only this run of the application can reach, and that can't be stored. */
export abstract class AbstractBlobPicture extends LocalPicture {
  constructor(
    id: string,
    name: string,
    size: number,
    width: number,
    height: number,
    date: Date,
    mimeType: string,
    protected readonly orientation: ExifOrientation,
  ) {
    const transform = ExifOrientation.toTransform(orientation, width, height);
    // The parent takes the size after width and height, this constructor before them. All three
    // are numbers, so the type checker would not notice a mix-up.
    super(id, name, width, height, size, date, mimeType, transform);
  }

  static fromJSON(): never {
    throw new UnsupportedOperationError("HTML 5 pictures can't be deserialized");
  }

  toJSON(): never {
    throw new UnsupportedOperationError("Blob pictures can't be serialized");
  }

  loadImage(size: number, options: PictureImageOptions = {}): Promise<HTMLImageElement> {
    return loadImageOfFile(this, () => this.getBlob(), size, this.getMimeType(), options);
  }
}
