import { type Optional, readNumber } from "./PointLike";

/** Anything with a distance from each of the four edges of an area. */
export interface InsetsLike {
  getTop(): number;
  getRight(): number;
  getBottom(): number;
  getLeft(): number;
}

/** The ways to pass insets: one object, or up to four numbers in the order and shorthand of CSS. */
export type InsetsArgs =
  | [insets?: Optional<InsetsLike>]
  | [
      top: Optional<number>,
      right?: Optional<number>,
      bottom?: Optional<number>,
      left?: Optional<number>,
    ];

export function isInsetsLike(value: unknown): value is InsetsLike {
  const insets = value as Optional<Partial<InsetsLike>>;
  return (
    typeof insets?.getTop === "function" &&
    typeof insets.getRight === "function" &&
    typeof insets.getBottom === "function" &&
    typeof insets.getLeft === "function"
  );
}

export function parseInsetsArgs(
  object: Optional<InsetsLike>,
  top: Optional<number>,
  right: Optional<number>,
  bottom: Optional<number>,
  left: Optional<number>,
  useObject: boolean,
): [top: number, right: number, bottom: number, left: number] {
  if (useObject) {
    return [object!.getTop(), object!.getRight(), object!.getBottom(), object!.getLeft()];
  }
  const ownTop = readNumber("top", top);
  const ownRight = readNumber("right", right, ownTop);
  const ownBottom = readNumber("bottom", bottom, ownTop);
  const ownLeft = readNumber("left", left, ownRight);
  return [ownTop, ownRight, ownBottom, ownLeft];
}

export function parseSimpleInsetsArgs(
  ...[a1, a2, a3, a4]: InsetsArgs
): [top: number, right: number, bottom: number, left: number] {
  const useObject = a1 != null && typeof a1 !== "number";
  return parseInsetsArgs(a1 as InsetsLike, a1 as number, a2, a3, a4, useObject);
}
