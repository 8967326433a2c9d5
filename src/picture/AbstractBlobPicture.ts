import { UnsupportedOperationError } from "@/zirca/errors";
import { closeBitmap } from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { decodeStoredImage, drawPicture, encodeImage } from "./images";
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
    super(id, name, width, height, size, date, mimeType, transform);
  }

  static fromJSON(): never {
    throw new UnsupportedOperationError("HTML 5 pictures can't be deserialized");
  }

  toJSON(): never {
    throw new UnsupportedOperationError("Blob pictures can't be serialized");
  }

  async loadImage(
    size: number,
    { untransformed, cancelToken }: PictureImageOptions = {},
  ): Promise<HTMLImageElement> {
    const image = await decodeStoredImage(await this.getBlob(), cancelToken);
    const context = drawPicture(this, image, size, untransformed);
    closeBitmap(image);
    return encodeImage(context, this.getMimeType(), cancelToken);
  }
}
