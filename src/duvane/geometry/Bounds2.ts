import { IllegalArgumentError } from "@/zirca/errors";
import { Dimension } from "@/zirca/math/Dimension";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { RectangleLike } from "@/zirca/math/RectangleLike";
import type { Components } from "@/zirca/math/Vector2";
import { Box2 } from "./Box2";
import { Polygon2 } from "./Polygon2";

const BEZIER_STEPS = 100;

/**
 * An axis-aligned bounding box that starts empty and grows as points and curves are added to it.
 * `top` is the smallest y, since y grows downwards. Changing operations return the same object.
 */
export class Bounds2 {
  /** Belongs to the current edges: whatever changes an edge drops it. */
  private rectangle: Rectangle | null = null;

  /** Takes edges, not a position and a size. */
  constructor(
    public left = Number.POSITIVE_INFINITY,
    public top = Number.POSITIVE_INFINITY,
    public right = Number.NEGATIVE_INFINITY,
    public bottom = Number.NEGATIVE_INFINITY,
  ) {}

  static fromRectangle(rectangle: RectangleLike): Bounds2 {
    return new Bounds2().updateRectangle(rectangle);
  }

  reset(): this {
    return this.set(
      Number.POSITIVE_INFINITY,
      Number.POSITIVE_INFINITY,
      Number.NEGATIVE_INFINITY,
      Number.NEGATIVE_INFINITY,
    );
  }

  updateX(x: number): this {
    if (Number.isNaN(x)) throw new IllegalArgumentError("x must not be NaN");
    if (x < this.left) this.left = x;
    if (x > this.right) this.right = x;
    this.rectangle = null;
    return this;
  }

  updateY(y: number): this {
    if (Number.isNaN(y)) throw new IllegalArgumentError("y must not be NaN");
    if (y < this.top) this.top = y;
    if (y > this.bottom) this.bottom = y;
    this.rectangle = null;
    return this;
  }

  update(x: number, y: number): this;
  update(point: Components): this;
  update(first: number | Components, y?: number): this {
    return typeof first === "number"
      ? this.updateX(first).updateY(y!)
      : this.updateX(first.x).updateY(first.y);
  }

  /** Adds the top left and the bottom right corner, moved by an offset. */
  updateRectangle(rectangle: RectangleLike, dx = 0, dy = 0): this {
    const x = rectangle.getX() + dx;
    const y = rectangle.getY() + dy;
    return this.update(x, y).update(x + rectangle.getWidth(), y + rectangle.getHeight());
  }

  /** Empty bounds add nothing. */
  updateBounds(other: Bounds2): this {
    return this.set(
      Math.min(this.left, other.left),
      Math.min(this.top, other.top),
      Math.max(this.right, other.right),
      Math.max(this.bottom, other.bottom),
    );
  }

  /** Samples the curve, so an extreme between two samples can lie slightly outside. */
  updateBezier(
    x0: number,
    y0: number,
    x1: number,
    y1: number,
    x2: number,
    y2: number,
    x: number,
    y: number,
  ): this {
    this.update(x0, y0).update(x, y);
    // A curve stays within the hull of its points.
    if (this.contains(x1, y1) && this.contains(x2, y2)) return this;

    const a = x - 3 * x2 + 3 * x1 - x0;
    const b = 3 * x2 - 6 * x1 + 3 * x0;
    const c = 3 * x1 - 3 * x0;
    const d = y - 3 * y2 + 3 * y1 - y0;
    const e = 3 * y2 - 6 * y1 + 3 * y0;
    const f = 3 * y1 - 3 * y0;
    for (let step = 1; step < BEZIER_STEPS; step++) {
      const t = step / BEZIER_STEPS;
      this.update(((a * t + b) * t + c) * t + x0, ((d * t + e) * t + f) * t + y0);
    }
    return this;
  }

  updateQuadraticBezier(
    x0: number,
    y0: number,
    x1: number,
    y1: number,
    x: number,
    y: number,
  ): this {
    this.update(x0, y0).update(x, y);
    if (this.contains(x1, y1)) return this;

    const cx = x0 + (2 / 3) * (x1 - x0);
    const cy = y0 + (2 / 3) * (y1 - y0);
    return this.updateBezier(x0, y0, cx, cy, cx + (x - x0) / 3, cy + (y - y0) / 3, x, y);
  }

