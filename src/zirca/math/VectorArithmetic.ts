/*
 * Works out both result components from the current ones and hands them together to one hook,
 * which decides where they are stored. Operands are only read, and calls can be chained on either
 * kind of vector. Input checks come before the hook, so a refused operation leaves the vector
 * untouched.
 */
import { IllegalArgumentError } from "../errors";
import type { AffineTransform } from "./AffineTransform";
import { type Components, Vector2, type VectorJSON } from "./Vector2";

/**
 * The operations that immutable and mutable vectors share. They differ in `become` alone: a new
 * vector, or the vector itself with new components.
 */
export abstract class VectorArithmetic<Self> extends Vector2 {
  /**
   * Both arguments are evaluated before the call, so an implementation may overwrite its own
   * components: swap on (1, 2) has already read 2 and 1.
   */
  protected abstract become(x: number, y: number): Self;

  /**
   * The class it is called on arrives as `this` and is the one constructed, so it must be called
   * as a member of a concrete class.
   */
  static fromJSON<V>(this: new (x: number, y: number) => V, json: VectorJSON): V {
    if (!Array.isArray(json) || json.length !== 2) {
      throw new IllegalArgumentError("Expected exactly two values");
    }
    return new this(json[0], json[1]);
  }

  add(vector: Components): Self {
    return this.become(this.x + vector.x, this.y + vector.y);
  }

  sub(vector: Components): Self {
    return this.become(this.x - vector.x, this.y - vector.y);
  }

  scale(sx: number, sy = sx): Self {
    return this.become(this.x * sx, this.y * sy);
  }

  translate(dx: number, dy: number): Self {
    return this.become(this.x + dx, this.y + dy);
  }

  /** About the origin, by radians, clockwise on screen. */
  rotate(angle: number): Self {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return this.become(this.x * cos - this.y * sin, this.y * cos + this.x * sin);
  }

  invert(): Self {
    return this.become(-this.x, -this.y);
  }

  /**
   * Halves go up, not away from zero: 2.5 gives 3 but -2.5 gives -2.
   */
  round(): Self {
    return this.become(Math.round(this.x), Math.round(this.y));
  }

  ceil(): Self {
    return this.become(Math.ceil(this.x), Math.ceil(this.y));
  }

  floor(): Self {
    return this.become(Math.floor(this.x), Math.floor(this.y));
  }

  abs(): Self {
    return this.become(Math.abs(this.x), Math.abs(this.y));
  }

  swap(): Self {
    return this.become(this.y, this.x);
  }

  /** A quarter turn without rounding errors. */
  orthogonalize(): Self {
    return this.become(-this.y, this.x);
  }

  /** The scalar cross product c as the vector (-c, c). */
  cross(vector: Components): Self {
    const product = this.x * vector.y - this.y * vector.x;
    return this.become(-product, product);
  }

  transform({ m00, m01, m10, m11, dx, dy }: AffineTransform): Self {
    return this.become(m00 * this.x + m10 * this.y + dx, m01 * this.x + m11 * this.y + dy);
  }

  inverseTransform({ m00, m01, m10, m11, dx, dy }: AffineTransform): Self {
    const determinant = m00 * m11 - m01 * m10;
    if (determinant === 0) throw new IllegalArgumentError("Matrix determinant is 0");
    // transform adds the offset last, so it has to come off first, before the inverse matrix is
    // applied.
    const x = this.x - dx;
    const y = this.y - dy;
    return this.become((m11 * x - m10 * y) / determinant, (m00 * y - m01 * x) / determinant);
  }
}
