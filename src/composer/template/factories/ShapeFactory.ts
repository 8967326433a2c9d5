/*
 * Holds the outline and styling of a shape as plain fields and transfers them to a new Shape in
 * create().
 */
import { Path } from "@/duvane/geometry/Path";
import type { ShapeStyle } from "@/duvane/shape/CompositeShapeStyle";
import { Shape } from "@/duvane/shape/Shape";

export class ShapeFactory {
  /** SVG path data. */
  path = "";
  fillStyle: ShapeStyle | null = null;
  strokeStyle: ShapeStyle | null = null;
  lineDash: readonly number[] | null = null;
  lineDashOffset = 0;
  lineWidth = 1;

  create(): Shape {
    // Without path data the shape gets null and no Path is constructed.
    const shape = new Shape(this.path ? new Path(this.path) : null).setFillStyle(this.fillStyle);
    // The offset counts only together with a dash pattern.
    if (this.lineDash) shape.setLineDash(this.lineDash).setLineDashOffset(this.lineDashOffset);
    return shape.setLineWidth(this.lineWidth).setStrokeStyle(this.strokeStyle);
  }
}
