import type { DrawableImage } from "@/imagecache/CachedImage";
import { createCanvasContext2D } from "@/zirca/graphics";

/** In pixels. */
export const METAL_TEXTURE_SIZE = 1024;
const SIZE = METAL_TEXTURE_SIZE;

/** How metallic a print on bare aluminium is: the lighter the ink, the more metal shines through. */
export function drawAluminium(print: DrawableImage, brushing: DrawableImage): HTMLCanvasElement {
  const context = drawStretched(print);
  context.globalAlpha = 0.3;
  context.drawImage(brushing, 0, 0, SIZE, SIZE);
  changePixels(context, (data, index) => {
    const grey = 0.299 * data[index] + 0.587 * data[index + 1] + 0.144 * data[index + 2];
    data.fill(0.65 * addContrast(grey, 114), index, index + 3);
    data[index + 3] = (40 * Math.max(0, 127 - grey)) / 128 + 215;
  });
  return context.canvas;
}

/** For aluminium primed with white ink: the roughness in green, the metal in blue. */
export function drawWhiteInkMetallic(print: DrawableImage): HTMLCanvasElement {
  const context = drawStretched(print);
  changePixels(context, (data, index) => {
    data[index] = 0;
    data[index + 1] = 1.612 * addContrast(getLightness(data[index + 1]), -216);
    data[index + 2] = 43;
    data[index + 3] = 255;
  });
  return context.canvas;
}

/** The normals of a fine grain, which shows only in the darkest parts of the print. */
export function drawWhiteInkBump(print: DrawableImage, noise: DrawableImage): HTMLCanvasElement {
  const context = drawStretched(print);
  changePixels(context, (data, index) => {
    data[index + 3] = 255 - getLightness(data[index + 1]);
    data.fill(0, index, index + 3);
  });
  context.globalCompositeOperation = "source-in";
  context.drawImage(noise, 0, 0, SIZE, SIZE);
  context.globalCompositeOperation = "destination-over";
  context.fillStyle = "#fff";
  context.fillRect(0, 0, SIZE, SIZE);
  const heights = context.getImageData(0, 0, SIZE, SIZE);
  context.putImageData(createNormalMap(heights, { bias: 0, invertG: true }), 0, 0);
  return context.canvas;
}

/** From the heights in the red channel. A bias from 0 to 1 flattens the slopes. */
export function createNormalMap(
  { data, width, height }: ImageData,
  { bias, invertG }: { readonly bias: number; readonly invertG: boolean },
): ImageData {
  const result = new ImageData(width, height);
  const steepness = (1 - bias) / 255 / 2;
  for (let y = 0, index = 0; y < height; y++) {
    const up = y > 0 ? 4 * width : 0;
    const down = y < height - 1 ? 4 * width : 0;
    for (let x = 0; x < width; x++, index += 4) {
      const left = x > 0 ? 4 : 0;
      const right = x < width - 1 ? 4 : 0;
      const nx = (data[index - left] - data[index + right]) * steepness;
      const ny = (data[index - up] - data[index + down]) * (invertG ? -steepness : steepness);
      const scale = 127.5 / Math.sqrt(nx * nx + ny * ny + 1);
      result.data[index] = 127.5 + nx * scale;
      result.data[index + 1] = 127.5 + ny * scale;
      result.data[index + 2] = 127.5 + scale;
      result.data[index + 3] = 255;
    }
  }
  return result;
}

function drawStretched(image: DrawableImage): CanvasRenderingContext2D {
  const context = createCanvasContext2D(SIZE, SIZE);
  context.drawImage(image, 0, 0, SIZE, SIZE);
  return context;
}

function changePixels(
  context: CanvasRenderingContext2D,
  change: (data: Uint8ClampedArray, index: number) => void,
): void {
  const pixels = context.getImageData(0, 0, SIZE, SIZE);
  const { data } = pixels;
  for (let index = 0; index < data.length; index += 4) change(data, index);
  context.putImageData(pixels, 0, 0);
}

/** `contrast` runs from -255 to 255. */
function addContrast(level: number, contrast: number): number {
  return ((259 * (contrast + 255)) / (255 * (259 - contrast))) * (level - 128) + 128;
}

/** 0 for black, and 255 from a very dark grey on. */
function getLightness(green: number): number {
  return Math.round(Math.min(255, (green / 11) * 255));
}
