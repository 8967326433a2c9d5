import earcut from "earcut";
import { IllegalArgumentError } from "@/zirca/errors";
import { lazy } from "@/zirca/lazy";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import type { RectangleLike } from "@/zirca/math/RectangleLike";
import type { Components } from "@/zirca/math/Vector2";
import { Bounds2 } from "./Bounds2";
import { clipAtEdge } from "./clipAtEdge";
import { Line2 } from "./Line2";
import { offsetPolygon, type PolygonJoin } from "./offsetPolygon";

/**
 * A closed outline of vertices, changed in place. It holds the vectors that it is given.
 *
 * Clipping, offsetting and points on an edge depend on the order of the vertices: a rectangle runs
 * clockwise on the screen from its top left corner, except one made by `fromDimension`.
 */
export class Polygon2 implements Iterable<MutableVector2> {
  @lazy(() => new Polygon2(1))
  private static readonly point: Polygon2;

  @lazy(() => new Line2())
  private static readonly edge: Line2;

  @lazy(() => new MutableVector2())
  private static readonly candidate: MutableVector2;

  @lazy(() => new Bounds2())
  private static readonly bounds: Bounds2;

  @lazy(() => new Bounds2())
  private static readonly otherBounds: Bounds2;

  private vertices: MutableVector2[];

  /** Of the given vertices, or of as many at the origin. */
  constructor(vertices: Iterable<MutableVector2> | number = 0) {
    this.vertices = typeof vertices === "number" ? [] : [...vertices];
    if (typeof vertices === "number") this.setLength(vertices);
  }

  static fromRectangle(rectangle: RectangleLike): Polygon2;
  static fromRectangle(x: number, y: number, width: number, height: number): Polygon2;
  static fromRectangle(
    first: RectangleLike | number,
    y?: number,
    width?: number,
    height?: number,
  ): Polygon2 {
    const polygon = new Polygon2();
    return typeof first === "number"
      ? polygon.setRectangle(first, y!, width!, height!)
      : polygon.setRectangle(first);
  }

  /** Centred on the origin. Runs against the clock, unlike every other rectangle. */
  static fromDimension(dimension: DimensionLike): Polygon2;
  static fromDimension(width: number, height: number): Polygon2;
  static fromDimension(first: DimensionLike | number, second?: number): Polygon2 {
    const x = (typeof first === "number" ? first : first.getWidth()) / 2;
    const y = (typeof first === "number" ? second! : first.getHeight()) / 2;
    return new Polygon2([
      new MutableVector2(-x, y),
      new MutableVector2(x, y),
      new MutableVector2(x, -y),
      new MutableVector2(-x, -y),
    ]);
  }

  setRectangle(rectangle: RectangleLike): this;
  setRectangle(x: number, y: number, width: number, height: number): this;
  setRectangle(
    first: RectangleLike | number,
    second?: number,
    width?: number,
    height?: number,
  ): this {
    const left = typeof first === "number" ? first : first.getX();
    const top = typeof first === "number" ? second! : first.getY();
    const right = left + (typeof first === "number" ? width! : first.getWidth());
    const bottom = top + (typeof first === "number" ? height! : first.getHeight());
    this.setLength(4);
    this.vertices[0].set(left, top);
    this.vertices[1].set(right, top);
    this.vertices[2].set(right, bottom);
    this.vertices[3].set(left, bottom);
    return this;
  }

  get length(): number {
    return this.vertices.length;
  }

  isEmpty(): boolean {
    return this.vertices.length === 0;
  }

  item(index: number): MutableVector2 {
    const vertex = this.vertices[index];
    if (vertex === undefined) throw new IllegalArgumentError(`Index out of bounds: ${index}`);
    return vertex;
  }

  [Symbol.iterator](): IterableIterator<MutableVector2> {
    return this.vertices.values();
  }

  map<T>(mapper: (vertex: MutableVector2, index: number, polygon: this) => T): T[] {
    return this.vertices.map((vertex, index) => mapper(vertex, index, this));
  }

