import { type Element, isQuarterTurn } from "../elements/element";
import { parseMillimeters } from "../text/html";
import { TextElement } from "../text/text-element";

/** Moves and scales an element from one sheet to another. */
export type FitElement = (element: Element) => void;

/** Fits a whole sheet into the middle of another. */
export function createScaleElement(size: nuvel.Dimension, source: nuvel.Dimension): FitElement {
  const area = source.contain(size);
  const scale = area.getWidth() / source.getWidth();
  return (element) => {
    const box = element.getBox().scale(scale);
    box.x = area.getX() + box.x * scale;
    box.y = area.getY() + box.y * scale;
    element.setBox(box);
    scaleText(element, scale);
  };
}

/** So that it fills its frame as before. */
function scaleText(element: Element, scale: number): void {
  const isRounding = Math.abs(scale - 1) < 1e-6;
  if (element instanceof TextElement && !isRounding) element.scaleText(scale);
}

/** Millimetres by which rounding may move an edge. */
const TOLERANCE = 0.01;

/** Fits back, spine and front of a cover each by itself, and what lies across all three to the whole cover. */
export function createFitElement(
  pageSize: nuvel.Dimension,
  spine: number,
  layoutSize: nuvel.Dimension,
  layoutSpine: number,
): FitElement {
  const layoutSide = (layoutSize.getWidth() - layoutSpine) / 2;
  const pageSide = (pageSize.getWidth() - spine) / 2;
  const side = new nuvel.Dimension(layoutSide, layoutSize.getHeight());
  const area = side.contain(pageSide, pageSize.getHeight());
  const scale = area.getWidth() / layoutSide;

  return (element) => {
    const box = element.getBox();
    const { x } = box;
    const isTurned = isQuarterTurn(box.rotation);
    const stretch = (across: number, along: number) => {
      box.width *= isTurned ? along : across;
      box.height *= isTurned ? across : along;
    };
    const reach = (isTurned ? box.height : box.width) / 2 - TOLERANCE;
    box.y = area.getY() + box.y * scale;
    if (x - reach < layoutSide && x + reach > layoutSide + layoutSpine) {
      const across = pageSize.getWidth() / layoutSize.getWidth();
      box.x = x * across;
      stretch(across, scale);
      scaleText(element, scale);
    } else if (x <= layoutSide) {
      box.scale(scale).x = area.getX() + x * scale;
      scaleText(element, scale);
    } else if (x > layoutSide + layoutSpine) {
      box.scale(scale).x = area.getX() + pageSide + spine + (x - layoutSide - layoutSpine) * scale;
      scaleText(element, scale);
    } else {
      const across = spine / layoutSpine;
      box.x = pageSide + (x - layoutSide) * across;
      stretch(across, pageSize.getHeight() / layoutSize.getHeight());
      if (isTurned && element instanceof TextElement) scaleLineHeight(element, across);
    }
    element.setBox(box);
  };
}

function scaleLineHeight(element: TextElement, factor: number): void {
  const lineHeight = parseMillimeters(element.getLineHeight());
  if (lineHeight !== null) element.setLineHeight(`${lineHeight * factor}mm`);
  element.setHtmlAttribute("lineHeight", null);
}
