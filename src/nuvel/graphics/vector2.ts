import type { Point } from "../core/geometry";
import { register } from "../core/registry";
import type { Matrix3 } from "./matrix3";

/** A point or direction that is changed in place, so that gestures and drawing passes can reuse it. */
export class Vector2 {
  static {
    register(this, "nuvel.graphics.Vector2");
  }

  constructor(
    public x = 0,
    public y = 0,
  ) {}

  static getSquaredDistance(a: Vector2, b: Vector2): number {
    const dx = a.x - b.x;
    const dy = a.y - b.y;
    return dx * dx + dy * dy;
  }

  set(x: number, y: number): this {
    this.x = x;
    this.y = y;
    return this;
  }

  setPoint(point: Point): this {
    return this.set(point.getX(), point.getY());
  }

  reset(): this {
    return this.set(0, 0);
  }

  /** Writes this vector into the target and returns the target. */
  copy(target = new Vector2()): Vector2 {
    return target.set(this.x, this.y);
  }

  translate(x: number, y: number): this {
    return this.set(this.x + x, this.y + y);
  }

  add(other: Vector2): this {
    return this.set(this.x + other.x, this.y + other.y);
  }

  sub(other: Vector2): this {
    return this.set(this.x - other.x, this.y - other.y);
  }

  scale(factor: number): this {
    return this.set(this.x * factor, this.y * factor);
  }

  invert(): this {
    return this.set(-this.x, -this.y);
  }

  orthogonal(): this {
    return this.set(-this.y, this.x);
  }

  /** Turns as the canvas does: from the positive x axis towards the positive y axis. */
  rotate(angle: number): this {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return this.set(this.x * cos - this.y * sin, this.x * sin + this.y * cos);
  }

  transform(matrix: Matrix3): this {
    return this.set(
      matrix.m00 * this.x + matrix.m01 * this.y + matrix.m02,
      matrix.m10 * this.x + matrix.m11 * this.y + matrix.m12,
    );
  }

  /** Length 1 in the same direction; a vector without length stays as it is. */
  toUnit(): this {
    const length = this.getLength();
    return length > 0 ? this.scale(1 / length) : this;
  }

  dot(other: Vector2): number {
    return this.x * other.x + this.y * other.y;
  }

  getLength(): number {
    return Math.hypot(this.x, this.y);
  }

  /**
   * The angle that turns this vector to the other, signed as `rotate` takes it. Without another
   * vector the angle from the positive y axis towards the positive x axis.
   */
  getAngle(other?: Vector2): number {
    if (!other) {
      return Math.atan2(this.x, this.y);
    }
    return Math.atan2(this.x * other.y - this.y * other.x, this.dot(other));
  }
}