  getLeft(): number {
    return this.left;
  }

  getTop(): number {
    return this.top;
  }

  getRight(): number {
    return this.right;
  }

  getBottom(): number {
    return this.bottom;
  }

  getWidth(): number {
    return this.right - this.left;
  }

  getHeight(): number {
    return this.bottom - this.top;
  }

  getAspectRatio(): number {
    return this.getWidth() / this.getHeight();
  }

  getCenterX(): number {
    return this.left + (this.right - this.left) / 2;
  }

  getCenterY(): number {
    return this.top + (this.bottom - this.top) / 2;
  }

  getCenter(result = new MutableVector2()): MutableVector2 {
    return result.set(this.getCenterX(), this.getCenterY());
  }

  /** The bounds of a single point are not empty. */
  isEmpty(): boolean {
    return this.left > this.right || this.top > this.bottom;
  }

  /** Points on an edge are inside. */
  contains(x: number, y: number): boolean {
    return this.left <= x && x <= this.right && this.top <= y && y <= this.bottom;
  }

  /** Touching boxes collide, boxes without extent too; empty bounds collide with nothing. */
  collidesWith(other: Bounds2): boolean {
    return (
      Math.max(this.left, other.left) <= Math.min(this.right, other.right) &&
      Math.max(this.top, other.top) <= Math.min(this.bottom, other.bottom)
    );
  }

  /** Returns the same object until an edge changes. */
  toRectangle(): Rectangle {
    this.rectangle ??= this.isEmpty()
      ? Rectangle.EMPTY
      : new Rectangle(this.left, this.top, this.getWidth(), this.getHeight());
    return this.rectangle;
  }

  getDimension(): Dimension {
    return new Dimension(this.getWidth(), this.getHeight());
  }

  /** The corners clockwise on the screen, from the top left one. */
  toPolygon(result = new Polygon2()): Polygon2 {
    result.setLength(4);
    result.item(0).set(this.left, this.top);
    result.item(1).set(this.right, this.top);
    result.item(2).set(this.right, this.bottom);
    result.item(3).set(this.left, this.bottom);
    return result;
  }

  toBox(result = new Box2()): Box2 {
    return result.set(this.getCenterX(), this.getCenterY(), this.getWidth(), this.getHeight(), 0);
  }

  set(left: number, top: number, right: number, bottom: number): this {
    this.left = left;
    this.top = top;
    this.right = right;
    this.bottom = bottom;
    this.rectangle = null;
    return this;
  }

  setBounds(other: Bounds2): this {
    this.set(other.left, other.top, other.right, other.bottom);
    this.rectangle = other.rectangle;
    return this;
  }

  clone(): Bounds2 {
    return new Bounds2(this.left, this.top, this.right, this.bottom);
  }

  /** Becomes the largest box of the same aspect ratio that fits into the size, centred in it. */
  contain(maxWidth: number, maxHeight: number): this {
    const ratio = this.getAspectRatio();
    const isWider = ratio > maxWidth / maxHeight;
    const width = isWider ? maxWidth : maxHeight * ratio;
    const height = isWider ? maxWidth / ratio : maxHeight;
    const left = (maxWidth - width) / 2;
    const top = (maxHeight - height) / 2;
    return this.set(left, top, left + width, top + height);
  }

  /** Bounds that lie wholly outside collapse onto the nearest edge of `other`. */
  clip(other: Bounds2): this {
    return this.set(
      Math.max(other.left, Math.min(other.right, this.left)),
      Math.max(other.top, Math.min(other.bottom, this.top)),
      Math.max(other.left, Math.min(other.right, this.right)),
      Math.max(other.top, Math.min(other.bottom, this.bottom)),
    );
  }

  /** About the origin. A negative factor leaves the bounds empty. */
  scale(sx: number, sy = sx): this {
    return this.set(this.left * sx, this.top * sy, this.right * sx, this.bottom * sy);
  }

  translate(tx: number, ty: number): this {
    return this.set(this.left + tx, this.top + ty, this.right + tx, this.bottom + ty);
  }
}
