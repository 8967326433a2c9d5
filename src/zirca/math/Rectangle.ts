/*
 * Models an upright rectangle as a `Point` and a `Dimension` and hands most questions on to these
 * two. The constructor reduces the accepted argument forms to four numbers, and operations build a
 * new rectangle from changed parts or return the same one. Intersection and union calculate edges
 * and leave it to one helper to turn them back into corner and size. `RotatedRectangle` extends
 * the class and reuses the position as its centre, so whatever treats the position as a corner
 * holds for plain rectangles only.
 */
import { IllegalArgumentError } from "../errors";
import { expose } from "../expose";
import { lazy } from "../lazy";
import { type Equatable, isEqual } from "../protocols";
import { Dimension } from "./Dimension";
import type { TrimArgs } from "./DimensionLike";
import { Point } from "./Point";
import { type PointArgs, parseSimplePointArgs } from "./PointLike";
import { parseSimpleRectangleArgs, type RectangleArgs, type RectangleLike } from "./RectangleLike";

export interface RectangleJSON {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/**
 * Asks for the four numbers and ignores further members, so the JSON of a rotated rectangle passes
 * too. Null and undefined are caught by the first `?.`; once `x` is a number, there is an object
 * to read from.
 */
export function isRectangleJSON(value: unknown): value is RectangleJSON {
  const json = value as Partial<RectangleJSON> | null | undefined;
  return (
    typeof json?.x === "number" &&
    typeof json.y === "number" &&
    typeof json.width === "number" &&
    typeof json.height === "number"
  );
}

/** An axis-aligned area: its top left corner and its size. Immutable; all edges belong to it. */
@expose("zirca.Rectangle")
export class Rectangle implements RectangleLike, Equatable {
  /** Created late, since this module and that of `Dimension` need each other. */
  @lazy(() => new Rectangle())
  static readonly EMPTY: Rectangle;

  /**
   * The top left corner here, but the centre in `RotatedRectangle`.
   */
  protected readonly position: Point;
  protected readonly size: Dimension;

  constructor(...args: RectangleArgs) {
    const [x, y, width, height] = parseSimpleRectangleArgs(...args);
    this.position = new Point(x, y);
    // A negative width or height is refused by `Dimension`, so no rectangle of negative size comes
    // into being.
    this.size = new Dimension(width, height);
  }

  static fromJSON(json: Partial<RectangleJSON>): Rectangle {
    // The zeros also keep the call in its form with four numbers. The argument parser goes by
    // which arguments are present and would take a lone `x` for a rectangle to copy.
    return new Rectangle(json.x ?? 0, json.y ?? 0, json.width ?? 0, json.height ?? 0);
  }

  toJSON(): RectangleJSON {
    return {
      x: this.getX(),
      y: this.getY(),
      width: this.getWidth(),
      height: this.getHeight(),
    };
  }

  toString(): string {
    return `${this.size} ${this.position}`;
  }

