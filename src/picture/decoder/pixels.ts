import { createCanvas, getCanvasContext2D } from "@/zirca/graphics";

/** The pixels of an image, or of a part of it. A canvas of the caller's is overwritten. */
export function getImageData(
  image: HTMLImageElement,
  canvas: HTMLCanvasElement = createCanvas(),
  left = 0,
  top = 0,
  width = image.naturalWidth,
  height = image.naturalHeight,
): ImageData {
  canvas.width = image.naturalWidth;
  canvas.height = image.naturalHeight;
  const context = getCanvasContext2D(canvas);
  context.globalCompositeOperation = "copy";
  context.drawImage(image, 0, 0);
  return context.getImageData(left, top, width, height);
}
