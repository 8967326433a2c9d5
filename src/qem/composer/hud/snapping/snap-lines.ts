import { getGrowth } from "../anchors";

type Vector = nuvel.graphics.Vector2;

const { Vector2 } = nuvel.graphics;

/** A line through the view, in millimetres. */
export class SnapLine {
  constructor(
    private readonly orientation: nuvel.Orientation,
    private readonly position: number,
    /** Print dots in a metre. */
    private readonly resolution: number,
  ) {}

  isVertical(): boolean {
    return this.orientation === nuvel.Orientation.VERTICAL;
  }

  getPosition(): number {
    return this.position;
  }

  /** The way from the point to the line. */
  getDistance(point: Vector): number {
    return this.position - (this.isVertical() ? point.x : point.y);
  }

  /** Whether a point lies on it, to within a print dot. Collects where. */
  checkHit(points: readonly Vector[], hits?: Vector[]): boolean {
    let isHit = false;
    for (const point of points) {
      if (Math.round((Math.abs(this.getDistance(point)) * this.resolution) / 1000) > 1) continue;
      isHit = true;
      hits?.push(
        this.isVertical()
          ? new Vector2(this.position, point.y)
          : new Vector2(point.x, this.position),
      );
    }
    return isHit;
  }
}

/** The corner of an outline at the given sides, which are −1 or 1. */
const getCorner = (outline: readonly Vector[], x: number, y: number) =>
  outline[y < 0 ? Number(x > 0) : 2 + Number(x < 0)];

/** What a gesture snaps to. The lines are tried in the order in which they were added. */
export class SnapLines {
  private readonly lines: SnapLine[] = [];

  constructor(private readonly resolution: number) {}

  add(orientation: nuvel.Orientation, position: number): void {
    const line = new SnapLine(orientation, position, this.resolution);
    const isKnown = this.lines.some(
      (known) => known.isVertical() === line.isVertical() && known.getPosition() === position,
    );
    if (!isKnown) this.lines.push(line);
  }

  size(): number {
    return this.lines.length;
  }

  get(index: number): SnapLine {
    return this.lines[index];
  }

  /** On each axis the shortest move that brings a point onto a line. */
  snapPoints(points: readonly Vector[], distance: number): Vector | null {
    let [x, y] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
    for (const line of this.lines) {
      for (const point of points) {
        const way = line.getDistance(point);
        if (Math.abs(way) > distance) continue;
        if (line.isVertical()) x = Math.abs(way) < Math.abs(x) ? way : x;
        else y = Math.abs(way) < Math.abs(y) ? way : y;
      }
    }
    const [hasX, hasY] = [Number.isFinite(x), Number.isFinite(y)];
    return hasX || hasY ? new Vector2(hasX ? x : 0, hasY ? y : 0) : null;
  }

  /** The way from the end, along the line from the start, to the first snap line in reach. */
  snapLine(start: Vector, end: Vector, distance: number): Vector | null {
    const [dx, dy] = [end.x - start.x, end.y - start.y];
    for (const line of this.lines) {
      const across = line.isVertical() ? dx : dy;
      if (Math.abs(across) < 1e-9) continue;
      const share = line.getDistance(end) / across;
      if (Math.abs(share) * Math.hypot(dx, dy) <= distance)
        return new Vector2(dx * share, dy * share);
    }
    return null;
  }

  /** Snaps the corner that a side or diagonal leads to. Returns the change of width and height. */
  private snapCorner(
    start: Vector,
    end: Vector,
    anchor: nuvel.Direction,
    rotation: number,
    distance: number,
  ): Vector | null {
    const [x, y] = getGrowth(anchor);
    const way = this.snapLine(start, end, distance)?.rotate(-rotation);
    return way?.set(way.x * x, way.y * y) ?? null;
  }

  /** The outline is the resized one, in view coordinates; the anchor is the edge that stays. */
  snapEdgeResize(
    outline: readonly Vector[],
    anchor: nuvel.Direction,
    rotation: number,
    distance: number,
  ): Vector | null {
    if (!nuvel.Direction.isEdge(anchor)) return null;
    const [x, y] = getGrowth(anchor);
    const snapSide = (side: number) =>
      this.snapCorner(
        getCorner(outline, -x || side, -y || side),
        getCorner(outline, x || side, y || side),
        anchor,
        rotation,
        distance,
      );
    return snapSide(-1) ?? snapSide(1);
  }

  snapCornerResize(
    outline: readonly Vector[],
    anchor: nuvel.Direction,
    aspectRatio: number,
    rotation: number,
    distance: number,
  ): Vector | null {
    if (!nuvel.Direction.isCorner(anchor)) return null;
    const [x, y] = getGrowth(anchor);
    const snapTo = (endX: number, endY: number) =>
      this.snapCorner(
        getCorner(outline, -x, -y),
        getCorner(outline, endX, endY),
        anchor,
        rotation,
        distance,
      );
    const diagonal = snapTo(x, y);
    if (diagonal) return diagonal;
    const height = snapTo(-x, y);
    if (height) return height.set(height.y * aspectRatio, height.y);
    const width = snapTo(x, -y);
    return width?.set(width.x, width.x / aspectRatio) ?? null;
  }
}
