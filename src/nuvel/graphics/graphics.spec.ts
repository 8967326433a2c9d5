import { describe, expect, it } from "vitest";
import { Dimension } from "../core/geometry";
import { Direction } from "../core/geometry/direction";
import { Bounds2 } from "./bounds2";
import { Box2 } from "./box2";
import { Line2 } from "./line2";
import { Matrix3 } from "./matrix3";
import { Polygon2 } from "./polygon2";
import { Vector2 } from "./vector2";

const rectangle = (x: number, y: number, width: number, height: number) =>
  new Polygon2().setRectangle(x, y, width, height);
const line = (x1: number, y1: number, x2: number, y2: number) =>
  new Line2(new Vector2(x1, y1), new Vector2(x2, y2));
const edges = (bounds: Bounds2) => [
  bounds.getLeft(),
  bounds.getTop(),
  bounds.getRight(),
  bounds.getBottom(),
];

it("a matrix moves points as the canvas's own does", () => {
  const context = new OffscreenCanvas(1, 1).getContext("2d") as unknown as CanvasRenderingContext2D;
  const matrix = new Matrix3().translate(30, 20).rotate(0.7).scale(2, -3);
  context.translate(30, 20);
  context.rotate(0.7);
  context.scale(2, -3);
  const expected = context.getTransform().transformPoint({ x: 5, y: 7 });
  const point = new Vector2(5, 7).transform(matrix);
  expect(point.x).toBeCloseTo(expected.x);
  expect(point.y).toBeCloseTo(expected.y);

  const back = point.transform(matrix.copy().invert());
  expect(back.x).toBeCloseTo(5);
  expect(back.y).toBeCloseTo(7);

  context.resetTransform();
  matrix.applyToCanvas(context);
  const applied = new Vector2(5, 7).transform(new Matrix3().setFromCanvas(context));
  expect(applied.x).toBeCloseTo(expected.x);
  expect(applied.y).toBeCloseTo(expected.y);
});

it("the angle between two vectors turns the one into the other", () => {
  const from = new Vector2(1, 0);
  const turned = from.copy().rotate(from.getAngle(new Vector2(0, 5)));
  expect(turned.x).toBeCloseTo(0);
  expect(turned.y).toBeCloseTo(1);
  expect(new Vector2(0, 2).getAngle()).toBe(0);
  expect(new Vector2(2, 0).getAngle()).toBeCloseTo(Math.PI / 2);
});

describe("lines", () => {
  it.each([
    ["crossing", line(0, 0, 10, 10), line(0, 10, 10, 0), [5, 5], [5, 5]],
    ["level and upright", line(0, 5, 10, 5), line(10, 0, 10, 10), [10, 5], [10, 5]],
    ["crossing when extended", line(0, 0, 4, 4), line(0, 10, 10, 0), null, [5, 5]],
    ["parallel", line(0, 0, 10, 10), line(0, 1, 10, 11), null, null],
  ])("%s", (_, a, b, segments, infinite) => {
    const crossing = a.collidesWith(b);
    expect(crossing && [crossing.x, crossing.y]).toEqual(segments);
    const extended = a.collidesWith(b, true);
    expect(extended && [extended.x, extended.y]).toEqual(infinite);
  });

  it.each([
    ["beside the segment", [3, 5], [3, 0]],
    ["before its start", [-20, 5], [0, 0]],
    ["past its end", [11, -5], [10, 0]],
  ])("nearest to a point %s", (_, [x, y], nearest) => {
    const point = line(0, 0, 10, 0).getNearestPoint(new Vector2(x, y));
    expect([point.x, point.y]).toEqual(nearest);
  });
});

describe("a polygon", () => {
  it("clipped against a convex one keeps what lies inside", () => {
    const inner = rectangle(2, 2, 3, 3);
    expect(inner.copy().clip(rectangle(0, 0, 10, 10))).toEqual(inner);
    expect(rectangle(20, 0, 5, 5).clip(rectangle(0, 0, 10, 10))).toHaveLength(0);
    expect(
      edges(
        rectangle(-4, 4, 10, 20)
          .clip(rectangle(1, 0, 10, 10))
          .getBounds(),
      ),
    ).toEqual([1, 4, 6, 10]);
    const corners = Polygon2.fromDimension(10, 10)
      .rotate(Math.PI / 4)
      .clip(Polygon2.fromDimension(10, 10));
    expect(corners).toHaveLength(8);
  });

  it("meets another only where they really overlap", () => {
    const turned = Polygon2.fromDimension(10, 10).rotate(Math.PI / 4);
    expect(turned.collidesWith(rectangle(3, 3, 10, 10))).toBe(true);
    expect(turned.collidesWith(rectangle(4, 4, 10, 10))).toBe(false);
    const nearest = turned.getNearestPoint(new Vector2(4, 4));
    expect([nearest.x, nearest.y]).toEqual([
      expect.closeTo(Math.SQRT1_2 * 5),
      expect.closeTo(Math.SQRT1_2 * 5),
    ]);
  });
});

describe("a box", () => {
  it("keeps the anchored side in place while it grows", () => {
    const box = new Box2(0, 0, 100, 50, Math.PI / 2).resizeTo(120, 50, Direction.WEST);
    expect([box.x, box.y]).toEqual([expect.closeTo(0), 10]);
    const before = new Box2(7, 9, 100, 50, 0.4);
    const after = before.copy().resizeBy(-10, 20, Direction.SOUTH_EAST);
    expect(after.toPolygon()[2].x).toBeCloseTo(before.toPolygon()[2].x);
    expect(after.toPolygon()[2].y).toBeCloseTo(before.toPolygon()[2].y);
  });

  it.each([
    ["inside stays", new Box2(50, 50, 20, 20), [40, 40, 60, 60]],
    ["sticking out is moved", new Box2(-5, 95, 20, 20), [0, 80, 20, 100]],
    ["too large is shrunk first", new Box2(50, 50, 400, 200), [0, 25, 100, 75]],
  ])("%s", (_, box, expected) => {
    expect(edges(box.copy().constrain(new Dimension(100, 100)).getBounds())).toEqual(expected);
    expect(edges(box.constrain(new Bounds2(0, 0, 100, 100)).getBounds())).toEqual(expected);
  });
});
