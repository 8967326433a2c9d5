import { Insets } from "@/zirca/math/Insets";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Page } from "./Page";
import { getEdges, LENGTH_ROUNDING } from "./pictureBleed";
import type { TextElement } from "./TextElement";

/** In millimetres: a text that had to shrink ends a little short of the edges. */
const SHRINK_MARGIN = 0.1;

/** The part of a page, or of its merged spread, that survives trimming; in the page's coordinates. */
export function getUsableArea(
  page: Page,
  subtractBleed: boolean,
  limitToFrontCover: boolean,
): Rectangle {
  if (page.isMerged()) {
    // The group's bleed, since each page has one at its own outer edge only.
    const group = page.getPageGroup();
    const spread = new Rectangle(page.getPosition().negate(), group.getSize());
    return inset(spread, subtractBleed ? group.getBleedSize() : Insets.NONE);
  }
  if (limitToFrontCover && page.isCover()) {
    if (subtractBleed) return page.getNetBounds();
    const front = page.getEffectiveSize();
    return new Rectangle(
      page.getWidth() - front.getWidth(),
      0,
      front.getWidth(),
      front.getHeight(),
    );
  }
  const whole = new Rectangle(0, 0, page.getWidth(), page.getHeight());
  return inset(whole, subtractBleed ? page.getBleedSize() : Insets.NONE);
}

/** The share is one of the shorter side. */
export function withoutBorder(area: Rectangle, share: number): Rectangle {
  return inset(area, new Insets(share * area.getSize().min()));
}

function inset(area: Rectangle, insets: Insets): Rectangle {
  const corner = area.getPosition().translate(insets.getLeft(), insets.getTop());
  return new Rectangle(corner, area.getSize().subInsets(insets));
}

/** Touching the edge counts as inside, wherever rounding has put it. */
export function isWithin(area: Rectangle, box: Rectangle): boolean {
  return inset(area, new Insets(-LENGTH_ROUNDING)).containsRectangle(box);
}

/** Moves the text into the area, smaller if need be; returns whether it stuck out. */
export function pullIntoPage(element: TextElement, area: Rectangle): boolean {
  const rectangle = element.getRotatedRectangle();
  let box = rectangle.getBoundingBox();
  if (isWithin(area, box)) return false;

  const factor = Math.min(area.getWidth() / box.getWidth(), area.getHeight() / box.getHeight());
  if (factor <= 1) {
    const smaller = rectangle.scale(factor);
    element.setSize(smaller.getWidth() - SHRINK_MARGIN, smaller.getHeight() - SHRINK_MARGIN);
    box = smaller.getBoundingBox();
  }
  const own = getEdges(box);
  const limits = getEdges(area);
  element.moveBy(
    own.left < limits.left ? limits.left - own.left : Math.min(0, limits.right - own.right),
    own.top < limits.top ? limits.top - own.top : Math.min(0, limits.bottom - own.bottom),
  );
  return true;
}