  /**
   * The callback compares numbers alone. That a `RotatedRectangle` with equal numbers and no
   * rotation counts as different, as its spec expects, is up to `isEqual`.
   */
  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (rectangle) => this.position.equals(rectangle.position) && this.size.equals(rectangle.size),
    );
  }

  getX(): number {
    return this.position.getX();
  }

  getY(): number {
    return this.position.getY();
  }

  getWidth(): number {
    return this.size.getWidth();
  }

  getHeight(): number {
    return this.size.getHeight();
  }

  getPosition(): Point {
    return this.position;
  }

  getSize(): Dimension {
    return this.size;
  }

  isEmpty(): boolean {
    return this.size.isEmpty();
  }

  getAspectRatio(): number {
    return this.size.getAspectRatio();
  }

  getArea(): number {
    return this.size.getArea();
  }

  /** Scales the size; the position stays. */
  scale(sx: number, sy = sx): Rectangle {
    // Checked before the size is scaled, so that the message names the scale and not the width it
    // would lead to.
    if (sx < 0) throw new IllegalArgumentError(`Horizontal scale must be >=0 but was ${sx}`);
    if (sy < 0) throw new IllegalArgumentError(`Vertical scale must be >=0 but was ${sy}`);
    return new Rectangle(this.position, this.size.scale(sx, sy));
  }

  translate(...args: PointArgs): Rectangle {
    const [dx, dy] = parseSimplePointArgs(...args);
    return new Rectangle(this.position.translate(dx, dy), this.size);
  }

  /**
   * All four comparisons include the edge, so neighbours share the points of their common edge,
   * and an empty rectangle still contains its own position.
   */
  contains(...args: PointArgs): boolean {
    const [x, y] = parseSimplePointArgs(...args);
    const left = this.getX();
    const top = this.getY();
    return left <= x && x <= left + this.getWidth() && top <= y && y <= top + this.getHeight();
  }

  /**
   * Reads the argument's position as its top left corner. Something turned has to pass its
   * bounding box instead, as `fitInto` does. Shared edges count as inside.
   */
  containsRectangle(rectangle: RectangleLike): boolean {
    const x = rectangle.getX();
    const y = rectangle.getY();
    return (
      x >= this.getX() &&
      y >= this.getY() &&
      x + rectangle.getWidth() <= this.getX() + this.getWidth() &&
      y + rectangle.getHeight() <= this.getY() + this.getHeight()
    );
  }

  /** Rectangles apart from each other give an empty one that still has a place. */
  getIntersection(rectangle: RectangleLike): Rectangle {
    // The inner edges of both: the larger left and top, the smaller right and bottom. From 10, 5
    // to 30, 35 and from 20, 0 to 40, 20 this leaves 20, 5 to 30, 20, a size of 10x15.
    return spanning(
      Math.max(this.getX(), rectangle.getX()),
      Math.max(this.getY(), rectangle.getY()),
      Math.min(this.getX() + this.getWidth(), rectangle.getX() + rectangle.getWidth()),
      Math.min(this.getY() + this.getHeight(), rectangle.getY() + rectangle.getHeight()),
    );
  }

  /** The smallest rectangle around both; an empty one counts with its place. */
  getUnion(rectangle: RectangleLike): Rectangle {
    // The outer edges of both. An empty rectangle at 100, 100 therefore stretches the result up to
    // that point.
    return spanning(
      Math.min(this.getX(), rectangle.getX()),
      Math.min(this.getY(), rectangle.getY()),
      Math.max(this.getX() + this.getWidth(), rectangle.getX() + rectangle.getWidth()),
      Math.max(this.getY() + this.getHeight(), rectangle.getY() + rectangle.getHeight()),
    );
  }

  /** Trims the size; the position stays. */
  trim(...args: TrimArgs): Rectangle {
    const size = this.size.trim(...args);
    // Relies on `Dimension` returning itself when there is nothing to trim, and passes that
    // identity on to the caller.
    return size === this.size ? this : new Rectangle(this.position, size);
  }

  /**
   * Corner and size are rounded each on their own, here as in `ceil` and `floor`. The right and
   * bottom edges are thus not what gets rounded.
   */
  round(): Rectangle {
    return new Rectangle(this.position.round(), this.size.round());
  }

  ceil(): Rectangle {
    return new Rectangle(this.position.ceil(), this.size.ceil());
  }

  floor(): Rectangle {
    return new Rectangle(this.position.floor(), this.size.floor());
  }
}

/**
 * Takes edges, not a size. For rectangles apart, right lies before left, and the cut to 0 keeps
 * `Dimension` from refusing the negative difference: 30 - 40 becomes a width of 0.
 */
function spanning(left: number, top: number, right: number, bottom: number): Rectangle {
  return new Rectangle(left, top, Math.max(0, right - left), Math.max(0, bottom - top));
}
