import { AffineTransform, TransformType } from "./AffineTransform";
import { ImmutableVector2 } from "./ImmutableVector2";
import { TransformArithmetic } from "./TransformArithmetic";
import type { Vector2 } from "./Vector2";

/** A transform whose operations return new transforms. */
export class ImmutableAffineTransform extends TransformArithmetic<ImmutableAffineTransform> {
  static readonly identity = new ImmutableAffineTransform();

  /** See {@link AffineTransform.internalEstimate}. */
  static estimate(
    before: ArrayLike<Vector2>,
    after: ArrayLike<Vector2>,
    type = TransformType.TSR,
    pivot: Vector2 = ImmutableVector2.ORIGIN,
  ): ImmutableAffineTransform {
    return AffineTransform.internalEstimate(
      before,
      after,
      ImmutableAffineTransform,
      () => ImmutableAffineTransform.identity,
      type,
      pivot,
    );
  }

  getScale(): ImmutableAffineTransform {
    return ImmutableAffineTransform.createScale(this.getScaleX(), this.getScaleY());
  }

  getTranslation(): ImmutableAffineTransform {
    return ImmutableAffineTransform.createTranslate(this.dx, this.dy);
  }

  protected override become(
    m00: number,
    m01: number,
    m10: number,
    m11: number,
    dx: number,
    dy: number,
  ): ImmutableAffineTransform {
    return new ImmutableAffineTransform(m00, m01, m10, m11, dx, dy);
  }
}
