/*
 * Builds transforms and combines them, whatever becomes of the result. Each operation calculates
 * six entries and passes them to `become`, which decides whether a new object or the old one
 * carries them. A point is mapped to x · m00 + y · m10 + dx and x · m01 + y · m11 + dy, so m00,
 * m01 is the image of the x axis and m10, m11 that of the y axis. The static methods create the
 * class they are called on.
 */
import { IllegalArgumentError, IllegalStateError } from "../errors";
import { AffineTransform, type AffineTransformJSON, type TransformClass } from "./AffineTransform";

/**
 * The operations that immutable and mutable transforms share. They differ in `become` alone: a new
 * transform, or the transform itself with new entries. As on a canvas, the last call acts on points
 * first.
 */
export abstract class TransformArithmetic<Self> extends AffineTransform {
  /**
   * All six arguments are calculated from the old entries before the call, so an implementation
   * may overwrite its own entries right away.
   */
  protected abstract become(
    m00: number,
    m01: number,
    m10: number,
    m11: number,
    dx: number,
    dy: number,
  ): Self;

  static fromJSON<T>(this: TransformClass<T>, json: AffineTransformJSON): T {
    // Checked at run time, because a parsed array can have any length and a short one would leave
    // entries undefined.
    if (json.length !== 6) {
      const { length } = json as readonly number[];
      throw new IllegalArgumentError(`AffineTransform needs 6 entries but ${length} given`);
    }
    return new this(...json);
  }

  static fromDOMMatrix<T>(this: TransformClass<T>, matrix: DOMMatrix2DInit): T {
    // The defaults are those of the identity, so `{ e: 5 }` is a shift by 5 along x.
    const { a = 1, b = 0, c = 0, d = 1, e = 0, f = 0 } = matrix;
    return new this(a, b, c, d, e, f);
  }

  /**
   * The x axis goes to cos, sin and the y axis to -sin, cos. With y growing downwards, this is
   * clockwise on screen.
   */
  static createRotate<T>(this: TransformClass<T>, angle: number): T {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return new this(cos, sin, -sin, cos, 0, 0);
  }

  static createScale<T>(this: TransformClass<T>, sx: number, sy = sx): T {
    return new this(sx, 0, 0, sy, 0, 0);
  }

  static createScaleX<T>(this: TransformClass<T>, scale: number): T {
    return new this(scale, 0, 0, 1, 0, 0);
  }

  static createScaleY<T>(this: TransformClass<T>, scale: number): T {
    return new this(1, 0, 0, scale, 0, 0);
  }

  static createTranslate<T>(this: TransformClass<T>, dx: number, dy: number): T {
    return new this(1, 0, 0, 1, dx, dy);
  }

  static createTranslateX<T>(this: TransformClass<T>, dx: number): T {
    return new this(1, 0, 0, 1, dx, 0);
  }

  static createTranslateY<T>(this: TransformClass<T>, dy: number): T {
    return new this(1, 0, 0, 1, 0, dy);
  }

  transform({ m00, m01, m10, m11, dx, dy }: AffineTransform): Self {
    return this.multiply(m00, m01, m10, m11, dx, dy);
  }

  /**
   * Same as `transform` with the inverse of the argument, without creating that inverse as an
   * object. The formulas are those of `invert`.
   */
  inverseTransform(other: AffineTransform): Self {
    const { m00, m01, m10, m11, dx, dy } = other;
    const determinant = other.getDeterminant();
    // The fault lies with the argument here, hence another error than in `invert`. Only a
    // determinant of exactly 0 is refused.
    if (determinant === 0) throw new IllegalArgumentError("Invalid matrix");
    return this.multiply(
      m11 / determinant,
      -m01 / determinant,
      -m10 / determinant,
      m00 / determinant,
      (m10 * dy - m11 * dx) / determinant,
      (m01 * dx - m00 * dy) / determinant,
    );
  }

  /**
   * Swaps and negates the entries over the determinant and sends the shift back through the
   * result. Scale 2 with dx 6 has the determinant 4 and becomes scale 0.5 with dx -12 / 4 = -3:
   * the point 3 goes to 12, and 12 · 0.5 - 3 is 3 again.
   */
  invert(): Self {
    const { m00, m01, m10, m11, dx, dy } = this;
    const determinant = this.getDeterminant();
    if (determinant === 0) throw new IllegalStateError("Invalid matrix");
    return this.become(
      m11 / determinant,
      -m01 / determinant,
      -m10 / determinant,
      m00 / determinant,
      (m10 * dy - m11 * dx) / determinant,
      (m01 * dx - m00 * dy) / determinant,
    );
  }

  /**
   * The way is measured along the transform's own axes, so earlier scaling and rotation apply to
   * it: after a scale of 2, moving by 3 adds 6 to dx.
   */
  translate(x: number, y: number): Self {
    const { m00, m01, m10, m11 } = this;
    return this.become(
      m00,
      m01,
      m10,
      m11,
      this.dx + x * m00 + y * m10,
      this.dy + x * m01 + y * m11,
    );
  }

  translateX(x: number): Self {
    return this.translate(x, 0);
  }

  translateY(y: number): Self {
    return this.translate(0, y);
  }

  scale(sx: number, sy = sx): Self {
    const { m00, m01, m10, m11 } = this;
    // Stretches the images of the axes and leaves the shift alone, since the origin doesn't move.
    // A factor of 0 is accepted, but the result can't be inverted.
    return this.become(m00 * sx, m01 * sx, m10 * sy, m11 * sy, this.dx, this.dy);
  }

  scaleX(scale: number): Self {
    return this.scale(scale, 1);
  }

  scaleY(scale: number): Self {
    return this.scale(1, scale);
  }

  /** By radians, clockwise on screen. */
  rotate(angle: number): Self {
    const { m00, m01, m10, m11 } = this;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    // The product with the matrix of `createRotate`, written out. Its shift is 0, so dx and dy
    // stay as they are.
    return this.become(
      cos * m00 + sin * m10,
      cos * m01 + sin * m11,
      cos * m10 - sin * m00,
      cos * m11 - sin * m01,
      this.dx,
      this.dy,
    );
  }

  /**
   * This transform times the given matrix, in that order: points go through the given entries
   * first and then through the present ones. That is why the given shift is mapped by the present
   * axes before the present shift is added.
   */
  private multiply(
    m00: number,
    m01: number,
    m10: number,
    m11: number,
    dx: number,
    dy: number,
  ): Self {
    return this.become(
      this.m00 * m00 + this.m10 * m01,
      this.m01 * m00 + this.m11 * m01,
      this.m00 * m10 + this.m10 * m11,
      this.m01 * m10 + this.m11 * m11,
      this.m00 * dx + this.m10 * dy + this.dx,
      this.m01 * dx + this.m11 * dy + this.dy,
    );
  }
}
