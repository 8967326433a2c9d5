import { IllegalArgumentError } from "../errors";
import type { Optional } from "./PointLike";

/** Anything with a size. */
export interface DimensionLike {
  getWidth(): number;
  getHeight(): number;
}

/** The ways to pass a size: nothing, one object, or two numbers of which the first may be missing. */
export type DimensionArgs =
  [] | [dimension: DimensionLike] | [width: Optional<number>, height: number];

/** The ways to pass a largest and a smallest size. A bound that is not given is 0, also a largest. */
export type TrimArgs =
  | [max: DimensionLike, min?: Optional<DimensionLike>]
  | [
      maxWidth: Optional<number>,
      maxHeight: Optional<number>,
      minWidth?: Optional<number>,
      minHeight?: Optional<number>,
    ];

export function isDimensionLike(value: unknown): value is DimensionLike {
  const dimension = value as Optional<Partial<DimensionLike>>;
  return typeof dimension?.getWidth === "function" && typeof dimension.getHeight === "function";
}

function readSide(name: string, value: Optional<number>): number {
  const side = value ?? 0;
  if (!(side >= 0)) throw new IllegalArgumentError(`${name} must be >= 0 but was ${side}`);
  return side;
}

/** Numbers are checked; what an object says is taken as it is. */
export function parseDimensionArgs(
  object: Optional<DimensionLike>,
  width: Optional<number>,
  height: Optional<number>,
  useObject: boolean,
): [width: number, height: number] {
  return useObject
    ? [object!.getWidth(), object!.getHeight()]
    : [readSide("width", width), readSide("height", height)];
}

/** One argument alone is the object, whatever its type. */
export function parseSimpleDimensionArgs(
  ...[a1, a2]: DimensionArgs
): [width: number, height: number] {
  const useObject = a1 != null && a2 == null;
  return parseDimensionArgs(a1 as DimensionLike, a1 as number, a2, useObject);
}

export function parseTrimArgs(
  ...[a1, a2, a3, a4]: TrimArgs
): [maxWidth: number, maxHeight: number, minWidth: number, minHeight: number] {
  if (a3 == null && typeof a2 !== "number") {
    const max = a1 as DimensionLike;
    return [max.getWidth(), max.getHeight(), a2?.getWidth() ?? 0, a2?.getHeight() ?? 0];
  }
  return [
    ...parseDimensionArgs(null, a1 as number, a2 as number, false),
    ...parseDimensionArgs(null, a3, a4, false),
  ];
}
