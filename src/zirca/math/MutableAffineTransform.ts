import { expose } from "../expose";
import type { Cloneable } from "../protocols";
import { AffineTransform, TransformType } from "./AffineTransform";
import { ImmutableVector2 } from "./ImmutableVector2";
import { TransformArithmetic } from "./TransformArithmetic";
import type { Vector2 } from "./Vector2";

/** A transform whose operations change it and return it, so that steps chain without garbage. */
@expose("zirca.MutableAffineTransform")
export class MutableAffineTransform
  extends TransformArithmetic<MutableAffineTransform>
  implements Cloneable<MutableAffineTransform>
{
  declare m00: number;
  declare m10: number;
  declare dx: number;
  declare m01: number;
  declare m11: number;
  declare dy: number;

  /** See {@link AffineTransform.internalEstimate}. */
  static estimate(
    before: ArrayLike<Vector2>,
    after: ArrayLike<Vector2>,
    type = TransformType.TSR,
    pivot: Vector2 = ImmutableVector2.ORIGIN,
  ): MutableAffineTransform {
    return AffineTransform.internalEstimate(
      before,
      after,
      MutableAffineTransform,
      () => new MutableAffineTransform(),
      type,
      pivot,
    );
  }

  clone(): MutableAffineTransform {
    return new MutableAffineTransform(this);
  }

  set(transform: AffineTransform): this;
  set(m00: number, m01: number, m10: number, m11: number, dx: number, dy: number): this;
  set(m00: AffineTransform | number, m01 = 0, m10 = 0, m11 = 1, dx = 0, dy = 0): this {
    return typeof m00 === "number"
      ? this.become(m00, m01, m10, m11, dx, dy)
      : this.become(m00.m00, m00.m01, m00.m10, m00.m11, m00.dx, m00.dy);
  }

  setIdentity(): this {
    return this.become(1, 0, 0, 1, 0, 0);
  }

  setRotate(angle: number): this {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return this.become(cos, sin, -sin, cos, 0, 0);
  }

  setScale(sx: number, sy = sx): this {
    return this.become(sx, 0, 0, sy, 0, 0);
  }

  setScaleX(scale: number): this {
    return this.setScale(scale, 1);
  }

  setScaleY(scale: number): this {
    return this.setScale(1, scale);
  }

  setTranslate(dx: number, dy: number): this {
    return this.become(1, 0, 0, 1, dx, dy);
  }

  setTranslateX(dx: number): this {
    return this.setTranslate(dx, 0);
  }

  setTranslateY(dy: number): this {
    return this.setTranslate(0, dy);
  }

  /** Writes the pure scale into `result`, which hot paths keep and hand in again. */
  getScale(result = new MutableAffineTransform()): MutableAffineTransform {
    return result.setScale(this.getScaleX(), this.getScaleY());
  }

  /** Writes the pure translation into `result`, which hot paths keep and hand in again. */
  getTranslation(result = new MutableAffineTransform()): MutableAffineTransform {
    return result.setTranslate(this.dx, this.dy);
  }

  protected override become(
    m00: number,
    m01: number,
    m10: number,
    m11: number,
    dx: number,
    dy: number,
  ): this {
    this.m00 = m00;
    this.m01 = m01;
    this.m10 = m10;
    this.m11 = m11;
    this.dx = dx;
    this.dy = dy;
    return this;
  }
}
