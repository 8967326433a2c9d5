import { Dimension, type Rectangle } from "../core/geometry";
import { Direction } from "../core/geometry/direction";
import { register } from "../core/registry";
import { Bounds2 } from "./bounds2";
import { Polygon2 } from "./polygon2";
import { Vector2 } from "./vector2";

/** A rectangle given by its centre and turned about it. */
export class Box2 {
  static {
    register(this, "nuvel.graphics.Box2");
  }

  constructor(
    public x = 0,
    public y = 0,
    public width = 0,
    public height = 0,
    /** Radians, from the positive x axis towards the positive y axis. */
    public rotation = 0,
  ) {}

  setRectangle(rectangle: Rectangle): this {
    this.width = rectangle.getWidth();
    this.height = rectangle.getHeight();
    this.x = rectangle.getX() + this.width / 2;
    this.y = rectangle.getY() + this.height / 2;
    this.rotation = 0;
    return this;
  }

  /** Writes this box into the target and returns the target. */
  copy(target = new Box2()): Box2 {
    target.x = this.x;
    target.y = this.y;
    target.width = this.width;
    target.height = this.height;
    target.rotation = this.rotation;
    return target;
  }

  getAspectRatio(): number {
    return this.width / this.height;
  }

  getBounds(target = new Bounds2()): Bounds2 {
    const cos = Math.abs(Math.cos(this.rotation));
    const sin = Math.abs(Math.sin(this.rotation));
    const width = this.width * cos + this.height * sin;
    const height = this.width * sin + this.height * cos;
    return target.set(this.x - width / 2, this.y - height / 2, width, height);
  }

  contains(x: number, y: number): boolean {
    const offset = new Vector2(x - this.x, y - this.y).rotate(-this.rotation);
    return Math.abs(offset.x) <= this.width / 2 && Math.abs(offset.y) <= this.height / 2;
  }

  toPolygon(): Polygon2 {
    return Polygon2.fromDimension(this.width, this.height)
      .rotate(this.rotation)
      .translate(this.x, this.y);
  }

  translate(x: number, y: number): this {
    this.x += x;
    this.y += y;
    return this;
  }

  /** The centre stays. */
  scale(factor: number): this {
    this.width *= factor;
    this.height *= factor;
    return this;
  }

  /** The anchor names the side or corner that stays in place. */
  resizeTo(width: number, height: number, anchor: Direction = Direction.CENTER): this {
    if (width === this.width && height === this.height) {
      return this;
    }
    const growth = new Vector2((width - this.width) / 2, (height - this.height) / 2);
    const offset = new Vector2(
      anchor & Direction.WEST ? growth.x : anchor & Direction.EAST ? -growth.x : 0,
      anchor & Direction.NORTH ? growth.y : anchor & Direction.SOUTH ? -growth.y : 0,
    ).rotate(this.rotation);
    this.width = width;
    this.height = height;
    return this.translate(offset.x, offset.y);
  }

  resizeBy(width: number, height: number, anchor: Direction = Direction.CENTER): this {
    return this.resizeTo(this.width + width, this.height + height, anchor);
  }

  /** Shrinks the box until it fits into the area, then moves it inside. */
  constrain(area: Bounds2 | Dimension): this {
    const allowed =
      area instanceof Dimension ? new Bounds2(0, 0, area.getWidth(), area.getHeight()) : area;
    const bounds = this.getBounds();
    const excess = Math.max(
      bounds.getWidth() / allowed.getWidth(),
      bounds.getHeight() / allowed.getHeight(),
    );
    if (excess > 1) {
      this.scale(1 / excess).getBounds(bounds);
    }
    return this.translate(
      Math.max(0, allowed.getLeft() - bounds.getLeft()) -
        Math.max(0, bounds.getRight() - allowed.getRight()),
      Math.max(0, allowed.getTop() - bounds.getTop()) -
        Math.max(0, bounds.getBottom() - allowed.getBottom()),
    );
  }
}
