/*
 * Provides the value types for plane geometry: points, sizes, rectangles and the distances from
 * four sides. The fields are readonly and calculations return other objects, so instances can be
 * shared freely and clone returns the object itself. A rectangle is put together from a point and
 * a size and leaves most questions to them. Each class registers itself under a public name when
 * the module loads, and turns into a plain record with toObject and back with fromObject.
 */
import { register } from "./registry";

export interface PointRecord {
  readonly x: number;
  readonly y: number;
}

export interface DimensionRecord {
  readonly width: number;
  readonly height: number;
}

export interface RectangleRecord extends PointRecord, DimensionRecord {}

export interface InsetsRecord {
  readonly top: number;
  readonly left: number;
  readonly bottom: number;
  readonly right: number;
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
    // The method is handed over without its class, which works because fromObject names Point and
    // does not use "this".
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
    // Exact comparison without tolerance: a coordinate reckoned as 0.1 + 0.2 does not equal 0.3.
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

export class Dimension {
  static {
    register(this, "nuvel.Dimension");
  }

  static readonly EMPTY = new Dimension(0, 0);

  constructor(
    private readonly width: number,
    private readonly height: number,
  ) {}

  static fromObject(record: DimensionRecord): Dimension {
    return new Dimension(record.width, record.height);
  }

  static max(...sizes: readonly Dimension[]): Dimension {
    // The sides are compared separately, so the result may be none of the given sizes: 3x1 and 1x2
    // give 3x2. Without arguments both sides are -Infinity, and in min they are Infinity.
    return new Dimension(
      Math.max(...sizes.map((size) => size.width)),
      Math.max(...sizes.map((size) => size.height)),
    );
  }

  static min(...sizes: readonly Dimension[]): Dimension {
    return new Dimension(
      Math.min(...sizes.map((size) => size.width)),
      Math.min(...sizes.map((size) => size.height)),
    );
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  getArea(): number {
    return this.width * this.height;
  }

  /** Width / height. */
  getAspectRatio(): number {
    // A height of 0 gives Infinity, or NaN when the width is 0 as well.
    return this.width / this.height;
  }

  /** The longer side. */
  getMaximum(): number {
    return Math.max(this.width, this.height);
  }

  /** The shorter side. */
  getMinimum(): number {
    return Math.min(this.width, this.height);
  }

  isEmpty(): boolean {
    // Put as a negation so that NaN counts as empty too, like zero and negative sides; one such
    // side is enough.
    return !(this.width > 0 && this.height > 0);
  }

  swap(): Dimension {
    return new Dimension(this.height, this.width);
  }

  scale(factor: number): Dimension {
    return new Dimension(this.width * factor, this.height * factor);
  }

  round(): Dimension {
    // Halves go up, as Math.round does it: 2.5 becomes 3 and -2.5 becomes -2.
    return new Dimension(Math.round(this.width), Math.round(this.height));
  }

  floor(): Dimension {
    return new Dimension(Math.floor(this.width), Math.floor(this.height));
  }

  ceil(): Dimension {
    return new Dimension(Math.ceil(this.width), Math.ceil(this.height));
  }

  add(other: Dimension): Dimension {
    return new Dimension(this.width + other.width, this.height + other.height);
  }

  sub(other: Dimension): Dimension {
    return new Dimension(this.width - other.width, this.height - other.height);
  }

  subInsets(insets: Insets): Dimension {
    // Nothing is clamped: insets wider than the size leave a negative width, which isEmpty
    // reports.
    return new Dimension(this.width - insets.getHorizontal(), this.height - insets.getVertical());
  }

  /** The largest rectangle of this aspect ratio inside the area, centred in it. */
  contain(area: Dimension): Rectangle;
  contain(width: number, height: number): Rectangle;
  contain(area: Dimension | number, height = 0): Rectangle {
    const target = typeof area === "number" ? new Dimension(area, height) : area;
    // Compares the aspect ratios by cross-multiplying, which needs no division by a side that may
    // be 0. A size of 200x100 in an area of 100x100 compares 20000 < 10000, so the width decides:
    // the result is 100x50 at (0, 25).
    return this.fit(target, this.width * target.height < this.height * target.width);
  }

  /** The smallest rectangle of this aspect ratio that covers the area, centred on it. */
  cover(area: Dimension): Rectangle;
  cover(width: number, height: number): Rectangle;
  cover(area: Dimension | number, height = 0): Rectangle {
    const target = typeof area === "number" ? new Dimension(area, height) : area;
    // The opposite comparison to contain, so the other side decides. For 200x100 over 100x100 the
    // height is kept: the result is 200x100 at (-50, 0), and a negative position means that the
    // rectangle reaches beyond the area.
    return this.fit(target, this.width * target.height > this.height * target.width);
  }

  /** One side is taken over from the area as it is, so that rounding never moves the fitted edge. */
  private fit(area: Dimension, byHeight: boolean): Rectangle {
    // A size of 0x0 has no aspect ratio and the division below would give NaN; it becomes a point
    // in the middle of the area.
    if (this.width === 0 && this.height === 0) {
      return new Rectangle(area.width / 2, area.height / 2, 0, 0);
    }
    const width = byHeight ? (area.height * this.width) / this.height : area.width;
    const height = byHeight ? area.height : (area.width * this.height) / this.width;
    // The position is relative to the area's own corner. On the side taken over the difference is
    // exactly 0, so the rectangle starts right at the edge.
    return new Rectangle((area.width - width) / 2, (area.height - height) / 2, width, height);
  }

  equals(other: unknown): boolean {
    return other instanceof Dimension && this.width === other.width && this.height === other.height;
  }

  clone(): this {
    return this;
  }

  toObject(): DimensionRecord {
    return { width: this.width, height: this.height };
  }

  toString(): string {
    return `${this.width}x${this.height}`;
  }
}

export class Rectangle {
  static {
    register(this, "nuvel.Rectangle");
  }

