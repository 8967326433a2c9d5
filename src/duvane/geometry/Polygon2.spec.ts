/*
 * Checks polygons built mostly from a 10 by 10 square, whose results can be worked out by hand.
 * Many expectations depend on the order of the vertices: the square runs clockwise on the screen,
 * while fromDimension supplies the opposite case. Since most operations change a polygon in place,
 * the helpers build a new one for each use.
 */
import { describe, expect, it } from "vitest";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { Polygon2 } from "./Polygon2";

const square = (x = 0, y = 0) => Polygon2.fromRectangle(x, y, 10, 10);
/** Adding 0 turns -0 into 0. */
const points = (polygon: Polygon2) => polygon.map(({ x, y }) => [x + 0, y + 0]);

describe("a collision", () => {
  // The square is centred on the origin before turning, so its corners end up on the axes, about
  // 7.07 from the centre.
  const diamond = (x: number) =>
    square(-5, -5)
      .rotate(Math.PI / 4)
      .translate(x, 0);

  it.each([
    ["overlapping squares", square(), square(5, 5), true],
    ["squares that share an edge", square(), square(10, 0), false],
    ["corners whose boxes overlap", diamond(0), diamond(10).translate(0, 10), false],
    ["a square within another", square(), Polygon2.fromRectangle(4, 4, 1, 1), true],
    ["an empty polygon", square(), new Polygon2(), false],
  ])("of %s", (_, first, second, collide) => {
    expect(first.collidesWith(second)).toBe(collide);
    // Each polygon tests its own edges first, so swapping the two takes another way through the
    // code.
    expect(second.collidesWith(first)).toBe(collide);
  });

  it("leaves points on an edge outside", () => {
    expect(square().contains(5, 5)).toBe(true);
    expect(square().contains(10, 5)).toBe(false);
    expect(square().contains(new MutableVector2(15, 5))).toBe(false);
  });
});

describe("clipping", () => {
  it("keeps the polygon's own vertices", () => {
    const polygon = square();
    const corner = polygon.item(2);
    polygon.clip(square(5, 5));
    expect(points(polygon)).toEqual([
      [5, 5],
      [10, 5],
      [10, 10],
      [5, 10],
    ]);
    // The corner at (10,10) lies within the clip square, so the very same vector must survive,
    // while the cut points are new ones.
    expect(polygon.item(2)).toBe(corner);
  });

  it("needs a clip polygon that runs clockwise", () => {
    // Against the clock, the inner side of each clip edge faces away from the polygon, so nothing
    // is left. The polygon being clipped may run either way and keeps its direction, as the next
    // case shows.
    expect(square().clip(Polygon2.fromDimension(10, 10)).isEmpty()).toBe(true);
    expect(points(Polygon2.fromDimension(10, 10).clip(square()))).toEqual([
      [0, 0],
      [0, 5],
      [5, 5],
      [5, 0],
    ]);
  });
});

it("finds the nearest point of the outline, on the closing edge first", () => {
  const nearest = (x: number, y: number) =>
    square().getNearestPoint(new MutableVector2(x, y)).toJSON();
  // All four edges are 5 away. The closing edge is tried first and a later one must be strictly
  // nearer to replace it, so the left side wins.
  expect(nearest(5, 5)).toEqual([0, 5]);
  expect(nearest(5, -3)).toEqual([5, 0]);
  expect(nearest(14, 13)).toEqual([10, 10]);
});

describe("offsetting", () => {
  it.each([
    [
      "outwards",
      square().offset(1),
      [
        [-1, -1],
        [11, -1],
        [11, 11],
        [-1, 11],
      ],
    ],
    [
      "inwards",
      square().offset(-1, "round"),
      [
        [1, 1],
        [9, 1],
        [9, 9],
        [1, 9],
      ],
    ],
    [
      "a polygon against the clock",
      Polygon2.fromDimension(10, 10).offset(1),
      [
        [-4, 4],
        [4, 4],
        [4, -4],
        [-4, -4],
      ],
    ],
    [
      "with bevelled corners",
      square().offset(1, "bevel"),
      [
        [-1, 0],
        [0, -1],
        [10, -1],
        [11, 0],
        [11, 10],
        [10, 11],
        [0, 11],
        [-1, 10],
      ],
    ],
    [
      "past a doubled vertex",
      new Polygon2([new MutableVector2(), ...square()]).offset(1),
      [
        [-1, -1],
        [11, -1],
        [11, 11],
        [-1, 11],
      ],
    ],
  ])("%s", (_, polygon, expected) => {
    expect(points(polygon)).toEqual(expected);
  });

  it("rounds a corner with points on a circle about it", () => {
    // The first corner's arc takes six points, from (-1,0) to (0,-1) in five steps of 18 degrees.
    const corner = [...square().offset(1, "round").slice(0, 6)];
    for (const [index, { x, y }] of corner.entries()) {
      const angle = Math.PI * (1 + index / 10);
      expect(x).toBeCloseTo(Math.cos(angle));
      expect(y).toBeCloseTo(Math.sin(angle));
    }
  });
});

// Two segments give start, middle and end, so item 1 is the middle. From angle 0 to 90 degrees,
// the short way passes 45 and the long way -135, whose cosines differ in sign.
it("goes round an arc in either direction", () => {
  const middle = (antiClockwise: boolean) =>
    new Polygon2()
      .pushArc(
        new MutableVector2(),
        1,
        new MutableVector2(1, 0),
        new MutableVector2(0, 1),
        antiClockwise,
        2,
      )
      .item(1);
  expect(middle(false).x).toBeCloseTo(Math.SQRT1_2);
  expect(middle(true).x).toBeCloseTo(-Math.SQRT1_2);
});

it("triangulates around holes", () => {
  const hole = Polygon2.fromRectangle(2, 2, 4, 4);
  const area = square()
    .triangulate([hole])
    .map(([a, b, c]) => Math.abs((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)) / 2)
    .reduce((sum, part) => sum + part, 0);
  expect(area).toBeCloseTo(100 - 16);
});

it("refuses an index without a vertex", () => {
  expect(() => square().item(4)).toThrow("Index out of bounds: 4");
});

it("draws a closed outline, and nothing of a single vertex", () => {
  const context = new OffscreenCanvas(10, 10).getContext("2d")!;
  square().draw(context, 2);
  expect(context.isPointInPath(19, 19)).toBe(true);
  expect(context.isPointInPath(21, 19)).toBe(false);
  // Drawing begins a new path before it returns early, so the square's outline is gone too and its
  // corner at (0,0) no longer counts.
  new Polygon2(1).draw(context);
  expect(context.isPointInPath(0, 0)).toBe(false);
});
