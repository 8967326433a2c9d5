import { IllegalArgumentError } from "@/zirca/errors";
import { Dimension, type DimensionJSON, isDimensionJSON } from "@/zirca/math/Dimension";
import { Insets, type InsetsJSON, isInsetsJSON } from "@/zirca/math/Insets";
import { type Mapped, type Options, resolve } from "../definition/optionMappings";

/** A size in a definition: "210x297", a record, or a mapping. Like all its lengths in millimetres. */
export type SizeValue = Mapped<string | DimensionJSON>;

export type Size = [width: number, height: number];

/** A definition that asks for more would freeze the application before it failed. */
const MAX_COUNT = 2000;

/** Checks a number of pages or panels. */
export function checkCount(count: number, name: string): number {
  if (!(count <= MAX_COUNT)) throw new IllegalArgumentError(`Invalid number of ${name}: ${count}`);
  return count;
}

export function readSize(size: SizeValue, options: Options): Size {
  const value: unknown = resolve(size, options);
  const dimension =
    typeof value === "string"
      ? Dimension.fromString(value)
      : isDimensionJSON(value)
        ? Dimension.fromJSON(value)
        : null;
  if (!dimension) throw new IllegalArgumentError(`Invalid size: ${JSON.stringify(size)}`);
  return [dimension.getWidth(), dimension.getHeight()];
}

/** One number for all sides, or a record of all four. */
export function readBleed(
  bleedSize: Mapped<number | InsetsJSON> | undefined,
  options: Options,
): Insets {
  const bleed = resolve(bleedSize, options, 0);
  if (typeof bleed === "number" || isInsetsJSON(bleed)) return Insets.fromJSON(bleed);
  throw new IllegalArgumentError(`Invalid bleed size: ${JSON.stringify(bleed)}`);
}

/** The bleed of a page that is turned a quarter, clockwise. */
export function turnBleed(bleed: Insets): Insets {
  return new Insets(bleed.getLeft(), bleed.getTop(), bleed.getRight(), bleed.getBottom());
}

/** The bleed is added to the sides as they are before the turn. */
export function withBleed([width, height]: Size, bleed: Insets, rotated = false): Size {
  const size: Size = [width + bleed.getHorizontal(), height + bleed.getVertical()];
  return rotated ? [size[1], size[0]] : size;
}
