import type { Rectangle } from "@/zirca/math/Rectangle";

export interface IntersectionInfo {
  readonly source: Rectangle;
  readonly target: Rectangle;
  readonly intersection: Rectangle;
  readonly area: number;
  /** "right" where the source reaches beyond the target's right edge. */
  readonly containedSide: "left" | "right";
}

export function getIntersectionInfo(source: Rectangle, target: Rectangle): IntersectionInfo {
  const intersection = target.getIntersection(source);
  const isBeyond = source.getX() + source.getWidth() > target.getX() + target.getWidth();
  const containedSide = isBeyond ? "right" : "left";
  return { source, target, intersection, area: intersection.getArea(), containedSide };
}

/** The area that the source covers of the target, or 0 where that is no more than the given share of it. */
export function getThresholdedIntersectionArea(
  source: Rectangle | null | undefined,
  target: Rectangle | null | undefined,
  threshold = 0.25,
): number {
  if (!source || !target) return 0;
  const { area } = getIntersectionInfo(source, target);
  return area > threshold * target.getArea() ? area : 0;
}
