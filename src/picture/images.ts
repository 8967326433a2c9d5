import type { EncodedImage } from "@/imaging/EncodedImage";
import { PNGImage } from "@/imaging/png/PNGImage";
import type { CancelToken } from "@/zirca/async";
import { readFileAsArrayBuffer } from "@/zirca/file";
import {
  createCanvasContext2D,
  createImageBitmapLike,
  createImageBlob,
  type ImageBitmapLike,
  loadImage,
} from "@/zirca/graphics";
import { Dimension } from "@/zirca/math/Dimension";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import type { Picture } from "./Picture";

/**
 * Most servers overlook the orientation of a PNG file, while browsers heed it. So that the picture
 * looks the same everywhere, its pixels are turned instead.
 */
export async function turnUpright(image: EncodedImage): Promise<EncodedImage> {
  const orientation = image.getExifOrientation();
  if (!(image instanceof PNGImage) || orientation <= ExifOrientation.NORMAL) return image;
  return image.clone().setExifOrientation(ExifOrientation.NORMAL).convert({ orientation });
}

/** Decodes a file's pixels as they are stored, whatever their orientation. */
export async function decodeStoredImage(
  file: Blob,
  cancelToken?: CancelToken | null,
): Promise<ImageBitmapLike> {
  // The browser would turn the image of a blob.
  const data = new Uint8Array(await readFileAsArrayBuffer(file, { cancelToken }));
  return createImageBitmapLike(data, { cancelToken });
}

/**
 * Draws a picture, displayed or as stored, as large as fits into a square. The image holds the
 * stored picture in any size.
 */
export function drawPicture(
  picture: Picture,
  image: CanvasImageSource,
  target: number,
  untransformed = false,
  roundSide: (side: number) => number = Math.floor,
): CanvasRenderingContext2D {
  const width = picture.getWidth(untransformed);
  const height = picture.getHeight(untransformed);
  const size = new Dimension(width, height).contain(target, target);
  // A very long picture must not lose its shorter side.
  const canvasWidth = Math.max(roundSide(size.getWidth()), 1);
  const canvasHeight = Math.max(roundSide(size.getHeight()), 1);

  const context = createCanvasContext2D(canvasWidth, canvasHeight);
  context.imageSmoothingQuality = "high";
  context.scale(canvasWidth / width, canvasHeight / height);
  if (!untransformed) picture.getTransform().apply(context);
  context.drawImage(image, 0, 0, picture.getWidth(true), picture.getHeight(true));
  return context;
}

/** Completes with an image element. Encoding goes on beside the other work of the page. */
export async function encodeImage(
  { canvas }: CanvasRenderingContext2D,
  encoderType: string,
  cancelToken?: CancelToken | null,
): Promise<HTMLImageElement> {
  return loadImage(await createImageBlob(canvas, { encoderType }), { cancelToken });
}

/** What an image of a picture is encoded with: PNG files may be transparent. */
export function getEncoderType(picture: Picture): string {
  return picture.getMimeType() === "image/png" ? "image/webp+png" : "image/webp+jpeg";
}
