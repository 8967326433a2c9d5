import {
  createCanvasContext2D,
  getImageSize,
  type ImageBitmapLike,
  loadImage,
} from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";

/** Turns an image upright and shrinks it until its longer side has at most `maxSize` pixels. */
export async function orientImage<Image extends ImageBitmapLike>(
  image: Image,
  orientation: ExifOrientation,
  maxSize = 0,
): Promise<Image | HTMLImageElement> {
  if (orientation === ExifOrientation.UNDEFINED || orientation === ExifOrientation.NORMAL) {
    return image;
  }
  const size = getImageSize(image);
  const scale = maxSize === 0 ? 1 : Math.min(maxSize / size.max(), 1);
  const width = Math.max(Math.round(scale * size.getWidth()), 1);
  const height = Math.max(Math.round(scale * size.getHeight()), 1);
  const isSwap = ExifOrientation.isSwap(orientation);
  const context = createCanvasContext2D(isSwap ? height : width, isSwap ? width : height);
  context.scale(scale, scale);
  ExifOrientation.toTransform(orientation, size).apply(context);
  context.drawImage(image, 0, 0);
  return loadImage(context.canvas, { encoderType: "image/png" });
}
