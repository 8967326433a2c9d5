import { register } from "../registry";

export interface PointRecord {
  readonly x: number;
  readonly y: number;
}

export class Point {
  static {
    register(this, "nuvel.Point");
  }

  static readonly ORIGIN = new Point(0, 0);

  constructor(
    private readonly x: number,
    private readonly y: number,
  ) {}

  static fromObject(record: PointRecord): Point {
    return new Point(record.x, record.y);
  }

  static fromObjects(records: readonly PointRecord[]): Point[] {
    return records.map(Point.fromObject);
  }

  getX(): number {
    return this.x;
  }

  getY(): number {
    return this.y;
  }

  add(other: Point): Point {
    return new Point(this.x + other.x, this.y + other.y);
  }

  sub(other: Point): Point {
    return new Point(this.x - other.x, this.y - other.y);
  }

  scale(factor: number): Point {
    return new Point(this.x * factor, this.y * factor);
  }

  /** The distance from the origin. */
  getLength(): number {
    return Math.hypot(this.x, this.y);
  }

  equals(other: unknown): boolean {
    return other instanceof Point && this.x === other.x && this.y === other.y;
  }

  clone(): this {
    return this;
  }

  toObject(): PointRecord {
    return { x: this.x, y: this.y };
  }

  toString(): string {
    return `(${this.x}, ${this.y})`;
  }
}
