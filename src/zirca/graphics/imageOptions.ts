import type { CancelToken } from "../async";
import { clamp } from "../math";
import { Dimension } from "../math/Dimension";
import { Rectangle } from "../math/Rectangle";

/** How an image is made from another: cropped first, then resized, then encoded. */
export interface ImageOptions {
  /** The crop rectangle in source pixels; by default it reaches to the source's edges. */
  readonly cropX?: number;
  readonly cropY?: number;
  /** May be negative, to the left of `cropX`. */
  readonly cropWidth?: number;
  readonly cropHeight?: number;
  /** The box for the cropped source; a side below 1 is no bound. */
  readonly resizeWidth?: number;
  readonly resizeHeight?: number;
  /** The most pixels of the result, whatever the mode. */
  readonly resizeArea?: number;
  /** "max" (the default) fits inside the box and never enlarges; "min" covers it and never shrinks. */
  readonly resizeMode?: "max" | "min" | "exact";
  readonly resizeQuality?: "pixelated" | ImageSmoothingQuality;
  /** Prefer offscreen canvases. */
  readonly offscreen?: boolean;
  /** A media type, or "image/webp+png" or "image/webp+jpeg" for WebP where it can be encoded. */
  readonly encoderType?: string;
  /** From 0 to 1. */
  readonly encoderOptions?: number;
  readonly crossOrigin?: string;
  readonly cancelToken?: CancelToken | null;
  /** The source's own size, when it is known before the source is decoded. */
  readonly width?: number;
  readonly height?: number;
}

/** The part of the source that is used, inside the source and not rounded. */
export function resolveCropOptions(options: ImageOptions, sourceSize: Dimension): Rectangle {
  const width = sourceSize.getWidth();
  const height = sourceSize.getHeight();
  const { cropX = 0, cropY = 0, cropWidth, cropHeight } = options;
  const x = [cropX, cropWidth === undefined ? width : cropX + cropWidth];
  const y = [cropY, cropHeight === undefined ? height : cropY + cropHeight];
  const left = clamp(Math.min(...x), 0, width);
  const top = clamp(Math.min(...y), 0, height);
  return new Rectangle(
    left,
    top,
    clamp(Math.max(...x), 0, width) - left,
    clamp(Math.max(...y), 0, height) - top,
  );
}

/** The size to draw a source of `sourceSize` at. */
export function resolveResizeOptions(options: ImageOptions, sourceSize: Dimension): Dimension {
  const { resizeWidth = 0, resizeHeight = 0, resizeArea, resizeMode = "max" } = options;
  const hasWidth = resizeWidth >= 1;
  const hasHeight = resizeHeight >= 1;
  if (!hasWidth && !hasHeight && resizeArea === undefined) return sourceSize;

  // With an area, a missing side comes from the area and not from the other side.
  const byArea =
    resizeArea === undefined ? undefined : Math.sqrt(resizeArea / sourceSize.getArea());
  const ratio = sourceSize.getAspectRatio();
  let width = resizeWidth;
  if (!hasWidth)
    width = byArea !== undefined ? sourceSize.getWidth() * byArea : resizeHeight * ratio;
  let height = resizeHeight;
  if (!hasHeight) height = byArea !== undefined ? sourceSize.getHeight() * byArea : width / ratio;

  const size = resizeByMode(sourceSize, width, height, resizeMode);
  const tooLarge = resizeArea !== undefined && size.getArea() > resizeArea;
  return (tooLarge ? size.scale(Math.sqrt(resizeArea / size.getArea())) : size).round();
}

function resizeByMode(source: Dimension, width: number, height: number, mode: string): Dimension {
  switch (mode) {
    case "max": {
      const isLarger = source.getWidth() > width || source.getHeight() > height;
      return isLarger ? source.contain(width, height).getSize() : source;
    }
    case "min": {
      const isSmaller = source.getWidth() < width || source.getHeight() < height;
      return isSmaller ? source.cover(width, height).getSize() : source;
    }
    default:
      return new Dimension(width, height);
  }
}
