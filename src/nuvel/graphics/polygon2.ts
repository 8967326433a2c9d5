import { register } from "../core/registry";
import { Bounds2 } from "./bounds2";
import { Line2 } from "./line2";
import type { Matrix3 } from "./matrix3";
import { Vector2 } from "./vector2";

/** The vertices of a closed outline. Rectangles begin top left and go clockwise on the screen. */
export class Polygon2 extends Array<Vector2> {
  static {
    register(this, "nuvel.graphics.Polygon2");
  }

  /** `map`, `filter` and the like give plain lists. */
  static override get [Symbol.species](): ArrayConstructor {
    return Array;
  }

  /** A rectangle around the origin. */
  static fromDimension(width: number, height: number): Polygon2 {
    return new Polygon2().setRectangle(-width / 2, -height / 2, width, height);
  }

  pushAll(vertices: Iterable<Vector2>): this {
    for (const vertex of vertices) {
      this.push(vertex);
    }
    return this;
  }

  /** Keeps the first vertices and fills up with new ones. */
  setLength(length: number): this {
    while (this.length < length) {
      this.push(new Vector2());
    }
    this.length = length;
    return this;
  }

  setRectangle(x: number, y: number, width: number, height: number): this {
    this.setLength(4);
    this[0].set(x, y);
    this[1].set(x + width, y);
    this[2].set(x + width, y + height);
    this[3].set(x, y + height);
    return this;
  }

  /** Writes the vertices into those of the target and returns the target. */
  copy(target = new Polygon2()): Polygon2 {
    target.setLength(this.length);
    for (let i = 0; i < this.length; i++) {
      this[i].copy(target[i]);
    }
    return target;
  }

  transform(matrix: Matrix3): this {
    for (const vertex of this) {
      vertex.transform(matrix);
    }
    return this;
  }

  translate(x: number, y: number): this {
    for (const vertex of this) {
      vertex.translate(x, y);
    }
    return this;
  }

  rotate(angle: number): this {
    for (const vertex of this) {
      vertex.rotate(angle);
    }
    return this;
  }

  /** Moves the centre to the origin. */
  center(): this {
    const { x, y } = this.getCenter();
    return this.translate(-x, -y);
  }

  /** The mean of the vertices, which lies inside every convex polygon. */
  getCenter(target = new Vector2()): Vector2 {
    target.reset();
    for (const vertex of this) {
      target.add(vertex);
    }
    return this.length > 0 ? target.scale(1 / this.length) : target;
  }

  getBounds(target = new Bounds2()): Bounds2 {
    target.reset();
    for (const { x, y } of this) {
      target.update(x, y);
    }
    return target;
  }

  /** Whether two convex polygons share a point. */
  collidesWith(other: Polygon2): boolean {
    return (
      this.length > 0 &&
      other.length > 0 &&
      !hasGap(this, this, other) &&
      !hasGap(other, this, other)
    );
  }

  /** The point of the outline nearest to the given one, written into the target. */
  getNearestPoint(point: Vector2, target = new Vector2()): Vector2 {
    const side = new Line2();
    const candidate = new Vector2();
    let best = Number.POSITIVE_INFINITY;
    for (let i = 0; i < this.length; i++) {
      side.set(this[i], this[(i + 1) % this.length]).getNearestPoint(point, candidate);
      const distance = Vector2.getSquaredDistance(point, candidate);
      if (distance < best) {
        best = distance;
        candidate.copy(target);
      }
    }
    return target;
  }

  /** Keeps what lies inside the convex clip polygon; nothing left means no vertices. */
  clip(clip: Polygon2): this {
    for (let i = 0; i < clip.length && this.length > 0; i++) {
      this.clipSide(clip[i], clip[(i + 1) % clip.length]);
    }
    return this;
  }

  private clipSide(from: Vector2, to: Vector2): void {
    const vertices = this.slice();
    this.length = 0;
    let previous = vertices[vertices.length - 1];
    let wasInside = isInside(previous, from, to);
    for (const vertex of vertices) {
      const inside = isInside(vertex, from, to);
      if (inside !== wasInside) {
        this.push(intersect(from, to, previous, vertex));
      }
      if (inside) {
        this.push(vertex);
      }
      previous = vertex;
      wasInside = inside;
    }
  }

  /** Adds the outline to the context's path; traced in reverse inside another one it is a hole. */
  draw(context: CanvasRenderingContext2D, scale = 1, reverse = false): void {
    for (let i = 0; i < this.length; i++) {
      const { x, y } = this[reverse ? this.length - 1 - i : i];
      if (i === 0) {
        context.moveTo(x * scale, y * scale);
      } else {
        context.lineTo(x * scale, y * scale);
      }
    }
    if (this.length > 0) {
      context.closePath();
    }
  }
}

/** Whether a line along one of the polygon's sides has `a` on one side and `b` on the other. */
function hasGap(sides: Polygon2, a: Polygon2, b: Polygon2): boolean {
  for (let i = 0; i < sides.length; i++) {
    const from = sides[i];
    const to = sides[(i + 1) % sides.length];
    const normalX = from.y - to.y;
    const normalY = to.x - from.x;
    let [minA, maxA, minB, maxB] = [Infinity, -Infinity, Infinity, -Infinity];
    for (const { x, y } of a) {
      const distance = x * normalX + y * normalY;
      minA = Math.min(minA, distance);
      maxA = Math.max(maxA, distance);
    }
    for (const { x, y } of b) {
      const distance = x * normalX + y * normalY;
      minB = Math.min(minB, distance);
      maxB = Math.max(maxB, distance);
    }
    if (maxA < minB || maxB < minA) {
      return true;
    }
  }
  return false;
}

/** Rounded to 1/100000, so that a vertex that should lie on the side doesn't count as inside by chance. */
function isInside(point: Vector2, from: Vector2, to: Vector2): boolean {
  const right = (to.x - from.x) * (point.y - from.y);
  const left = (to.y - from.y) * (point.x - from.x);
  return Math.round(right * 100000) > Math.round(left * 100000);
}

function intersect(a: Vector2, b: Vector2, c: Vector2, d: Vector2): Vector2 {
  const dx1 = a.x - b.x;
  const dy1 = a.y - b.y;
  const dx2 = c.x - d.x;
  const dy2 = c.y - d.y;
  const n1 = a.x * b.y - a.y * b.x;
  const n2 = c.x * d.y - c.y * d.x;
  const determinant = dx1 * dy2 - dy1 * dx2;
  return new Vector2((n1 * dx2 - n2 * dx1) / determinant, (n1 * dy2 - n2 * dy1) / determinant);
}
