import { IllegalArgumentError } from "@/zirca/errors";
import { getAngleDelta, normalizeRadians, toRadians } from "@/zirca/math";
import { Point } from "@/zirca/math/Point";

const ANGLE_TOLERANCE = toRadians(0.01);
const CROSS_PRODUCT_TOLERANCE = 0.01;
/** In millimetres to each side of the anchor: beyond any view. */
const RENDER_REACH = 10_000;

/** The infinite line through (x, y) in the direction (dx, dy). */
export class UnboundedLine {
  /** In [0, π), from the y axis; only for comparing lines. */
  readonly angle: number;
  /** The foot of the latest query for a distance or a closest point. */
  lastClosestPoint = Point.ORIGIN;

  constructor(
    readonly x: number,
    readonly y: number,
    readonly dx: number,
    readonly dy: number,
  ) {
    if (dx === 0 && dy === 0) {
      throw new IllegalArgumentError("Can't create a snap line without direction");
    }
    this.angle = UnboundedLine.getAngle(dx, dy);
  }

  static getAngle(dx: number, dy: number): number {
    return normalizeRadians(Math.atan2(dx, dy)) % Math.PI;
  }

  /** Parallel lines meet at (∞, ∞). */
  static getLineIntersection(
    x1: number,
    y1: number,
    dx1: number,
    dy1: number,
    x2: number,
    y2: number,
    dx2: number,
    dy2: number,
  ): Point {
    const cross = dx1 * dy2 - dy1 * dx2;
    if (cross === 0) return new Point(Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY);
    if (Math.abs(dx1 * dy2) > Math.abs(dy1 * dx2)) {
      const p = ((y1 - y2) * dx1 + (x2 - x1) * dy1) / cross;
      return new Point(x2 + p * dx2, y2 + p * dy2);
    }
    const p = ((y2 - y1) * dx2 + (x1 - x2) * dy2) / -cross;
    return new Point(x1 + p * dx1, y1 + p * dy1);
  }

  getIntersection(x: number, y: number, dx: number, dy: number): Point {
    return UnboundedLine.getLineIntersection(this.x, this.y, this.dx, this.dy, x, y, dx, dy);
  }

  getClosestPointTo(x: number, y: number): Point {
    this.lastClosestPoint = this.getIntersection(x, y, this.dy, -this.dx);
    return this.lastClosestPoint;
  }

  getDistanceToPoint(x: number, y: number): number {
    return this.getClosestPointTo(x, y).getDistance(x, y);
  }

  /** Infinite unless the lines are parallel. */
  getMaxDistance(other: UnboundedLine): number {
    return this.isParallel(other)
      ? this.getDistanceToPoint(other.x, other.y)
      : Number.POSITIVE_INFINITY;
  }

  /** To another line, or to a vector. */
  isParallel(other: UnboundedLine | { readonly x: number; readonly y: number }): boolean {
    return other instanceof UnboundedLine
      ? Math.abs(getAngleDelta(this.angle, other.angle)) < ANGLE_TOLERANCE
      : Math.abs(this.dx * other.y - this.dy * other.x) < CROSS_PRODUCT_TOLERANCE;
  }

  getRenderStartPoint(): Point {
    return this.getPointAt(-RENDER_REACH);
  }

  getRenderEndPoint(): Point {
    return this.getPointAt(RENDER_REACH);
  }

  private getPointAt(distance: number): Point {
    const steps = distance / Math.hypot(this.dx, this.dy);
    return new Point(this.x + steps * this.dx, this.y + steps * this.dy);
  }
}
