import { IllegalArgumentError } from "@/zirca/errors";
import { clamp } from "@/zirca/math";
import { ImmutableVector2 } from "@/zirca/math/ImmutableVector2";

/**
 * A control point of a tone curve. The handles are given as offsets that point the same way, so that
 * equal ones let the curve pass smoothly.
 */
export class FilterSplinePoint {
  constructor(
    readonly x: number,
    readonly y: number,
    readonly xIn = 0,
    readonly yIn = 0,
    readonly xOut = xIn,
    readonly yOut = yIn,
  ) {}

  /** From the incoming handle at 0 to the point itself at 1. */
  getIn(p: number): ImmutableVector2 {
    return new ImmutableVector2(this.x + (p - 1) * this.xIn, this.y + (p - 1) * this.yIn);
  }

  /** From the point itself at 0 to the outgoing handle at 1. */
  getOut(p: number): ImmutableVector2 {
    return new ImmutableVector2(this.x + p * this.xOut, this.y + p * this.yOut);
  }
}

const SIZE = 256;
const STEPS_PER_SEGMENT = 64;

/**
 * A tone curve: maps a level from 0 to 1 onto another, along Bézier curves through its points. It
 * is sampled once into a table of levels for the processor and one of bytes for the graphics card.
 */
export class FilterSpline {
  private readonly mapping = new Float32Array(SIZE);
  private readonly byteMapping = new Uint8Array(SIZE);

  /** The points by rising x. */
  constructor(private readonly points: readonly FilterSplinePoint[]) {
    for (let i = 1; i < points.length; i++) this.sample(points[i - 1], points[i]);
  }

  /** The point of the curve between two control points, for `t` from 0 to 1. */
  static evaluatePoints(
    from: FilterSplinePoint | null | undefined,
    to: FilterSplinePoint | null | undefined,
    t: number,
  ): ImmutableVector2 {
    if (!from || !to) {
      const point = from ?? to;
      if (!point) throw new IllegalArgumentError("Must provide at least one FilterSplinePoint");
      return new ImmutableVector2(point.x, point.y);
    }
    return new ImmutableVector2(
      bezier(from.x, from.x + from.xOut, to.x - to.xIn, to.x, t),
      bezier(from.y, from.y + from.yOut, to.y - to.yIn, to.y, t),
    );
  }

  /** The point of the whole curve for `t` from 0 to 1. */
  evaluate(t: number): ImmutableVector2 {
    const position = t * (this.points.length - 1);
    const index = Math.trunc(position);
    return FilterSpline.evaluatePoints(
      this.points[index],
      this.points[index + 1],
      position - index,
    );
  }

  getPoints(): FilterSplinePoint[] {
    return [...this.points];
  }

  /** The output in 0 to 255 for an input of the same range. */
  get(index: number): number {
    return 255 * this.mapping[index];
  }

  getByte(index: number): number {
    return this.byteMapping[index];
  }

  getBytes(): Uint8Array {
    return this.byteMapping;
  }

  /** The output for any input from 0 to 1. */
  getReal(value: number): number {
    const position = 255 * value;
    if (position >= 255) return this.mapping[255];
    const index = Math.trunc(position);
    const rest = position - index;
    return rest * this.mapping[index + 1] + (1 - rest) * this.mapping[index];
  }

  /** Fills the tables along the chords between the samples of one segment. */
  private sample(from: FilterSplinePoint, to: FilterSplinePoint): void {
    let x0 = 255 * from.x;
    let y0 = from.y;
    for (let step = 1; step <= STEPS_PER_SEGMENT; step++) {
      const { x, y } = FilterSpline.evaluatePoints(from, to, step / STEPS_PER_SEGMENT);
      const x1 = 255 * x;
      // Without an input in between, the next chord starts from the sample before.
      if (Math.trunc(x1) === Math.trunc(x0)) continue;

      const first = Math.max(Math.ceil(Math.min(x0, x1)), 0);
      const last = Math.min(Math.trunc(Math.max(x0, x1)), SIZE - 1);
      for (let i = first; i <= last; i++) {
        const level = y0 + ((i - x0) / (x1 - x0)) * (y - y0);
        this.mapping[i] = level;
        this.byteMapping[i] = clamp(Math.round(255 * level), 0, 255);
      }
      x0 = x1;
      y0 = y;
    }
  }
}

function bezier(p0: number, p1: number, p2: number, p3: number, t: number): number {
  const a = mix(p0, p1, t);
  const b = mix(p1, p2, t);
  const c = mix(p2, p3, t);
  return mix(mix(a, b, t), mix(b, c, t), t);
}

/** Exact at both ends, or the last entry of a table would be missed. */
function mix(from: number, to: number, t: number): number {
  return (1 - t) * from + t * to;
}
