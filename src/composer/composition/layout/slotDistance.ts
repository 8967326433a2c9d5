import { Direction } from "@/zirca/math/Direction";
import type { PageElement } from "../PageElement";
import { withinBleedTolerance } from "../pictureBleed";
import { isPageGroup, type LayoutTarget } from "./LayoutTarget";
import type { PageElementLayout } from "./PageElementLayout";

/**
 * Millimetres between an element's centre and the one that it would get from the slot. At the net edge
 * there are two, since a picture is extended over the bleed unless it is framed: the nearer one counts.
 */
export function getSlotDistance(
  slot: PageElementLayout,
  element: PageElement,
  target: LayoutTarget,
): number {
  const net = target.getNetBounds();
  const bleed = target.getBleedSize();
  const leftBleed = target.isCover()
    ? target.getComposition().getOuterSpineBleedSize()
    : bleed.getLeft();
  const width = slot.getWidth() * net.getWidth();
  const height = slot.getHeight() * net.getHeight();
  const anchor = slot.getAnchor();
  const x =
    slot.getX() * net.getWidth() +
    toCenter(anchor & Direction.WEST, anchor & Direction.EAST, width);
  const y =
    slot.getY() * net.getHeight() +
    toCenter(anchor & Direction.NORTH, anchor & Direction.SOUTH, height);

  const isSpread = isPageGroup(target);
  const dx = (isSpread ? element.getAbsoluteX() : element.getX()) - net.getX() - x;
  const dy = (isSpread ? element.getAbsoluteY() : element.getY()) - net.getY() - y;
  const shiftX = getBleedShift(x, width, net.getWidth(), leftBleed, bleed.getRight());
  const shiftY = getBleedShift(y, height, net.getHeight(), bleed.getTop(), bleed.getBottom());
  return Math.min(Math.hypot(dx, dy), Math.hypot(dx - shiftX, dy - shiftY));
}

function toCenter(isAtStart: number, isAtEnd: number, size: number): number {
  return isAtStart ? size / 2 : isAtEnd ? -size / 2 : 0;
}

function getBleedShift(
  center: number,
  size: number,
  netSize: number,
  before: number,
  after: number,
): number {
  const isAt = (edge: number, netEdge: number) => withinBleedTolerance(edge - netEdge);
  return (
    ((isAt(center + size / 2, netSize) ? after : 0) - (isAt(center - size / 2, 0) ? before : 0)) / 2
  );
}
