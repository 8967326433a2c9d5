/** What the edit views of all products draw around their pages: white paper, thin lines, bleed marks. */
import type { ShapeStyle } from "@/duvane/shape/CompositeShapeStyle";
import type { Insets } from "@/zirca/math/Insets";
import { type Options, resolve } from "../definition/optionMappings";
import type { BleedStyle } from "../definition/productDefinition";
import type { LocalizedName } from "../model/View";
import type { CutmaskAreaRef } from "./factories/areaFactories";
import type { ViewFactory } from "./factories/ViewFactory";

export type Box = readonly [left: number, top: number, width: number, height: number];

export function viewName(name: string | number): LocalizedName {
  // A number becomes text, so a page number can serve as a name: 2 gives the message "2".
  return { "": { message: String(name) } };
}

/** SVG path data, clockwise. */
export function rectangle([left, top, width, height]: Box): string {
  // The box 0, 0, 156, 106 gives `M0 0h156v106h-156Z`.
  return `M${left} ${top}h${width}v${height}h${-width}Z`;
}

/** Counter-clockwise, so that it is left out of the filling of a rectangle around it. */
export function hole([left, top, width, height]: Box): string {
  // The box 3, 3, 150, 100 gives `M3 3v100h150v-100Z`. Appended to a path from `rectangle`, its
  // opposite direction brings the winding number inside back to zero, so only the ring between the
  // two is filled.
  return `M${left} ${top}v${height}h${width}v${-height}Z`;
}

/**
 * The corner moves by the left and top insets, while the size loses the insets of both sides: with
 * 3 all round, 0, 0, 156, 106 becomes 3, 3, 150, 100. Insets larger than the box give a negative
 * size, as nothing is clamped.
 */
export function inset([left, top, width, height]: Box, insets: Insets): Box {
  return [
    left + insets.getLeft(),
    top + insets.getTop(),
    width - insets.getHorizontal(),
    height - insets.getVertical(),
  ];
}

export function addFill(
  view: ViewFactory,
  path: string,
  fillStyle: ShapeStyle,
  cutmask: CutmaskAreaRef | null = null,
): void {
  view.addShapeArea((area) => {
    area.cutmask = cutmask;
    // Replaces just these two; the other settings of the shape keep the values that `ShapeFactory`
    // gave them.
    Object.assign(area.shape, { path, fillStyle });
  });
}

/** One pixel wide at any zoom. */
export function addLines(
  view: ViewFactory,
  path: string,
  cutmask: CutmaskAreaRef | null = null,
): void {
  view.addShapeArea((area) => {
    area.cutmask = cutmask;
    area.scaleLineWidth = false;
    Object.assign(area.shape, { path, strokeStyle: "#888" });
  });
}

export function addBleedMarks(
  view: ViewFactory,
  path: string,
  style: BleedStyle | null | undefined,
  options: Options,
): void {
  // The defaults in the pattern apply only where the resolved value is undefined, and the area's
  // own value then stays. A style with 3 hachures replaces the 5 that the area starts with.
  view.addBleedArea((area) => {
    const {
      fillColor = area.fillColor,
      strokeColor = area.strokeColor,
      hachures = area.hachures,
    } = {
      fillColor: resolve(style?.fillColor, options),
      strokeColor: resolve(style?.strokeColor, options),
      hachures: resolve(style?.hachures, options),
    };
    Object.assign(area, { path, fillColor, strokeColor, hachures });
  });
}
