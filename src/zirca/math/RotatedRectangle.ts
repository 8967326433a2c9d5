/*
 * Adds a rotation to the plain rectangle and turns the meaning of its position from corner to
 * centre. The constructor sends its arguments through one parser that settles form, centre and
 * angle, and derived rectangles are made by the same constructor. Questions about points are
 * answered by turning the point back into the rectangle's own axes, questions about extent by way
 * of the turned corners. Angles are radians in memory and degrees in JSON.
 */
import { UnsupportedOperationError } from "../errors";
import { expose } from "../expose";
import { clamp, normalizeRadians, round, toDegrees, toRadians } from "../math";
import { isEqual } from "../protocols";
import type { DimensionLike, TrimArgs } from "./DimensionLike";
import { Point } from "./Point";
import { type Optional, type PointArgs, type PointLike, parseSimplePointArgs } from "./PointLike";
import { Rectangle, type RectangleJSON } from "./Rectangle";
import { isRectangleLike, type RectangleLike } from "./RectangleLike";

/** A rectangle about its centre, which `getX` and `getY` give, with a rotation in radians. */
export interface RotatedRectangleLike extends RectangleLike {
  getRotation(): number;
}

/** The centre and size, and the rotation in degrees unless it is 0. */
export interface RotatedRectangleJSON extends RectangleJSON {
  readonly rotation?: number;
}

/** A plain rectangle is given by its corner as usual; its centre becomes that of the new one. */
export type RotatedRectangleArgs =
  | [rectangle: RotatedRectangleLike | RectangleLike, angle?: Optional<number>]
  | [center: PointLike, size: DimensionLike, angle?: Optional<number>]
  | [
      x: Optional<number>,
      y: Optional<number>,
      width: Optional<number>,
      height: Optional<number>,
      angle?: Optional<number>,
    ];

/**
 * Plain rectangles fail for want of `getRotation`. The difference matters because the position is
 * a centre for the one kind and a corner for the other.
 */
export function isRotatedRectangleLike(value: unknown): value is RotatedRectangleLike {
  return (
    isRectangleLike(value) && typeof (value as RotatedRectangleLike).getRotation === "function"
  );
}

/** An area turned about its centre, which is its position. Immutable; clockwise on screen. */
@expose("zirca.RotatedRectangle")
export class RotatedRectangle extends Rectangle implements RotatedRectangleLike {
  /**
   * Angles given as arguments are brought into the range from 0 up to, but without, 2π. A rotation
   * copied from another rectangle is stored as it comes.
   */
  private readonly rotation: number;

  constructor(...args: RotatedRectangleArgs) {
    const [x, y, width, height, rotation] = parseArgs(...args);
    super(x, y, width, height);
    this.rotation = rotation;
  }

  static override fromJSON(json: Partial<RotatedRectangleJSON>): RotatedRectangle {
    return new RotatedRectangle(
      json.x,
      json.y,
      json.width ?? 0,
      json.height,
      toRadians(json.rotation ?? 0),
    );
  }

  override toJSON(): RotatedRectangleJSON {
    // Normalized once more, since a copied rotation may lie out of range. Rounding to 10 places
    // hides the noise of the conversion, but can turn an angle just below a full turn into 360,
    // which reads back as 0.
    const rotation = round(toDegrees(normalize(this.rotation)), 10);
    // Without the member the JSON looks like that of a plain rectangle, yet x and y still are the
    // centre.
    return rotation === 0 ? super.toJSON() : { ...super.toJSON(), rotation };
  }

  override toString(): string {
    return `${super.toString()} ${this.rotation}`;
  }

