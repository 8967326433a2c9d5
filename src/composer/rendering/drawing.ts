import { type Shape } from "@/duvane/shape/Shape";
import { ShapeNode } from "@/duvane/shape/ShapeNode";
import type { Color } from "@/zirca/Color";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { DimensionLike } from "@/zirca/math/DimensionLike";

/** A node of an icon whose larger side is `size`, with lines that don't grow with it. */
export function createIconNode(shape: Shape | null = null, size = 1): ShapeNode {
  const node = new ShapeNode(shape?.setNormalize(true));
  node.setScaleLineWidth(false);
  node.scale(size);
  return node;
}

/** Makes a rectangle the context's path, and leaves the context's transform as it was. */
export function traceRectangle(
  context: AnyCanvasContext2D,
  transform: AffineTransform,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  context.save();
  transform.apply(context);
  context.beginPath();
  context.rect(x, y, width, height);
  context.restore();
}

/** Fills a rectangle around the origin. */
export function fillBox(
  context: AnyCanvasContext2D,
  transform: AffineTransform,
  size: DimensionLike,
  color: Color,
): void {
  context.save();
  traceBox(context, transform, size, 0);
  context.fillStyle = color.toCSS();
  context.fill();
  context.restore();
}

/** Outlines a rectangle around the origin. The line's width is in pixels, the inset is not. */
export function strokeBox(
  context: AnyCanvasContext2D,
  transform: AffineTransform,
  size: DimensionLike,
  color: Color,
  lineWidth: number,
  inset = 0,
): void {
  if (lineWidth <= 0) return;
  context.save();
  traceBox(context, transform, size, inset);
  context.strokeStyle = color.toCSS();
  context.lineWidth = lineWidth;
  context.stroke();
  context.restore();
}

function traceBox(
  context: AnyCanvasContext2D,
  transform: AffineTransform,
  size: DimensionLike,
  inset: number,
): void {
  const width = size.getWidth() - 2 * inset;
  const height = size.getHeight() - 2 * inset;
  traceRectangle(context, transform, -width / 2, -height / 2, width, height);
}
