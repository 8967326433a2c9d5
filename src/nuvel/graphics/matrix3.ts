/*
 * Keeps a transform for points in nine numbers and changes it in place. The steps that add to a
 * transform go through one private multiplication, which, like the other changes, ends in a single
 * setter that returns the matrix for chaining. Two methods exchange the upper two rows with a
 * canvas context, whose own order of values runs by columns.
 */
import { register } from "../core/registry";

/**
 * A 3 x 3 matrix, row by row. Points are column vectors, so that m02 and m12 hold the translation,
 * and every further step (`translate`, `rotate`, ...) applies before those already there, as on a canvas.
 */
export class Matrix3 {
  static {
    register(this, "nuvel.graphics.Matrix3");
  }

  /**
   * The initial values are the identity, so a new matrix leaves points where they are.
   */
  m00 = 1;
  m01 = 0;
  m02 = 0;
  m10 = 0;
  m11 = 1;
  m12 = 0;
  m20 = 0;
  m21 = 0;
  m22 = 1;

  /**
   * Callers may compute the arguments from the current fields, since all nine are evaluated before
   * the first one is overwritten.
   */
  set(
    m00: number,
    m01: number,
    m02: number,
    m10: number,
    m11: number,
    m12: number,
    m20: number,
    m21: number,
    m22: number,
  ): this {
    this.m00 = m00;
    this.m01 = m01;
    this.m02 = m02;
    this.m10 = m10;
    this.m11 = m11;
    this.m12 = m12;
    this.m20 = m20;
    this.m21 = m21;
    this.m22 = m22;
    return this;
  }

  setIdentity(): this {
    return this.set(1, 0, 0, 0, 1, 0, 0, 0, 1);
  }

  setTranslate(x: number, y: number): this {
    return this.set(1, 0, x, 0, 1, y, 0, 0, 1);
  }

  setScale(x: number, y = x): this {
    return this.set(x, 0, 0, 0, y, 0, 0, 0, 1);
  }

  setFromCanvas(context: CanvasRenderingContext2D): this {
    // The canvas names its values down the columns: a and b are the first column, e and f the
    // translation.
    const { a, b, c, d, e, f } = context.getTransform();
    return this.set(a, c, e, b, d, f, 0, 0, 1);
  }

  /** Writes this matrix into the target and returns the target. */
  copy(target = new Matrix3()): Matrix3 {
    return target.set(
      this.m00,
      this.m01,
      this.m02,
      this.m10,
      this.m11,
      this.m12,
      this.m20,
      this.m21,
      this.m22,
    );
  }

  /** This matrix times the other: the other applies first. */
  transform(other: Matrix3): this {
    // The entries travel as plain numbers, so a matrix can also be multiplied by itself.
    return this.multiply(
      other.m00,
      other.m01,
      other.m02,
      other.m10,
      other.m11,
      other.m12,
      other.m20,
      other.m21,
      other.m22,
    );
  }

  /**
   * After `setScale(2)`, `translate(10, 0)` puts 2 * 10 = 20 into m02, and the point (1, 0) lands
   * at (1 + 10) * 2 = 22.
   */
  translate(x: number, y: number): this {
    return this.multiply(1, 0, x, 0, 1, y, 0, 0, 1);
  }

  scale(x: number, y = x): this {
    return this.multiply(x, 0, 0, 0, y, 0, 0, 0, 1);
  }

  /** Turns as the canvas does: from the positive x axis towards the positive y axis. */
  rotate(angle: number): this {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return this.multiply(cos, -sin, 0, sin, cos, 0, 0, 0, 1);
  }

  getDeterminant(): number {
    return (
      this.m00 * (this.m11 * this.m22 - this.m12 * this.m21) -
      this.m01 * (this.m10 * this.m22 - this.m12 * this.m20) +
      this.m02 * (this.m10 * this.m21 - this.m11 * this.m20)
    );
  }

  divide(value: number): this {
    return this.set(
      this.m00 / value,
      this.m01 / value,
      this.m02 / value,
      this.m10 / value,
      this.m11 / value,
      this.m12 / value,
      this.m20 / value,
      this.m21 / value,
      this.m22 / value,
    );
  }

  /** The transposed cofactors: the inverse times the determinant. */
  adjoint(): this {
    // Row and column are swapped against the plain cofactors: the second entry belongs to m10, not
    // to m01.
    const { m00, m01, m02, m10, m11, m12, m20, m21, m22 } = this;
    return this.set(
      m11 * m22 - m12 * m21,
      m02 * m21 - m01 * m22,
      m01 * m12 - m02 * m11,
      m12 * m20 - m10 * m22,
      m00 * m22 - m02 * m20,
      m02 * m10 - m00 * m12,
      m10 * m21 - m11 * m20,
      m01 * m20 - m00 * m21,
      m00 * m11 - m01 * m10,
    );
  }

  invert(): this {
    // Has to be taken before `adjoint` overwrites the fields. For `setScale(2, 4)` it is 8, the
    // adjoint's diagonal is 4, 2, 8, and dividing gives 0.5, 0.25, 1. A determinant of 0 has no
    // inverse, so callers need a matrix that doesn't flatten the plane.
    const determinant = this.getDeterminant();
    return this.adjoint().divide(determinant);
  }

  applyToCanvas(context: CanvasRenderingContext2D): void {
    // Replaces the context's transform instead of adding to it. The bottom row is dropped, so the
    // result is exact just for matrices whose bottom row is 0, 0, 1.
    context.setTransform(this.m00, this.m10, this.m01, this.m11, this.m02, this.m12);
  }

  private multiply(
    n00: number,
    n01: number,
    n02: number,
    n10: number,
    n11: number,
    n12: number,
    n20: number,
    n21: number,
    n22: number,
  ): this {
    // This matrix is the left factor: each entry is one of its rows times a column of the
    // arguments.
    const { m00, m01, m02, m10, m11, m12, m20, m21, m22 } = this;
    return this.set(
      m00 * n00 + m01 * n10 + m02 * n20,
      m00 * n01 + m01 * n11 + m02 * n21,
      m00 * n02 + m01 * n12 + m02 * n22,
      m10 * n00 + m11 * n10 + m12 * n20,
      m10 * n01 + m11 * n11 + m12 * n21,
      m10 * n02 + m11 * n12 + m12 * n22,
      m20 * n00 + m21 * n10 + m22 * n20,
      m20 * n01 + m21 * n11 + m22 * n21,
      m20 * n02 + m21 * n12 + m22 * n22,
    );
  }
}
