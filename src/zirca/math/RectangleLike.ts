/*
 * Brings the different ways to pass a rectangle down to four numbers. One function decides from
 * the arguments present which form was meant, the other fetches position and size through the
 * parsers for points and dimensions. Classes with further leading or trailing arguments can do the
 * first step themselves and share the second.
 */
import { type DimensionLike, isDimensionLike, parseDimensionArgs } from "./DimensionLike";
import { isPointLike, type Optional, type PointLike, parsePointArgs } from "./PointLike";

/** Anything with a position and a size. */
export interface RectangleLike extends PointLike, DimensionLike {}

/** The ways to pass a rectangle. With three numbers the height is 0. */
export type RectangleArgs =
  | []
  | [rectangle: RectangleLike]
  | [position: PointLike, size: DimensionLike]
  | [x: Optional<number>, y: Optional<number>, width: number, height?: Optional<number>];

/**
 * Rotated rectangles pass as well. Code that must tell them apart has to ask
 * `isRotatedRectangleLike` first.
 */
export function isRectangleLike(value: unknown): value is RectangleLike {
  return isPointLike(value) && isDimensionLike(value);
}

/**
 * The two flags choose the form, and arguments of the other forms are ignored. Without a flag the
 * four numbers count. If both were set, the rectangle would win.
 */
export function parseRectangleArgs(
  rectangle: Optional<RectangleLike>,
  point: Optional<PointLike>,
  dimension: Optional<DimensionLike>,
  x: Optional<number>,
  y: Optional<number>,
  width: Optional<number>,
  height: Optional<number>,
  useRectangle: boolean,
  usePointAndDimension: boolean,
): [x: number, y: number, width: number, height: number] {
  const useObjects = useRectangle || usePointAndDimension;
  const [ownX, ownY] = parsePointArgs(useRectangle ? rectangle : point, x, y, useObjects);
  // A rectangle is a point and a dimension at once, so the same object serves both parsers.
  const object = useRectangle ? rectangle : dimension;
  const [ownWidth, ownHeight] = parseDimensionArgs(object, width, height, useObjects);
  return [ownX, ownY, ownWidth, ownHeight];
}

/** How many leading arguments are present decides, not their types. */
export function parseSimpleRectangleArgs(
  ...[a1, a2, a3, a4]: RectangleArgs
): [x: number, y: number, width: number, height: number] {
  // The same argument is handed over under each type it might have; the casts hold only together
  // with the flags. A first argument alone is a rectangle, and two without a third are position
  // and size. For (null, null, 3, 4) both flags are false, so the numbers are taken.
  return parseRectangleArgs(
    a1 as RectangleLike,
    a1 as PointLike,
    a2 as DimensionLike,
    a1 as number,
    a2 as number,
    a3,
    a4,
    a1 != null && a2 == null,
    a1 != null && a2 != null && a3 == null,
  );
}