  override equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (rectangle) =>
        this.position.equals(rectangle.position) &&
        this.size.equals(rectangle.size) &&
        this.rotation === rectangle.rotation,
    );
  }

  getRotation(): number {
    return this.rotation;
  }

  /** About the centre. */
  override scale(sx: number, sy = sx): RotatedRectangle {
    // The factors apply along the rectangle's own sides, before it is turned. A negative one is
    // refused by the size.
    return new RotatedRectangle(this.position, this.size.scale(sx, sy), this.rotation);
  }

  rotate(angle: number): RotatedRectangle {
    // The sum may leave the range; the constructor normalizes it.
    return new RotatedRectangle(this.position, this.size, this.rotation + angle);
  }

  override translate(...args: PointArgs): RotatedRectangle {
    const [dx, dy] = parseSimplePointArgs(...args);
    return new RotatedRectangle(this.position.translate(dx, dy), this.size, this.rotation);
  }

  override contains(...args: PointArgs): boolean {
    // Takes the point relative to the centre and turns it back, so that the rectangle can be
    // treated as upright. For 4x2 turned by a quarter, 0, 1.9 ends up at a distance of 1.9 along
    // the width and is inside, while 1.9, 0 does so along the height and is not.
    const { x, y } = new Point(...args).sub(this.position).rotate(-this.rotation);
    return 2 * Math.abs(x) <= this.getWidth() && 2 * Math.abs(y) <= this.getHeight();
  }

  /** Without rotation: bottom right, top right, top left, bottom left. */
  getCorners(): [Point, Point, Point, Point] {
    const { position, rotation } = this;
    // Just two half diagonals are turned. The other two corners lie opposite, so subtracting the
    // same vectors gives them.
    const half1 = new Point(this.getWidth() / 2, this.getHeight() / 2).rotate(rotation);
    const half2 = new Point(this.getWidth() / 2, -this.getHeight() / 2).rotate(rotation);
    return [position.add(half1), position.add(half2), position.sub(half1), position.sub(half2)];
  }

  /** The smallest axis-aligned rectangle around the corners. */
  getBoundingBox(): Rectangle {
    const corners = this.getCorners();
    const xs = corners.map((corner) => corner.x);
    const ys = corners.map((corner) => corner.y);
    const left = Math.min(...xs);
    const top = Math.min(...ys);
    return new Rectangle(left, top, Math.max(...xs) - left, Math.max(...ys) - top);
  }

  /** Moved, and shrunk if need be, so that its bounding box lies inside an axis-aligned target. */
  fitInto(target: Rectangle): RotatedRectangle {
    const box = this.getBoundingBox();
    if (target.containsRectangle(box)) return this;
    // The 1 keeps small rectangles from growing. One factor for both directions preserves the
    // proportions, and with them the shape of the turned box.
    const scale = Math.min(
      1,
      target.getWidth() / box.getWidth(),
      target.getHeight() / box.getHeight(),
    );
    // How far the centre may be from the target's middle. A box 40x20 in a target 40x40 has 0
    // across and 10 down. Rounding can make the scaled box a trace larger than the target, and
    // without the 0 the limits for `clamp` would then change places.
    const playX = Math.max(0, (target.getWidth() - scale * box.getWidth()) / 2);
    const playY = Math.max(0, (target.getHeight() - scale * box.getHeight()) / 2);
    const centerX = target.getX() + target.getWidth() / 2;
    const centerY = target.getY() + target.getHeight() / 2;
    return new RotatedRectangle(
      new Point(
        clamp(this.getX(), centerX - playX, centerX + playX),
        clamp(this.getY(), centerY - playY, centerY + playY),
      ),
      this.size.scale(scale),
      this.rotation,
    );
  }

  /** Trims the size; centre and rotation stay. */
  override trim(...args: TrimArgs): RotatedRectangle {
    const size = this.size.trim(...args);
    return size === this.size ? this : new RotatedRectangle(this.position, size, this.rotation);
  }

  /**
   * The inherited calculation takes the position for a corner, and what two turned rectangles
   * share need not be a rectangle. It throws even if the rotation is 0.
   */
  override getIntersection(): never {
    throw new UnsupportedOperationError();
  }

  override getUnion(): never {
    throw new UnsupportedOperationError();
  }
}

/**
 * The order of the tests matters: numbers first, where null and undefined count as a missing x,
 * then centre and size, then a single rectangle whose second argument is the angle.
 */
function parseArgs(
  ...[a1, a2, a3, a4, a5]: RotatedRectangleArgs
): [x: number, y: number, width: number, height: number, rotation: number] {
  if (typeof a1 !== "object" || a1 === null) {
    return [a1 ?? 0, (a2 as number) ?? 0, a3 ?? 0, a4 ?? 0, normalize(a5 ?? 0)];
  }
  if (typeof a2 === "object" && a2 !== null) {
    return [a1.getX(), a1.getY(), a2.getWidth(), a2.getHeight(), normalize(a3 ?? 0)];
  }
  const rectangle = a1 as RectangleLike;
  const width = rectangle.getWidth();
  const height = rectangle.getHeight();
  // Has to come before the plain case, as rotated rectangles are rectangles too and would have
  // half their size added to a position that already is the centre. An angle of 0 replaces the
  // rotation; null and undefined keep it.
  if (isRotatedRectangleLike(rectangle)) {
    const rotation = a2 == null ? rectangle.getRotation() : normalize(a2);
    return [rectangle.getX(), rectangle.getY(), width, height, rotation];
  }
  // Moves from the corner to the centre: 10, 20 with 40x30 gives 30, 35.
  return [
    rectangle.getX() + width / 2,
    rectangle.getY() + height / 2,
    width,
    height,
    normalize(a2 ?? 0),
  ];
}

/** Leaves angles in range alone, so that a derived rectangle keeps its rotation to the last bit. */
function normalize(angle: number): number {
  // 2π itself is out of range and becomes 0, and -π/2 becomes 3π/2.
  return angle >= 0 && angle < 2 * Math.PI ? angle : normalizeRadians(angle);
}
