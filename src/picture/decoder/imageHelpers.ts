import type { Bytes } from "@/imaging/Bytes";
import { Cancel, type CancelToken } from "@/zirca/async";
import { error, IllegalArgumentError, IOError, RuntimeException } from "@/zirca/errors";
import { readFileAsArrayBuffer, readFileAsDataURL } from "@/zirca/file";
import { createCanvasContext2D, isBlob, loadImage } from "@/zirca/graphics";
import { ImageContentSummary } from "./ImageContentSummary";
import {
  getImageDecoders,
  type ImageDecoder,
  type ImageDecoderClass,
  type ImageInfo,
} from "./ImageDecoder";
// Each registers itself.
import "./GenericImageDecoder";
import "./jpeg";
import "./png";

export { orientImage } from "./orientImage";

/** A canvas that does not show what was drawn on it. */
@error("CanvasError")
export class CanvasError extends RuntimeException {}

/** A decoder for an image file. `decoderType` forces a kind, whatever the file seems to be. */
export async function createImageDecoder(
  source: Blob | Bytes,
  decoderType?: ImageDecoderClass,
): Promise<ImageDecoder> {
  const data = isBlob(source) ? new Uint8Array(await readFileAsArrayBuffer(source)) : source;
  if (decoderType) {
    const decoder = decoderType.create(data);
    if (!decoder) throw new Error("Decoder cannot read file");
    return decoder;
  }
  for (const candidate of getImageDecoders()) {
    const decoder = candidate.create(data);
    if (decoder) return decoder;
  }
  throw new IllegalArgumentError("No matching image decoder found");
}

/** The image as it is stored, whatever its orientation. */
export async function readImage(source: Blob | Bytes, size?: number): Promise<HTMLImageElement> {
  return (await createImageDecoder(source)).readImage(size);
}

export async function readImageInfo(source: Blob | Bytes): Promise<ImageInfo> {
  return (await createImageDecoder(source)).readInfo();
}

/**
 * Shrinks an image until its longer side has at most `size` pixels. Some devices fail to draw large
 * images without a word, which `checkForErrors` finds out.
 */
export async function resizeImage(
  image: HTMLImageElement,
  size: number,
  checkForErrors = false,
  epsilon = ImageContentSummary.defaultErrorMargin,
): Promise<HTMLImageElement> {
  const { naturalWidth, naturalHeight } = image;
  const scale = size / Math.max(naturalWidth, naturalHeight);
  if (scale >= 1) return image;

  const width = Math.max(Math.round(scale * naturalWidth), 1);
  const height = Math.max(Math.round(scale * naturalHeight), 1);
  const context = createCanvasContext2D(width, height);
  context.drawImage(image, 0, 0, width, height);
  if (checkForErrors) {
    const summary = ImageContentSummary.create(context.canvas);
    if (!summary.isSimilarTo(ImageContentSummary.create(image), false, epsilon)) {
      throw new CanvasError("Resized canvas is different from original image");
    }
  }
  return loadImage(context.canvas, { encoderType: "image/png" });
}

export async function createImageDataUrl(
  file: File,
  cancelToken?: CancelToken | null,
): Promise<string> {
  try {
    return await readFileAsDataURL(file, { cancelToken });
  } catch (reason) {
    if (reason instanceof Cancel) throw reason;
    throw new IOError(`Unable to read file ${file.name}`, reason);
  }
}
