/*
 * Serves as the fallback among the registered decoders: with priority 0 it is asked after those of
 * a higher one, and its create() refuses nothing, so bytes that are no image are noticed only when
 * readInfo() or readImage() decodes them.
 */
import type { Bytes } from "@/imaging/Bytes";
import { ImageSupport } from "@/imaging/icc/ImageSupport";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { ImageDecoder, type ImageInfo, imageDecoder } from "./ImageDecoder";

/** Takes any file, and measures the image by decoding it. */
@imageDecoder(0)
export class GenericImageDecoder extends ImageDecoder {
  static override create(data: Bytes): ImageDecoder | null {
    return new GenericImageDecoder(data);
  }

  async readInfo(): Promise<ImageInfo> {
    const { naturalWidth, naturalHeight } = await this.readImage();
    return {
      type: "image",
      width: naturalWidth,
      height: naturalHeight,
      orientation: ExifOrientation.UNDEFINED,
      thumbnailOrientation: ExifOrientation.UNDEFINED,
      support: ImageSupport.NoSupport,
    };
  }
}
