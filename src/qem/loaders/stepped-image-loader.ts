const MIN_SIZE = 64;
/** The most that the server draws and that phones can hold. */
const MAX_SIZE = 4096;

export function toSizeStep(size: number): number {
  return Math.min(MAX_SIZE, 2 ** Math.ceil(Math.log2(Math.max(MIN_SIZE, size || 0))));
}

/** Loads at powers of two, so that zooming doesn't load anew at every step. */
export abstract class SteppedImageLoader<Source> extends nuvel.ImageLoader<Source> {
  protected override normalizeSize(size: number): number {
    return toSizeStep(size);
  }
}

export function toImage(canvas: HTMLCanvasElement, type?: string, quality?: number) {
  return nuvel.html.loadImage(new Image(), canvas.toDataURL(type, quality || undefined));
}

/** A canvas of those proportions whose longer side has the given length. */
export function createCanvas(shape: nuvel.Dimension, size: number): CanvasRenderingContext2D {
  const { width, height } = shape.contain(size, size).getSize().round().toObject();
  const canvas = document.createElement("canvas");
  canvas.width = Math.max(1, width);
  canvas.height = Math.max(1, height);
  return canvas.getContext("2d")!;
}
