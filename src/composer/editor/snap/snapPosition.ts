import { Point } from "@/zirca/math/Point";
import { SnapLine } from "../../composition/snap/SnapLine";

/** In pixels of the canvas: how near a moved or resized element must come to snap. */
export const SNAP_DISTANCE = 15;

/** In millimetres: lines that are as near as the chosen one within this are shown with it. */
const EQUALLY_NEAR = 0.01;

export interface PositionSnap {
  readonly shift: Point;
  readonly lines: SnapLine[];
  /** Where the element meets the lines. */
  readonly points: Point[];
}

/** Puts the nearest of the points on its line, then slides along that to the nearest crossing line. */
export function snapPosition(
  points: readonly Point[],
  lines: readonly SnapLine[],
  maxDistance: number,
): PositionSnap {
  const candidates = points
    .flatMap((point) => SnapLine.getInRange(lines, point, maxDistance, false))
    .sort((a, b) => a.distance - b.distance);
  const [best] = candidates;
  if (best === undefined) return { shift: Point.ORIGIN, lines: [], points: [] };

  const second = candidates.find(({ snapLine }) => !snapLine.isParallel(best.snapLine));
  let shift = new Point(best.diffX, best.diffY);
  if (second !== undefined) {
    const { x, y } = second.position.add(shift);
    const { dx, dy } = best.snapLine.getValue();
    shift = second.snapLine.getIntersection(x, y, dx, dy).sub(second.position);
  }

  const chosen = second === undefined ? [best] : [best, second];
  const shown = candidates.filter(({ snapLine, distance }) =>
    chosen.some(
      (other) =>
        snapLine.isParallel(other.snapLine) && Math.abs(distance - other.distance) < EQUALLY_NEAR,
    ),
  );
  return {
    shift,
    lines: shown.map(({ snapLine }) => snapLine),
    points: shown.map(({ position }) => position.add(shift)),
  };
}
