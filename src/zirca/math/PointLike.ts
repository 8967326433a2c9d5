import { IllegalArgumentError } from "../errors";

/** Anything with a position. */
export interface PointLike {
  getX(): number;
  getY(): number;
}

export type Optional<T> = T | null | undefined;

/** The ways to pass a position: nothing, one object, or two numbers of which the first may be missing. */
export type PointArgs = [] | [point: PointLike] | [x: Optional<number>, y: number];

export function isPointLike(value: unknown): value is PointLike {
  const point = value as Optional<Partial<PointLike>>;
  return typeof point?.getX === "function" && typeof point.getY === "function";
}

/** An absent number takes its default; what an object says is taken as it is, NaN too. */
export function readNumber(name: string, value: Optional<number>, absent = 0): number {
  if (value === null || value === undefined) return absent;
  if (Number.isNaN(value)) throw new IllegalArgumentError(`${name} is NaN`);
  return value;
}

export function parsePointArgs(
  object: Optional<PointLike>,
  x: Optional<number>,
  y: Optional<number>,
  useObject: boolean,
): [x: number, y: number] {
  return useObject ? [object!.getX(), object!.getY()] : [readNumber("x", x), readNumber("y", y)];
}

/** One argument alone is the object, whatever its type. */
export function parseSimplePointArgs(...[a1, a2]: PointArgs): [x: number, y: number] {
  const useObject = a1 != null && a2 == null;
  return parsePointArgs(a1 as PointLike, a1 as number, a2, useObject);
}