  /** The closing edge is included. The edges hold the polygon's own vertices. */
  getEdges(): Line2[] {
    const { vertices } = this;
    return vertices.map(
      (start, index) => new Line2(start, vertices[(index + 1) % vertices.length]),
    );
  }

  push(vertex: MutableVector2): this {
    this.vertices.push(vertex);
    return this;
  }

  pushAll(vertices: Iterable<MutableVector2>): this {
    for (const vertex of vertices) this.vertices.push(vertex);
    return this;
  }

  /** Follows a circle from `start` to `end` in `segments` lines; equal ends make a full turn. */
  pushArc(
    center: Components,
    radius: number,
    start: MutableVector2,
    end: MutableVector2,
    antiClockwise = false,
    segments = 5,
  ): this {
    const startAngle = getAngle(center, start);
    const endAngle = getAngle(center, end);
    const span = startAngle - endAngle + (startAngle > endAngle ? 0 : 2 * Math.PI);
    const step = (antiClockwise ? -span : 2 * Math.PI - span) / segments;

    this.push(start);
    for (let i = 1; i < segments; i++) {
      const angle = startAngle + i * step;
      this.push(
        new MutableVector2(
          center.x + radius * Math.cos(angle),
          center.y + radius * Math.sin(angle),
        ),
      );
    }
    return this.push(end);
  }

  clear(): this {
    this.vertices.length = 0;
    return this;
  }

  /** Cuts vertices from the end, or appends new ones at the origin. */
  setLength(length: number): this {
    if (this.vertices.length > length) this.vertices.length = length;
    while (this.vertices.length < length) this.vertices.push(new MutableVector2());
    return this;
  }

  /** Copies the coordinates into the polygon's own vertices. */
  set(other: Polygon2): this {
    this.setLength(other.length);
    for (let i = 0; i < this.vertices.length; i++) this.vertices[i].set(other.vertices[i]);
    return this;
  }

  /** Shares its vertices with the polygon, as `reverse` does. */
  slice(start?: number, end?: number): Polygon2 {
    return new Polygon2(this.vertices.slice(start, end));
  }

  reverse(): Polygon2 {
    return new Polygon2(this.vertices.toReversed());
  }

  clone(): Polygon2 {
    return new Polygon2(this.vertices.map((vertex) => vertex.clone()));
  }

  transform(transform: AffineTransform): this {
    for (const vertex of this.vertices) vertex.transform(transform);
    return this;
  }

  translate(x: number, y: number): this {
    for (const vertex of this.vertices) vertex.translate(x, y);
    return this;
  }

  /** About the origin. */
  scale(sx: number, sy = sx): this {
    for (const vertex of this.vertices) vertex.scale(sx, sy);
    return this;
  }

  rotate(angle: number, centerX = 0, centerY = 0): this {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    for (const vertex of this.vertices) {
      const x = vertex.x - centerX;
      const y = vertex.y - centerY;
      vertex.set(centerX + x * cos - y * sin, centerY + x * sin + y * cos);
    }
    return this;
  }

  /** Moves the centre of the bounding box to the origin. */
  center(): this {
    const bounds = this.getBounds(Polygon2.bounds);
    return this.translate(-bounds.getCenterX(), -bounds.getCenterY());
  }

  getBounds(result = new Bounds2()): Bounds2 {
    result.reset();
    for (const vertex of this.vertices) result.update(vertex.x, vertex.y);
    return result;
  }

  /** The centre of the bounding box, not the centroid. */
  getCenter(result?: MutableVector2): MutableVector2 {
    return this.getBounds(Polygon2.bounds).getCenter(result);
  }

  /** Of points equally near, the one on the closing edge wins, then the one on the earlier edge. */
  getNearestPoint(point: Components, result = new MutableVector2()): MutableVector2 {
    const edge = Polygon2.edge;
    const candidate = Polygon2.candidate;
    const { vertices } = this;
    // The result may be the point itself.
    const { x, y } = point;
    let nearest = Number.MAX_VALUE;
    for (let i = 0; i < vertices.length; i++) {
      edge.set(vertices[i === 0 ? vertices.length - 1 : i - 1], vertices[i]);
      candidate.set(x, y);
      edge.getNearestPoint(candidate, candidate);
      const distance = candidate.getSquaredDistance(x, y);
      if (distance < nearest) {
        nearest = distance;
        result.set(candidate);
      }
    }
    return result;
  }

