import type { EncodedImage } from "@/imaging/EncodedImage";
import { PNGImage } from "@/imaging/png/PNGImage";
import { type CancelToken, Queue } from "@/zirca/async";
import { IOError } from "@/zirca/errors";
import { readFileAsArrayBuffer } from "@/zirca/file";
import {
  closeBitmap,
  createCanvasContext2D,
  createImageBitmapLike,
  createImageBlob,
  getImageSize,
  type ImageBitmapLike,
  loadImage,
} from "@/zirca/graphics";
import { withoutExifOrientation } from "@/zirca/graphics/exifOrientationRemoval";
import { Dimension } from "@/zirca/math/Dimension";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import type { Picture, PictureImageOptions } from "./Picture";

/** Lets the 200 megapixels of a phone through. A file of a few bytes can claim any size. */
const MAX_PIXELS = 220_000_000;

/** More at once would be no faster, and each takes its pixels in memory. */
const decoding = new Queue(3);

export function checkPixelCount(name: string, width: number, height: number): void {
  const pixels = width * height;
  if (pixels === 0 || pixels > MAX_PIXELS) {
    throw new IOError(`The picture '${name}' can't be used with ${width} x ${height} pixels`);
  }
}

/**
 * Most servers overlook the orientation of a PNG file, while browsers heed it. So that the picture
 * looks the same everywhere, its pixels are turned instead.
 */
export async function turnUpright(image: EncodedImage): Promise<EncodedImage> {
  const orientation = image.getExifOrientation();
  if (!(image instanceof PNGImage) || orientation <= ExifOrientation.NORMAL) return image;
  return image.clone().setExif(null).convert({ orientation });
}

/** An image of a picture that is made from its file, as large as fits into a square. */
export function loadImageOfFile(
  picture: Picture,
  getFile: () => Promise<Blob>,
  target: number,
  encoderType: string,
  { untransformed, cancelToken }: PictureImageOptions,
  enlarges = true,
): Promise<HTMLImageElement> {
  return decoding.add(async () => {
    // The browser would turn the image of a blob.
    const data = new Uint8Array(await readFileAsArrayBuffer(await getFile(), { cancelToken }));
    const image =
      (await decodeReduced(picture, data, target)) ??
      // An image element also shows what there is of a file that was cut off.
      (await createImageBitmapLike(data, { cancelToken }).catch(() =>
        loadImage(data, { cancelToken }),
      ));
    const size = enlarges ? target : Math.min(target, getImageSize(image).max());
    const context = drawPicture(picture, image, size, untransformed);
    closeBitmap(image);
    return encodeImage(context, encoderType, cancelToken);
  }, cancelToken);
}

/**
 * A JPEG file can be decoded at some eighths of its size, with a fraction of the time and memory. Null where
 * the platform can't, or nothing would be gained.
 */
async function decodeReduced(
  picture: Picture,
  data: Uint8Array<ArrayBuffer>,
  target: number,
): Promise<ImageBitmapLike | null> {
  const [width, height] = [picture.getWidth(true), picture.getHeight(true)];
  const share = Math.ceil((8 * target) / Math.max(width, height)) / 8;
  const type = picture.getMimeType();
  if (share >= 1 || type !== "image/jpeg" || typeof ImageDecoder === "undefined") return null;

  const decoder = new ImageDecoder({
    type,
    data: withoutExifOrientation(data) ?? data,
    desiredWidth: Math.ceil(width * share),
    desiredHeight: Math.ceil(height * share),
  });
  try {
    const { image } = await decoder.decode();
    return await createImageBitmap(image).finally(() => image.close());
  } catch {
    // The usual decoders forgive more.
    return null;
  } finally {
    decoder.close();
  }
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