  /**
   * Built while the module loads, and the constructor needs Point and Dimension, so both classes
   * must stand above this one.
   */
  static readonly EMPTY = new Rectangle(0, 0, 0, 0);

  private readonly location: Point;
  private readonly size: Dimension;

  constructor(x: number, y: number, width: number, height: number) {
    this.location = new Point(x, y);
    this.size = new Dimension(width, height);
  }

  static fromObject(record: RectangleRecord): Rectangle {
    return new Rectangle(record.x, record.y, record.width, record.height);
  }

  getX(): number {
    return this.location.getX();
  }

  getY(): number {
    return this.location.getY();
  }

  getWidth(): number {
    return this.size.getWidth();
  }

  getHeight(): number {
    return this.size.getHeight();
  }

  getLocation(): Point {
    // Hands out the inner object without a copy, which is harmless as a point cannot be changed
    // through its methods.
    return this.location;
  }

  getSize(): Dimension {
    return this.size;
  }

  /** Touching rectangles meet in one without width or height; `EMPTY` when they are apart. */
  getIntersection(other: Rectangle): Rectangle {
    // The overlap starts at the greater left and top edge and ends at the smaller right and bottom
    // edge. For 10x10 at (0, 0) and 5x5 at (10, 0) that is 10 to 10 across and 0 to 5 down: a
    // rectangle of 0x5 at (10, 0).
    const left = Math.max(this.getX(), other.getX());
    const top = Math.max(this.getY(), other.getY());
    const width = Math.min(this.getX() + this.getWidth(), other.getX() + other.getWidth()) - left;
    const height = Math.min(this.getY() + this.getHeight(), other.getY() + other.getHeight()) - top;
    // Only a negative side means apart. A result equal to EMPTY can also come from rectangles that
    // touch in the origin.
    return width < 0 || height < 0 ? Rectangle.EMPTY : new Rectangle(left, top, width, height);
  }

  round(): Rectangle {
    // Position and size are rounded separately, so the right edge may move further than by
    // rounding it: x 0.5 with width 0.5 ends at 1, but becomes x 1 with width 1 and ends at 2.
    return new Rectangle(
      Math.round(this.getX()),
      Math.round(this.getY()),
      Math.round(this.getWidth()),
      Math.round(this.getHeight()),
    );
  }

  equals(other: unknown): boolean {
    return (
      other instanceof Rectangle &&
      this.location.equals(other.location) &&
      this.size.equals(other.size)
    );
  }

  clone(): this {
    return this;
  }

  toObject(): RectangleRecord {
    // The two records have no key in common, so neither overwrites the other.
    return { ...this.location.toObject(), ...this.size.toObject() };
  }

  toString(): string {
    // Uses the text forms of both parts, as in "(1, 2) 3x4".
    return `${this.location} ${this.size}`;
  }
}

/** Distances from the four sides. Mind the order: top, left, bottom, right, not that of CSS. */
export class Insets {
  static {
    register(this, "nuvel.Insets");
  }

  static readonly NONE = new Insets(0, 0, 0, 0);

  constructor(
    private readonly top: number,
    private readonly left: number,
    private readonly bottom: number,
    private readonly right: number,
  ) {}

  static fromObject(record: InsetsRecord): Insets {
    // The record has names but the constructor goes by position, so a swapped argument would pass
    // the type check unnoticed.
    return new Insets(record.top, record.left, record.bottom, record.right);
  }

  getTop(): number {
    return this.top;
  }

  getLeft(): number {
    return this.left;
  }

  getBottom(): number {
    return this.bottom;
  }

  getRight(): number {
    return this.right;
  }

  getHorizontal(): number {
    // The total that both sides take from a width; Dimension.subInsets relies on it.
    return this.left + this.right;
  }

  getVertical(): number {
    return this.top + this.bottom;
  }

  add(other: Insets): Insets {
    // Adds side by side, which gives the total distance when one border lies inside another.
    return new Insets(
      this.top + other.top,
      this.left + other.left,
      this.bottom + other.bottom,
      this.right + other.right,
    );
  }

  equals(other: unknown): boolean {
    return (
      other instanceof Insets &&
      this.top === other.top &&
      this.left === other.left &&
      this.bottom === other.bottom &&
      this.right === other.right
    );
  }

  clone(): this {
    return this;
  }

  toObject(): InsetsRecord {
    return { top: this.top, left: this.left, bottom: this.bottom, right: this.right };
  }

  toString(): string {
    // Same order as the constructor, so the text is no value for a CSS margin or padding.
    return `${this.top} ${this.left} ${this.bottom} ${this.right}`;
  }
}