  /** Exact for convex polygons only. */
  contains(x: number, y: number): boolean;
  contains(point: Components): boolean;
  contains(first: number | Components, y?: number): boolean {
    const point = Polygon2.point;
    if (typeof first === "number") point.vertices[0].set(first, y!);
    else point.vertices[0].set(first);
    return this.collidesWith(point);
  }

  /** Exact for convex polygons only. */
  collidesWith(other: Polygon2): boolean {
    const bounds = this.getBounds(Polygon2.bounds);
    if (!bounds.collidesWith(other.getBounds(Polygon2.otherBounds))) return false;

    for (let i = 0; i < this.vertices.length; i++) {
      if (this.isSeparationAxis(other, i)) return false;
    }
    if (other.vertices.length > 2) {
      for (let i = 0; i < other.vertices.length; i++) {
        if (other.isSeparationAxis(this, i)) return false;
      }
    }
    return true;
  }

  /**
   * Whether the edge that starts at the vertex has all of `other` on its far side. For a polygon
   * that runs clockwise on the screen, a point exactly on the edge's line is on the far side.
   */
  isSeparationAxis(other: Polygon2, faceIndex: number): boolean {
    const { vertices } = this;
    const base = vertices[faceIndex];
    const endIndex = (faceIndex + 1) % vertices.length;
    const end = vertices[endIndex];
    const inner = vertices[(endIndex + 1) % vertices.length];
    const normalX = base.y - end.y;
    const normalY = end.x - base.x;

    const side = (inner.x - base.x) * normalX + (inner.y - base.y) * normalY > 0;
    for (const vertex of other.vertices) {
      const otherSide = (vertex.x - base.x) * normalX + (vertex.y - base.y) * normalY > 0;
      if (otherSide === side) return false;
    }
    return true;
  }

  /** Cuts the polygon down to what lies within a convex one that runs clockwise on the screen. */
  clip(clipPolygon: Polygon2): this {
    let start = clipPolygon.vertices.at(-1);
    for (const end of clipPolygon.vertices) {
      this.vertices = clipAtEdge(this.vertices, start!, end);
      start = end;
    }
    return this;
  }

  /** A new polygon whose edges lie `distance` away, outwards when this one runs clockwise. */
  offset(distance: number, join: PolygonJoin = "miter"): Polygon2 {
    return offsetPolygon(this, distance, join);
  }

  /** Triangles that share the vertices of the polygon and its holes. */
  triangulate(holes: readonly Polygon2[] = []): Polygon2[] {
    const vertices = [...this.vertices];
    const holeIndexes = holes.map((hole) => {
      const index = vertices.length;
      vertices.push(...hole);
      return index;
    });

    const corners = earcut(
      vertices.flatMap(({ x, y }) => [x, y]),
      holeIndexes,
    );
    return Array.from({ length: corners.length / 3 }, (_, index) => {
      const [a, b, c] = corners.slice(3 * index, 3 * index + 3);
      return new Polygon2([vertices[a], vertices[b], vertices[c]]);
    });
  }

  /** Makes the outline the context's current path, to be filled or stroked by the caller. */
  draw(context: CanvasPath & { beginPath(): void }, zoom = 1, invert = false): this {
    const { vertices } = this;
    const { length } = vertices;
    context.beginPath();
    if (length < 2) return this;

    context.moveTo(vertices[0].x * zoom, vertices[0].y * zoom);
    for (let i = 1; i < length; i++) {
      const vertex = vertices[invert ? length - i : i];
      context.lineTo(vertex.x * zoom, vertex.y * zoom);
    }
    context.closePath();
    return this;
  }
}

/** In [0, 2π), turning clockwise on the screen. */
function getAngle(center: Components, point: Components): number {
  const angle = Math.atan2(point.y - center.y, point.x - center.x);
  return angle < 0 ? angle + 2 * Math.PI : angle;
}
