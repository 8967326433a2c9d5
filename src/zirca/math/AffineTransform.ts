import { round } from "../math";
import { type Equatable, isEqual } from "../protocols";
import type { Vector2 } from "./Vector2";

/** The motions that {@link AffineTransform.internalEstimate} may fit: translation, scale, rotation. */
export enum TransformType {
  T = 1,
  S = 2,
  R = 4,
  TS = 3,
  TR = 5,
  SR = 6,
  TSR = 7,
}

/** In the order m00, m01, m10, m11, dx, dy. */
export type AffineTransformJSON = readonly [
  m00: number,
  m01: number,
  m10: number,
  m11: number,
  dx: number,
  dy: number,
];

export type TransformClass<T> = new (
  m00: number,
  m01: number,
  m10: number,
  m11: number,
  dx: number,
  dy: number,
) => T;

/**
 * The entries and queries of transforms of the plane. A point (x, y) maps to
 * (m00 · x + m10 · y + dx, m01 · x + m11 · y + dy); lists of entries have the order of the canvas,
 * m00, m01, m10, m11, dx, dy. Functions that must not change a transform take this type.
 */
export abstract class AffineTransform implements Equatable {
  readonly m00: number;
  readonly m10: number;
  readonly dx: number;
  readonly m01: number;
  readonly m11: number;
  readonly dy: number;

  /** The identity, up to six entries of it replaced, or a copy of a transform. */
  constructor(transform: AffineTransform);
  constructor(m00?: number, m01?: number, m10?: number, m11?: number, dx?: number, dy?: number);
  constructor(m00: AffineTransform | number = 1, m01 = 0, m10 = 0, m11 = 1, dx = 0, dy = 0) {
    if (typeof m00 === "number") {
      this.m00 = m00;
      this.m10 = m10;
      this.dx = dx;
      this.m01 = m01;
      this.m11 = m11;
      this.dy = dy;
    } else {
      this.m00 = m00.m00;
      this.m10 = m00.m10;
      this.dx = m00.dx;
      this.m01 = m00.m01;
      this.m11 = m00.m11;
      this.dy = m00.dy;
    }
  }

  /**
   * The transform that best moves the points `before` onto `after`, of which the first two count.
   * The pivot stays in place, except where a translation is fitted.
   */
  static internalEstimate<T>(
    before: ArrayLike<Vector2>,
    after: ArrayLike<Vector2>,
    Transform: TransformClass<T>,
    createIdentity: () => T,
    type: TransformType,
    pivot: Vector2,
  ): T {
    const count = Math.min(before.length, after.length);
    if (count === 0) return createIdentity();
    const isPinned =
      type === TransformType.S || type === TransformType.R || type === TransformType.SR;
    if (count === 1 && !isPinned) {
      return new Transform(1, 0, 0, 1, after[0].x - before[0].x, after[0].y - before[0].y);
    }
    // A single point is measured from the pivot, the second of two from the first.
    const [b0, a0] = count === 1 ? [pivot, pivot] : [before[0], after[0]];
    const [b1, a1] = [before[count === 1 ? 0 : 1], after[count === 1 ? 0 : 1]];
    const [c, s] = fitLinearPart(b1.x - b0.x, b1.y - b0.y, a1.x - a0.x, a1.y - a0.y, type);
    const fromX = isPinned ? pivot.x : (b0.x + b1.x) / 2;
    const fromY = isPinned ? pivot.y : (b0.y + b1.y) / 2;
    const toX = isPinned ? pivot.x : (a0.x + a1.x) / 2;
    const toY = isPinned ? pivot.y : (a0.y + a1.y) / 2;
    return new Transform(c, s, -s, c, toX - (fromX * c - fromY * s), toY - (fromY * c + fromX * s));
  }

  toJSON(): AffineTransformJSON {
    return [this.m00, this.m01, this.m10, this.m11, this.dx, this.dy];
  }

  /** To three decimals. */
  toString(): string {
    return this.toJSON()
      .map((entry) => round(entry, 3))
      .join(" ");
  }

  /** Mutable and immutable transforms compare alike. */
  equals(other: unknown): boolean {
    return isEqual<AffineTransform>(
      this,
      other,
      ({ m00, m01, m10, m11, dx, dy }) =>
        this.m00 === m00 &&
        this.m01 === m01 &&
        this.m10 === m10 &&
        this.m11 === m11 &&
        this.dx === dx &&
        this.dy === dy,
    );
  }

  isIdentity(): boolean {
    return (
      this.m00 === 1 &&
      this.m01 === 0 &&
      this.m10 === 0 &&
      this.m11 === 1 &&
      this.dx === 0 &&
      this.dy === 0
    );
  }

  /** How much lengths along the x axis grow; positive for mirrored transforms too. */
  getScaleX(): number {
    return Math.sqrt(this.m00 * this.m00 + this.m01 * this.m01);
  }

  /** How much lengths along the y axis grow; positive for mirrored transforms too. */
  getScaleY(): number {
    return Math.sqrt(this.m10 * this.m10 + this.m11 * this.m11);
  }

  /** The turn of the x axis in radians, in [-π, π]. */
  getRotation(): number {
    return Math.atan2(this.m01, this.m00);
  }

  getTranslationX(): number {
    return this.dx;
  }

  getTranslationY(): number {
    return this.dy;
  }

  getDeterminant(): number {
    return this.m00 * this.m11 - this.m01 * this.m10;
  }

  /** Multiplies the current transform of a canvas by this one. */
  apply(context: Pick<CanvasTransform, "transform">): this {
    context.transform(this.m00, this.m01, this.m10, this.m11, this.dx, this.dy);
    return this;
  }
}

/** Below this, points coincide and give neither scale nor rotation. */
const COINCIDENT = 1e-8;

/** The entries m00 and m01 of the scaled rotation that `type` allows from (ux, uy) to (vx, vy). */
function fitLinearPart(
  ux: number,
  uy: number,
  vx: number,
  vy: number,
  type: TransformType,
): [c: number, s: number] {
  const squaredLength = ux * ux + uy * uy;
  const scale = squaredLength === 0 ? 1 : Math.sqrt((vx * vx + vy * vy) / squaredLength);
  const dot = ux * vx + uy * vy;
  const cross = ux * vy - uy * vx;
  switch (type) {
    case TransformType.T:
      return [1, 0];
    case TransformType.S:
    case TransformType.TS:
      return [scale, 0];
    case TransformType.R:
    case TransformType.SR: {
      const angle = Math.atan2(ux, uy) - Math.atan2(vx, vy);
      const factor = type === TransformType.SR ? scale : 1;
      return [factor * Math.cos(angle), factor * Math.sin(angle)];
    }
    case TransformType.TR: {
      const length = Math.sqrt(dot * dot + cross * cross);
      return length < COINCIDENT ? [1, 0] : [dot / length, cross / length];
    }
    default:
      return squaredLength < COINCIDENT ? [1, 0] : [dot / squaredLength, cross / squaredLength];
  }
}
