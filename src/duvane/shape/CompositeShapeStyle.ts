import {
  type AnyCanvas,
  createCanvas,
  getCanvasContext2D,
  type ImageBitmapLike,
  isCanvasImageSource,
  isImage,
  waitForImage,
} from "@/zirca/graphics";
import { Dimension } from "@/zirca/math/Dimension";

/** A colour text or another style of the canvas; an image is repeated in both directions. */
export type ShapeStyle =
  string | CanvasPattern | CanvasGradient | ImageBitmapLike | AnyCanvas | CompositeShapeStyle;

/** Two styles painted over each other, such as a texture tinted with a colour. */
export class CompositeShapeStyle {
  private canvas: HTMLCanvasElement | null = null;

  constructor(
    private readonly operation: GlobalCompositeOperation,
    private readonly source: ShapeStyle,
    private readonly destination: ShapeStyle,
  ) {}

  /** In pixels; a colour counts as one. */
  static getSize(style: ShapeStyle): Dimension {
    if (style instanceof CompositeShapeStyle) return style.getSize();
    return isCanvasImageSource(style)
      ? new Dimension(style.width, style.height)
      : new Dimension(1, 1);
  }

  getOperation(): GlobalCompositeOperation {
    return this.operation;
  }

  getSource(): ShapeStyle {
    return this.source;
  }

  getDestination(): ShapeStyle {
    return this.destination;
  }

  /** Of the larger input. */
  getSize(): Dimension {
    return Dimension.max(
      CompositeShapeStyle.getSize(this.source),
      CompositeShapeStyle.getSize(this.destination),
    );
  }

  /** The same canvas each time, or null while an image is loading. */
  createCanvas(): HTMLCanvasElement | null {
    if (this.canvas !== null) return this.canvas;
    const size = this.getSize();
    const canvas = createCanvas(Math.max(1, size.getWidth()), Math.max(1, size.getHeight()));
    const context = getCanvasContext2D(canvas);
    context.globalCompositeOperation = this.operation;
    if (
      this.drawShapeStyle(context, this.source) &&
      this.drawShapeStyle(context, this.destination)
    ) {
      this.canvas = canvas;
    }
    return this.canvas;
  }

  /** Covers the whole canvas. Returns false while an image is loading. */
  drawShapeStyle(context: CanvasRenderingContext2D, style: ShapeStyle): boolean {
    const { width, height } = context.canvas;
    const paint = resolveStyle(style);
    if (paint === null) return false;
    if (isCanvasImageSource(paint)) {
      if (!isBroken(paint)) context.drawImage(paint, 0, 0, width, height);
    } else {
      context.fillStyle = paint;
      context.fillRect(0, 0, width, height);
    }
    return true;
  }

  preload(promises: Promise<unknown>[]): void {
    preloadStyle(this.source, promises);
    preloadStyle(this.destination, promises);
  }
}

type CanvasStyle = Exclude<ShapeStyle, CompositeShapeStyle>;

/** What a canvas can paint with, or null while an image is loading. */
function resolveStyle(style: ShapeStyle): CanvasStyle | null {
  if (style instanceof CompositeShapeStyle) return style.createCanvas();
  return isImage(style) && !style.complete ? null : style;
}

/** An image that failed to load. A canvas refuses to draw it with an exception. */
function isBroken(style: CanvasStyle): boolean {
  return isImage(style) && style.complete && style.naturalWidth === 0;
}

export type Paint = string | CanvasPattern | CanvasGradient;

/** Null while an image is loading. An image that failed to load leaves its part transparent. */
export function createPaint(context: CanvasFillStrokeStyles, style: ShapeStyle): Paint | null {
  const resolved = resolveStyle(style);
  if (resolved === null || !isCanvasImageSource(resolved)) return resolved;
  return (isBroken(resolved) ? null : context.createPattern(resolved, "repeat")) ?? "transparent";
}

/** Adds a wait for each image that is still loading. */
export function preloadStyle(style: ShapeStyle, promises: Promise<unknown>[]): void {
  if (style instanceof CompositeShapeStyle) style.preload(promises);
  else if (isImage(style) && !style.complete) promises.push(waitForImage(style));
}
