import { Polygon2 } from "@/duvane/geometry/Polygon2";
import { DocumentLayout } from "@/duvane/text/DocumentLayout";
import { Alignment } from "@/duvane/text/TextBlock";
import type { TextDocument } from "@/duvane/text/TextDocument";
import { round } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { Point } from "@/zirca/math/Point";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { TextElement } from "./TextElement";

export const AutoSizeMode = {
  NONE: "none",
  /** The element widens to the widest word, and its height follows the text. */
  RESIZE_ELEMENT: "resize-element",
  /** The text shrinks until it fits. */
  SCALE_TEXT: "scale-font",
} as const;
export type AutoSizeMode = (typeof AutoSizeMode)[keyof typeof AutoSizeMode];

/** Where the text stands in the element, and which edge stays when the height follows the text. */
export const VerticalAlignment = { TOP: "top", MIDDLE: "middle", BOTTOM: "bottom" } as const;
export type VerticalAlignment = (typeof VerticalAlignment)[keyof typeof VerticalAlignment];

/** In millimetres: scaling stops before text gets smaller. */
const SMALLEST_LEGIBLE_SIZE = 2;
/** Room to spare, so that a line that just fits doesn't break. */
const FILL = 0.975;
const SMALLEST_PREFERRED_SIZE = 4;
const SHRINK_STEP = 0.95;

/** The size of the text when its lines end only where it has line ends. */
export function measureUnwrapped(document: TextDocument): Dimension {
  const copy = document.clone();
  copy.setAlignment(Alignment.LEFT);
  const layout = new DocumentLayout(copy);
  const ink = layout.getBounds();
  return new Dimension(ink.getWidth(), Math.max(layout.getHeight(), ink.getHeight()));
}

/** Never above 1. */
export function getFittingScaling(
  box: DimensionLike,
  document: TextDocument,
  text: DimensionLike,
): number {
  const fit = Math.min(box.getWidth() / text.getWidth(), box.getHeight() / text.getHeight());
  const smallest = SMALLEST_LEGIBLE_SIZE / document.getSmallestFontSize();
  return Math.min(1, Math.max(smallest, FILL * fit));
}

export function shrinkLetters(element: TextElement): void {
  const isLegible = () => element.getDocument()!.getSmallestFontSize() > SMALLEST_LEGIBLE_SIZE;
  while (element.isOverflow() && isLegible()) element.scaleFontSize(SHRINK_STEP);
}

export function resizeToText(element: TextElement, layout: DocumentLayout): void {
  const document = layout.getDocument();
  const widestWord = element.isEmpty() ? 0 : document.getMinWidth();
  const missingWidth = widestWord - element.getWidth();
  if (missingWidth > 0) {
    // The new width sizes the element again, which fits the height.
    element.setWidth(widestWord);
    shift(element, getCenterShift(missingWidth, document.getAlignment()), 0);
    return;
  }

  const height = layout.getHeight();
  const missingHeight = height - element.getHeight();
  if (height === 0 || missingHeight === 0) return;
  element.setHeight(height);
  shift(element, 0, getCenterShift(missingHeight, element.getVerticalAlignment()));
}

/** The aligned edge stays. Without one, as with a name that only a retailer's layout knows, the centre does. */
function getCenterShift(growth: number, alignment: Alignment | VerticalAlignment | null): number {
  if (alignment === "left" || alignment === "top") return growth / 2;
  if (alignment === "right" || alignment === "bottom") return -growth / 2;
  return 0;
}

/** Along the element's own axes, or a turned text would drift while it is typed. */
function shift(element: TextElement, dx: number, dy: number): void {
  const offset = new Point(dx, dy).rotate(element.getRotation());
  element.setX(element.getX() + offset.x).setY(element.getY() + offset.y);
}

/** Where the letters stand on the page. They may leave room in their element, or run out of it. */
export function getInk(element: TextElement, layout: DocumentLayout): Rectangle {
  const scaling = element.getTextScaling();
  const height = scaling * layout.getHeight();
  const growth = height - element.getHeight();
  const top = getCenterShift(growth, element.getVerticalAlignment()) - height / 2;
  return Polygon2.fromRectangle(layout.getBounds())
    .scale(scaling)
    .translate(-element.getWidth() / 2, top)
    .rotate(element.getRotation())
    .translate(element.getX(), element.getY())
    .getBounds()
    .toRectangle();
}

export function getPreferredFontSize(box: DimensionLike): number {
  const size = round(box.getWidth() / 10, 1);
  const cap = Math.floor(10 * box.getHeight()) / 10;
  return Math.max(Math.min(size, cap), SMALLEST_PREFERRED_SIZE);
}
