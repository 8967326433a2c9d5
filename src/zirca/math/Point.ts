import { IllegalArgumentError } from "../errors";
import { expose } from "../expose";
import { type Equatable, isEqual } from "../protocols";
import type { AffineTransform } from "./AffineTransform";
import { type PointArgs, type PointLike, parseSimplePointArgs } from "./PointLike";

export interface PointJSON {
  readonly x: number;
  readonly y: number;
}

export function isPointJSON(value: unknown): value is PointJSON {
  const json = value as Partial<PointJSON> | null | undefined;
  return typeof json?.x === "number" && typeof json.y === "number";
}

/** A position in whatever unit the caller works in. Immutable; y grows downwards. */
@expose("zirca.Point")
export class Point implements PointLike, Equatable {
  static readonly ORIGIN = new Point();

  readonly x: number;
  readonly y: number;

  constructor(...args: PointArgs) {
    const [x, y] = parseSimplePointArgs(...args);
    this.x = x;
    this.y = y;
  }

  static fromJSON(json: Partial<PointJSON>): Point {
    return new Point(json.x ?? 0, json.y ?? 0);
  }

  toJSON(): PointJSON {
    return { x: this.x, y: this.y };
  }

  toString(): string {
    return `${this.x} ${this.y}`;
  }

  equals(other: unknown): boolean {
    return isEqual(this, other, (point) => this.x === point.x && this.y === point.y);
  }

  getX(): number {
    return this.x;
  }

  getY(): number {
    return this.y;
  }

  getDistance(...args: PointArgs): number {
    const [x, y] = parseSimplePointArgs(...args);
    return Math.sqrt((this.x - x) ** 2 + (this.y - y) ** 2);
  }

  add(point: PointLike): Point {
    return new Point(this.x + point.getX(), this.y + point.getY());
  }

  sub(point: PointLike): Point {
    return new Point(this.x - point.getX(), this.y - point.getY());
  }

  translate(dx: number, dy: number): Point {
    return new Point(this.x + dx, this.y + dy);
  }

  scale(sx: number, sy = sx): Point {
    return new Point(this.x * sx, this.y * sy);
  }

  /** About the origin, by radians, clockwise on screen. */
  rotate(angle: number): Point {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return new Point(this.x * cos - this.y * sin, this.y * cos + this.x * sin);
  }

  transform({ m00, m01, m10, m11, dx, dy }: AffineTransform): Point {
    return new Point(m00 * this.x + m10 * this.y + dx, m01 * this.x + m11 * this.y + dy);
  }

  inverseTransform({ m00, m01, m10, m11, dx, dy }: AffineTransform): Point {
    const determinant = m00 * m11 - m01 * m10;
    if (determinant === 0) throw new IllegalArgumentError("Matrix determinant is 0");
    const x = this.x - dx;
    const y = this.y - dy;
    return new Point((m11 * x - m10 * y) / determinant, (m00 * y - m01 * x) / determinant);
  }

  negate(): Point {
    return new Point(-this.x, -this.y);
  }

  abs(): Point {
    return new Point(Math.abs(this.x), Math.abs(this.y));
  }

  swap(): Point {
    return new Point(this.y, this.x);
  }

  round(): Point {
    return new Point(Math.round(this.x), Math.round(this.y));
  }

  ceil(): Point {
    return new Point(Math.ceil(this.x), Math.ceil(this.y));
  }

  floor(): Point {
    return new Point(Math.floor(this.x), Math.floor(this.y));
  }
}
