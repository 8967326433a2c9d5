import { Insets } from "@/zirca/math/Insets";
import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import type { Page } from "./Page";
import type { PageElement } from "./PageElement";
import type { PageGroup } from "./PageGroup";

/** In millimetres. */
export const CORRECT_FOR_BLEED_TOLERANCE = 0.5;

const QUARTER_TURN = Math.PI / 2;

/** What a right angle can lose on its way through degrees and normalising, in radians. */
export const ANGLE_ROUNDING = 1e-9;

/** By how much lengths can differ that were made equal: a micrometre. */
export const LENGTH_ROUNDING = 0.001;

export function withinBleedTolerance(distance: number): boolean {
  return Math.abs(distance) <= CORRECT_FOR_BLEED_TOLERANCE;
}

/** Whose bleed counts: under a layout over the whole spread, the pages have none between them. */
export function getBleedTarget(element: PageElement): Page | PageGroup {
  const page = element.getPage();
  return page.isMultipageLayouted() ? page.getPageGroup() : page;
}

/** With the edges that end at the trim line moved out by the bleed; null when there are none. */
export function getRectangleOverBleed(
  element: PageElement,
  target: Page | PageGroup,
): RotatedRectangle | null {
  const box = getUprightBox(element, target);
  if (box === null) return null;

  const bleed = target.getBleedSize();
  const net = getEdges(target.getNetBounds());
  const { top, right, bottom, left } = getEdges(box);
  const leftBleed = target.isCover()
    ? target.getComposition().getOuterSpineBleedSize()
    : bleed.getLeft();
  const extension = (size: number, distance: number) =>
    size > 0 && withinBleedTolerance(distance) ? size : 0;
  return grow(
    element,
    new Insets(
      extension(bleed.getTop(), top - net.top),
      extension(bleed.getRight(), right - net.right),
      extension(bleed.getBottom(), bottom - net.bottom),
      extension(leftBleed, left - net.left),
    ),
  );
}

/** With the edges that lie in the bleed moved onto the trim line; null when there are none. */
export function getRectangleOutOfBleed(
  element: PageElement,
  target: Page | PageGroup,
): RotatedRectangle | null {
  const box = getUprightBox(element, target);
  if (box === null) return null;

  const bleed = target.getBleedSize();
  const netRight = target.getWidth() - bleed.getRight();
  const netBottom = target.getHeight() - bleed.getBottom();
  const { top, right, bottom, left } = getEdges(box);
  const tolerance = CORRECT_FOR_BLEED_TOLERANCE;
  const start = new Point(left + tolerance, top + tolerance);
  const end = new Point(right - tolerance, bottom - tolerance);
  const column = (x: number, width: number) =>
    new Rectangle(x, top - 1, width, box.getHeight() + 2);
  const row = (y: number, height: number) => new Rectangle(left - 1, y, box.getWidth() + 2, height);
  // An element that lies in a strip with both its edges would shrink to nothing.
  const holdsOnly = (strip: Rectangle, corner: Point, opposite: Point) =>
    !strip.isEmpty() && strip.contains(corner) && !strip.contains(opposite);
  return grow(
    element,
    new Insets(
      holdsOnly(row(0, bleed.getTop()), start, end) ? top - bleed.getTop() : 0,
      holdsOnly(column(netRight, bleed.getRight()), end, start) ? netRight - right : 0,
      holdsOnly(row(netBottom, bleed.getBottom()), end, start) ? netBottom - bottom : 0,
      holdsOnly(column(0, bleed.getLeft()), start, end) ? left - bleed.getLeft() : 0,
    ),
  );
}

/** In the target's coordinates; null unless the element's edges run along the page's. */
function getUprightBox(element: PageElement, target: Page | PageGroup): Rectangle | null {
  const rotation = element.getRotation();
  if (Math.abs(rotation - getQuarterTurns(element) * QUARTER_TURN) > ANGLE_ROUNDING) return null;
  const rectangle =
    target === element.getPage()
      ? element.getRotatedRectangle()
      : element.getAbsoluteRotatedRectangle();
  return rectangle.getBoundingBox();
}

function getQuarterTurns(element: PageElement): number {
  return Math.round(element.getRotation() / QUARTER_TURN);
}

export function getEdges(box: Rectangle): Record<"top" | "right" | "bottom" | "left", number> {
  const left = box.getX();
  const top = box.getY();
  return { top, right: left + box.getWidth(), bottom: top + box.getHeight(), left };
}

/** The sides are those of the page, whichever way the element is turned. */
function grow(element: PageElement, growth: Insets): RotatedRectangle | null {
  if (growth.isEmpty()) return null;
  const isSideways = getQuarterTurns(element) % 2 === 1;
  return new RotatedRectangle(
    element.getX() - growth.getOffsetX() / 2,
    element.getY() - growth.getOffsetY() / 2,
    element.getWidth() + (isSideways ? growth.getVertical() : growth.getHorizontal()),
    element.getHeight() + (isSideways ? growth.getHorizontal() : growth.getVertical()),
    element.getRotation(),
  );
}
