import { IllegalArgumentError } from "@/zirca/errors";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { Direction } from "@/zirca/math/Direction";
import { Point } from "@/zirca/math/Point";
import type { PageElement } from "../../composition/PageElement";
import type { SnapLine } from "../../composition/snap/SnapLine";
import { SingleSize, SnapSize } from "../../composition/snap/SnapSize";

/** From the centre of a box to the side or corner in the direction, before the box is turned. */
export function getReach(size: DimensionLike, direction: Direction): Point {
  const getSign = (back: Direction, forth: Direction) =>
    Math.sign(direction & forth) - Math.sign(direction & back);
  return new Point(
    (getSign(Direction.WEST, Direction.EAST) * size.getWidth()) / 2,
    (getSign(Direction.NORTH, Direction.SOUTH) * size.getHeight()) / 2,
  );
}

/** Adds the sizes at which the side or corner that is dragged would touch one of the lines. */
export function convertSnapLinesToSizes(
  lines: readonly SnapLine[],
  element: PageElement,
  direction: Direction,
  sizes: SnapSize[] = [],
): SnapSize[] {
  if (direction === Direction.CENTER)
    throw new IllegalArgumentError(`Not a corner direction: ${direction}`);
  const center = element.getPosition();
  const getTurnedReach = (towards: Direction) =>
    getReach(element, towards).rotate(element.getRotation());
  const reach = getTurnedReach(direction);
  const reachLength = Math.hypot(reach.x, reach.y);

  // A corner moves along the diagonal; a side moves its two ends, which start at the fixed side.
  const isCorner = Direction.isCorner(direction);
  const starts = isCorner
    ? [center]
    : [-2, 2].map((steps) =>
        center.sub(reach).add(getTurnedReach(Direction.rotate(direction, steps))),
      );

  for (const start of starts) {
    for (const line of lines) {
      if (line.getValue().isParallel(reach)) continue;
      const point = line.getIntersection(start.x, start.y, reach.x, reach.y);
      const way = point.sub(start);
      const reaches = (way.x * reach.x + way.y * reach.y) / reachLength ** 2;
      if (!(reaches > 0)) continue;
      const factor = (isCorner ? reaches + 1 : reaches) / 2;
      if (Direction.isHorizontal(direction))
        addSize(sizes, new SingleSize(factor * element.getWidth(), true), line, point);
      if (Direction.isVertical(direction))
        addSize(sizes, new SingleSize(factor * element.getHeight(), false), line, point);
    }
  }
  return sizes;
}

function addSize(sizes: SnapSize[], size: SingleSize, line: SnapLine, point: Point): void {
  const listed = sizes.find((candidate) => candidate.isDuplicateOfValue(size));
  if (listed) listed.appendSnapLine(line, point);
  else sizes.push(new SnapSize(size).appendSnapLine(line, point));
}
