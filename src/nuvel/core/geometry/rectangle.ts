import { register } from "../registry";
import { Dimension, type DimensionRecord } from "./dimension";
import { Point, type PointRecord } from "./point";

export interface RectangleRecord extends PointRecord, DimensionRecord {}

export class Rectangle {
  static {
    register(this, "nuvel.Rectangle");
  }

  static readonly EMPTY = new Rectangle(0, 0, 0, 0);

  constructor(
    private readonly x: number,
    private readonly y: number,
    private readonly width: number,
    private readonly height: number,
  ) {}

  static fromObject(record: RectangleRecord): Rectangle {
    return new Rectangle(record.x, record.y, record.width, record.height);
  }

  getX(): number {
    return this.x;
  }

  getY(): number {
    return this.y;
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  getLocation(): Point {
    return new Point(this.x, this.y);
  }

  getSize(): Dimension {
    return new Dimension(this.width, this.height);
  }

  /** Touching rectangles meet in one without width or height; `EMPTY` when they are apart. */
  getIntersection(other: Rectangle): Rectangle {
    const left = Math.max(this.x, other.x);
    const top = Math.max(this.y, other.y);
    const width = Math.min(this.x + this.width, other.x + other.width) - left;
    const height = Math.min(this.y + this.height, other.y + other.height) - top;
    return width < 0 || height < 0 ? Rectangle.EMPTY : new Rectangle(left, top, width, height);
  }

  round(): Rectangle {
    return new Rectangle(
      Math.round(this.x),
      Math.round(this.y),
      Math.round(this.width),
      Math.round(this.height),
    );
  }

  equals(other: unknown): boolean {
    return (
      other instanceof Rectangle &&
      this.x === other.x &&
      this.y === other.y &&
      this.width === other.width &&
      this.height === other.height
    );
  }

  clone(): this {
    return this;
  }

  toObject(): RectangleRecord {
    return { x: this.x, y: this.y, width: this.width, height: this.height };
  }

  toString(): string {
    return `${this.getLocation()} ${this.getSize()}`;
  }
}
