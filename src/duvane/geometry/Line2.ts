/*
 * Holds a segment as two mutable vectors and answers geometric questions from their current
 * coordinates. The changing methods write into those vectors and return the line, so calls can be
 * chained. Vectors passed to the constructor are kept, so a line built on a polygon's vertices
 * moves them too. Crossings and nearest points are both found as a position along the segment, 0
 * at the start and 1 at the end.
 */
import { lazy } from "@/zirca/lazy";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import type { Components } from "@/zirca/math/Vector2";
import { Bounds2 } from "./Bounds2";

/** A segment between two vectors, which it holds and changes in place. */
export class Line2 {
  @lazy(() => new MutableVector2())
  private static readonly direction: MutableVector2;

  /**
   * Scratch space rather than a cached answer: getBounds refills it on each call, so moving an end
   * never leaves it stale.
   */
  private bounds: Bounds2 | null = null;

  constructor(
    readonly start = new MutableVector2(),
    readonly end = new MutableVector2(),
  ) {}

  /**
   * Copies both vectors, since sharing them would let changes to the clone move this line.
   */
  clone(): Line2 {
    return new Line2(this.start.clone(), this.end.clone());
  }

  toString(): string {
    return `${this.start}/${this.end}`;
  }

  set(start: Components, end: Components): this {
    this.start.set(start);
    this.end.set(end);
    return this;
  }

  setStart(x: number, y: number): this {
    this.start.set(x, y);
    return this;
  }

  setEnd(x: number, y: number): this {
    this.end.set(x, y);
    return this;
  }

  transform(transform: AffineTransform): this {
    this.start.transform(transform);
    this.end.transform(transform);
    return this;
  }

  translate(x: number, y: number): this {
    this.start.translate(x, y);
    this.end.translate(x, y);
    return this;
  }

  scale(sx: number, sy = sx): this {
    this.start.scale(sx, sy);
    this.end.scale(sx, sy);
    return this;
  }

  rotate(angle: number): this {
    this.start.rotate(angle);
    this.end.rotate(angle);
    return this;
  }

  /** Returns the same object each time, so its content is valid only until the next call. */
  getBounds(): Bounds2 {
    this.bounds ??= new Bounds2();
    return this.bounds.reset().update(this.start).update(this.end);
  }

  /**
   * Where the two segments cross, their ends included; with `infinite`, where their whole lines do.
   * Parallel segments never cross.
   */
  collidesWith(other: Line2, infinite = false): MutableVector2 | null {
    // Whole lines can cross outside both boxes, so this early exit holds for segments only.
    if (!infinite && !this.getBounds().collidesWith(other.getBounds())) return null;

    const dx = this.end.x - this.start.x;
    const dy = this.end.y - this.start.y;
    const otherDx = other.end.x - other.start.x;
    const otherDy = other.end.y - other.start.y;
    // The cross product of the two directions, which is 0 for parallel lines and also when either
    // segment has no length.
    const denominator = otherDx * dy - otherDy * dx;
    if (denominator === 0) return null;

    const offsetX = other.start.x - this.start.x;
    const offsetY = other.start.y - this.start.y;
    // For (0,0)-(10,0) and (5,-5)-(5,5) the denominator is -100 and the offset (5,-5), so position
    // is -50 / -100 = 0.5 and the crossing (5,0).
    const position = (otherDx * offsetY - otherDy * offsetX) / denominator;
    if (!infinite) {
      const otherPosition = (dx * offsetY - dy * offsetX) / denominator;
      if (position < 0 || position > 1 || otherPosition < 0 || otherPosition > 1) return null;
    }
    return new MutableVector2(this.start.x + dx * position, this.start.y + dy * position);
  }

  getLength(): number {
    return this.start.getDistance(this.end);
  }

  /** Moves the end along the segment's direction. */
  setLength(length: number): this {
    const direction = Line2.direction.set(this.end).sub(this.start).normalize();
    // The direction was taken from the old end, so it must be computed before this overwrites it.
    // A negative length puts the end on the other side of the start.
    this.end.set(this.start).add(direction.scale(length));
    return this;
  }

  addLength(delta: number): this {
    return this.setLength(this.getLength() + delta);
  }

  getNearestPoint(point: Components, result = new MutableVector2()): MutableVector2 {
    const { start, end } = this;
    const dx = end.x - start.x;
    const dy = end.y - start.y;
    const squaredLength = dx * dx + dy * dy;
    // Without length there is no direction to project on, and the division below would be by 0.
    if (squaredLength === 0) return result.set(start);

    // The projection as a fraction of the segment: for (0,0)-(10,0) and the point (3,4) it is 30 /
    // 100 = 0.3, which gives (3,0). The point is read before the result is written, so both may be
    // the same vector.
    const position = ((point.x - start.x) * dx + (point.y - start.y) * dy) / squaredLength;
    if (position <= 0) return result.set(start);
    if (position >= 1) return result.set(end);
    return result.set(start.x + dx * position, start.y + dy * position);
  }

  /** Points outwards for the edges of a polygon that runs clockwise on the screen. */
  getNormal(result = new MutableVector2()): MutableVector2 {
    const dx = this.end.x - this.start.x;
    const dy = this.end.y - this.start.y;
    const length = Math.sqrt(dx * dx + dy * dy);
    // An edge running right, (10,0), gives (0,-1), which is up on the screen. The segment needs
    // some length, as 0 / 0 makes both components NaN.
    return result.set(dy / length, -dx / length);
  }
}
