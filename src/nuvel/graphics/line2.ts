/*
 * Holds a segment as two points of its own and answers where it crosses another segment and which
 * of its points is nearest to a given one. The setters copy coordinates in, and the queries leave
 * both ends unchanged and write their result into a target that the caller can reuse.
 */
import { register } from "../core/registry";
import { Bounds2 } from "./bounds2";
import { Vector2 } from "./vector2";

export class Line2 {
  static {
    register(this, "nuvel.graphics.Line2");
  }

  readonly start = new Vector2();
  readonly end = new Vector2();

  constructor(start?: Vector2, end?: Vector2) {
    if (start) {
      this.setStart(start);
    }
    if (end) {
      this.setEnd(end);
    }
  }

  set(start: Vector2, end: Vector2): this {
    return this.setStart(start).setEnd(end);
  }

  setStart(start: Vector2): this {
    // Copies the coordinates, so later changes to the caller's vector don't move the line.
    start.copy(this.start);
    return this;
  }

  setEnd(end: Vector2): this {
    end.copy(this.end);
    return this;
  }

  getBounds(target = new Bounds2()): Bounds2 {
    return target.reset().update(this.start.x, this.start.y).update(this.end.x, this.end.y);
  }

  /** Where the two segments cross, or with `infinite` the lines through them; null when they don't. */
  collidesWith(other: Line2, infinite = false, target = new Vector2()): Vector2 | null {
    if (!infinite && !this.getBounds().collidesWith(other.getBounds())) {
      return null;
    }
    const { x: x1, y: y1 } = this.start;
    const { x: x3, y: y3 } = other.start;
    const dx = this.end.x - x1;
    const dy = this.end.y - y1;
    const otherDx = other.end.x - x3;
    const otherDy = other.end.y - y3;
    const denominator = otherDx * dy - otherDy * dx;
    // Zero means parallel, or a line without length; such pairs give null even when they overlap.
    if (denominator === 0) {
      return null;
    }
    // From (0, 0)-(4, 4) and (0, 4)-(4, 0) the denominator is 32 and t and u are both 16 / 32 =
    // 0.5, which gives (2, 2).
    const t = (otherDx * (y3 - y1) - otherDy * (x3 - x1)) / denominator;
    const u = (dx * (y3 - y1) - dy * (x3 - x1)) / denominator;
    if (!infinite && (t < 0 || t > 1 || u < 0 || u > 1)) {
      return null;
    }
    return target.set(x1 + dx * t, y1 + dy * t);
  }

  /** The point of the segment nearest to the given one, written into the target. */
  getNearestPoint(point: Vector2, target = new Vector2()): Vector2 {
    const { x, y } = this.start;
    const dx = this.end.x - x;
    const dy = this.end.y - y;
    const squaredLength = dx * dx + dy * dy;
    const projection = (point.x - x) * dx + (point.y - y) * dy;
    // Also catches a segment without length, where both values are 0, so the division below never
    // sees 0.
    if (projection <= 0) {
      return this.start.copy(target);
    }
    if (projection >= squaredLength) {
      return this.end.copy(target);
    }
    const t = projection / squaredLength;
    return target.set(x + dx * t, y + dy * t);
  }
}
