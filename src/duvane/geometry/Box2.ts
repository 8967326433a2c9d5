import { lazy } from "@/zirca/lazy";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { Direction } from "@/zirca/math/Direction";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import type { PointLike } from "@/zirca/math/PointLike";
import type { RectangleLike } from "@/zirca/math/RectangleLike";
import { RotatedRectangle, type RotatedRectangleLike } from "@/zirca/math/RotatedRectangle";
import type { Components } from "@/zirca/math/Vector2";
import { isEqual } from "@/zirca/protocols";
import { Bounds2 } from "./Bounds2";
import { Polygon2 } from "./Polygon2";

/** A rectangle given by its centre, its size and its rotation about the centre, changed in place. */
export class Box2 {
  @lazy(() => new MutableVector2())
  private static readonly vector: MutableVector2;

  @lazy(() => new Polygon2())
  private static readonly polygon: Polygon2;

  constructor(
    public x = 0,
    public y = 0,
    public width = 0,
    public height = 0,
    public rotation = 0,
  ) {}

  static fromRotatedRectangle(rectangle: RotatedRectangleLike): Box2 {
    return new Box2().setRotatedRectangle(rectangle);
  }

  toRotatedRectangle(): RotatedRectangle {
    return new RotatedRectangle(this.x, this.y, this.width, this.height, this.rotation);
  }

  set(x: number, y: number, width: number, height: number, rotation: number): this {
    this.x = x;
    this.y = y;
    this.width = width;
    this.height = height;
    this.rotation = rotation;
    return this;
  }

  /** Keeps the rotation. */
  setRectangle(rectangle: RectangleLike): this {
    const width = rectangle.getWidth();
    const height = rectangle.getHeight();
    const x = rectangle.getX() + width / 2;
    const y = rectangle.getY() + height / 2;
    return this.set(x, y, width, height, this.rotation);
  }

  setRotatedRectangle(rectangle: RotatedRectangleLike): this {
    return this.set(
      rectangle.getX(),
      rectangle.getY(),
      rectangle.getWidth(),
      rectangle.getHeight(),
      rectangle.getRotation(),
    );
  }

  clone(): Box2 {
    return new Box2(this.x, this.y, this.width, this.height, this.rotation);
  }

  equals(other: unknown): boolean {
    return isEqual<Box2>(
      this,
      other,
      (box) =>
        this.x === box.x &&
        this.y === box.y &&
        this.width === box.width &&
        this.height === box.height &&
        this.rotation === box.rotation,
    );
  }

  toString(): string {
    const { x, y, width, height, rotation } = this;
    const position = `${x >= 0 ? "+" : ""}${x}${y >= 0 ? "+" : ""}${y}`;
    return `${width}x${height}${position}${rotation === 0 ? "" : `@${rotation}`}`;
  }

  isEmpty(): boolean {
    return this.width <= 0 || this.height <= 0;
  }

  getAspectRatio(): number {
    return this.width / this.height;
  }

  getArea(): number {
    return this.width * this.height;
  }

  /** Points on an edge are inside. */
  contains(x: number, y: number): boolean {
    const point = Box2.vector.set(x - this.x, y - this.y).rotate(-this.rotation);
    return Math.abs(point.x) <= this.width / 2 && Math.abs(point.y) <= this.height / 2;
  }

  containsPoint(point: PointLike): boolean {
    return this.contains(point.getX(), point.getY());
  }

  containsVector(vector: Components): boolean {
    return this.contains(vector.x, vector.y);
  }

  /** The centre stays. */
  scale(sx: number, sy = sx): this {
    this.width *= sx;
    this.height *= sy;
    return this;
  }

  translate(dx: number, dy: number): this {
    this.x += dx;
    this.y += dy;
    return this;
  }

  /** Becomes the largest upright box of the same aspect ratio within the size, at the origin. */
  contain(maxWidth: number, maxHeight: number): this {
    return this.fit(maxWidth, maxHeight, this.getAspectRatio() > maxWidth / maxHeight);
  }

  /** Becomes the smallest upright box of the same aspect ratio that covers the size, at the origin. */
  cover(maxWidth: number, maxHeight: number): this {
    return this.fit(maxWidth, maxHeight, this.getAspectRatio() < maxWidth / maxHeight);
  }

  private fit(width: number, height: number, isByWidth: boolean): this {
    const ratio = this.getAspectRatio();
    return isByWidth
      ? this.set(0, 0, width, width / ratio, 0)
      : this.set(0, 0, height * ratio, height, 0);
  }

  /** The anchored edge or corner stays where it was. */
  resizeTo(width: number, height: number, anchor = Direction.CENTER): this {
    if (width === this.width && height === this.height) return this;

    const dx = (width - this.width) / 2;
    const dy = (height - this.height) / 2;
    const shift = Box2.vector.reset();
    if (anchor & Direction.WEST) shift.x = dx;
    else if (anchor & Direction.EAST) shift.x = -dx;
    if (anchor & Direction.NORTH) shift.y = dy;
    else if (anchor & Direction.SOUTH) shift.y = -dy;
    shift.rotate(this.rotation);

    this.width = width;
    this.height = height;
    return this.translate(shift.x, shift.y);
  }

  resizeBy(width: number, height: number, anchor = Direction.CENTER): this {
    return this.resizeTo(this.width + width, this.height + height, anchor);
  }

  /** Moves the box into the limit, shrinking it first when it is too large. Keeps the rotation. */
  constrain(limit: Bounds2 | DimensionLike): this {
    const area =
      limit instanceof Bounds2 ? limit : new Bounds2(0, 0, limit.getWidth(), limit.getHeight());
    const bounds = this.getBounds();
    const excess = Math.max(
      bounds.getWidth() / area.getWidth(),
      bounds.getHeight() / area.getHeight(),
    );
    if (excess > 1) this.scale(1 / excess).getBounds(bounds);

    return this.translate(
      Math.max(0, area.left - bounds.left) - Math.max(0, bounds.right - area.right),
      Math.max(0, area.top - bounds.top) - Math.max(0, bounds.bottom - area.bottom),
    );
  }

  /** The corners clockwise on the screen, from the one that is top left before the rotation. */
  toPolygon(result = new Polygon2()): Polygon2 {
    return result
      .setRectangle(this.x - this.width / 2, this.y - this.height / 2, this.width, this.height)
      .rotate(this.rotation, this.x, this.y);
  }

  getBounds(result?: Bounds2): Bounds2 {
    return this.toPolygon(Box2.polygon).getBounds(result);
  }
}
