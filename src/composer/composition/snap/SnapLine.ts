import { Point } from "@/zirca/math/Point";
import { SnapProperty } from "./SnapProperty";
import type { UnboundedLine } from "./UnboundedLine";

/** In millimetres: how far inside the trim line gestures find lines for a margin. */
export const DEFAULT_SNAP_LINE_PAGE_MARGIN = 5;

const DUPLICATE_DISTANCE = 0.01;

/** A point or a vector. */
interface Position {
  readonly x: number;
  readonly y: number;
}

type PositionArgs = [position: Position] | [x: number, y?: number];

export interface SnapLineInRange {
  readonly snapLine: SnapLine;
  readonly position: Point;
  readonly distance: number;
  /** The shift that puts the position on the line. */
  readonly diffX: number;
  readonly diffY: number;
}

/** A line to which positions snap. */
export class SnapLine extends SnapProperty<UnboundedLine, Position> {
  /** The lines that are nearer than the maximum; sorted, the nearest first. */
  static getInRange(
    lines: readonly SnapLine[],
    { x, y }: Position,
    maxDistance: number,
    sort = true,
  ): SnapLineInRange[] {
    const position = new Point(x, y);
    const found: SnapLineInRange[] = [];
    for (const snapLine of lines) {
      const foot = snapLine.value.getClosestPointTo(x, y);
      const distance = foot.getDistance(x, y);
      if (distance < maxDistance) {
        found.push({ snapLine, position, distance, diffX: foot.x - x, diffY: foot.y - y });
      }
    }
    return sort ? found.sort((a, b) => a.distance - b.distance) : found;
  }

  getSnapDistance({ x, y }: Position): number {
    return this.value.getDistanceToPoint(x, y);
  }

  isDuplicateOfValue(line: UnboundedLine): boolean {
    return this.value.getMaxDistance(line) < DUPLICATE_DISTANCE;
  }

  isParallel(other: SnapLine): boolean {
    return this.value.isParallel(other.value);
  }

  getMaxDistance(other: SnapLine): number {
    return this.value.getMaxDistance(other.value);
  }

  getDistanceToPoint(...args: PositionArgs): number {
    return this.value.getDistanceToPoint(...toCoordinates(...args));
  }

  getClosestPointTo(...args: PositionArgs): Point {
    return this.value.getClosestPointTo(...toCoordinates(...args));
  }

  getIntersection(x: number, y: number, dx: number, dy: number): Point {
    return this.value.getIntersection(x, y, dx, dy);
  }
}

function toCoordinates(...[first, y = 0]: PositionArgs): [x: number, y: number] {
  return typeof first === "number" ? [first, y] : [first.x, first.y];
}
