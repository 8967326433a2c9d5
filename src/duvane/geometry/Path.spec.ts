/*
 * Checks paths through their public methods: text to commands and back, the area drawn, the
 * bounds, and moved or scaled copies. Where curves and arcs are concerned, the browser's own
 * Path2D built from the same text is the reference, so these tests need an environment with
 * OffscreenCanvas. A hand-made context that records points covers the drawing of arcs without
 * ellipses.
 */
import { describe, expect, it } from "vitest";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { Path } from "./Path";
import { Polygon2 } from "./Polygon2";

/**
 * Puts the edges in the order left, top, right, bottom, which the expected arrays below follow.
 */
const edgesOf = (path: Path, normalize = false) => {
  const { left, top, right, bottom } = path.getBounds(normalize);
  return [left, top, right, bottom];
};

describe("a path's text", () => {
  const triangle = new Polygon2([
    new MutableVector2(0, 0),
    new MutableVector2(1, 0),
    new MutableVector2(1, 1),
  ]);

  // Each row is checked in both directions. The size row shows the centring: 10 by 20 starts at
  // -5,-10.
  it.each([
    ["a rectangle", new Path(0, 0, 10, 20), "M0,0 h10 v20 h-10 Z"],
    ["a size", new Path(10, 20), "M-5,-10 h10 v20 h-10 Z"],
    ["nothing", new Path(), "M0,0 h0 v0 h0 Z"],
    ["a polygon", new Path(triangle), "M0,0 L1,0 L1,1 Z"],
    ["numbers of any size", new Path([{ type: "M", x: 1e-7, y: -0 }]), "M1e-7,0"],
  ])("of %s", (_, path, text) => {
    expect(path.toString()).toBe(text);
    expect(new Path(text).equals(path)).toBe(true);
  });

  it("is kept as it was given", () => {
    const text = "\n  M 0 0\n  L 1 1";
    expect(new Path(text).toJSON()).toBe(text);
    expect(new Path(text).equals(new Path("M0,0 L1,1"))).toBe(false);
  });

  // Further pairs after a move become lines, a second decimal point starts a new number, and a
  // last command short of numbers is dropped.
  it.each([
    ["M10 20 30 40", "M10,20 L30,40"],
    ["m10 20 30 40", "m10,20 l30,40"],
    ["M0,0L10-5", "M0,0 L10,-5"],
    ["M0.5.5", "M0.5,0.5"],
    ["M1e1,2", "M10,2"],
    ["M0,0 L10", "M0,0"],
    ["M0,0 Z 5", "M0,0 Z"],
    ["", ""],
  ])("%j means %j", (text, commands) => {
    // The outer path is built from the commands because one built from text would return that text
    // unchanged.
    expect(new Path(new Path(text).commands).toString()).toBe(commands);
  });

  it.each(["10,20", "X0,0", "  "])("%j is refused", (text) => {
    // For blanks alone, trimming leaves no character, so that row checks just the fixed part of
    // the message.
    expect(() => new Path(text)).toThrow(`Unknown path command: ${text.trim().charAt(0)}`);
  });
});

it.each([
  ["lines after a close", "M10,10 h30 v20 z l-5,30 L30,50 z"],
  ["smooth curves", "M10,40 C10,10 40,10 40,40 S70,70 80,40 s5,20 -20,40 Z"],
  ["smooth quadratic curves", "M10,40 Q25,5 40,40 T70,40 t10,30 L10,90 Z"],
  ["a smooth curve after a line", "M10,40 L40,40 S70,70 80,10 T10,10"],
  ["arcs of every kind", "M30,50 a20,20 0 0,1 30,0 a20,20 0 1,1 -5,9 A9,20 30 0,0 20,60 Z"],
  ["a large turned arc", "M40,30 A20,35 -50 1,0 60,40 Z"],
  ["an arc with too small radii", "M20,50 A2,4 20 0,1 80,50 Z"],
  ["an arc without a radius", "M20,50 A0,5 0 0,1 80,50 L50,90 Z"],
])("covers the area that the browser gives the same text: %s", (_, text) => {
  const context = new OffscreenCanvas(100, 100).getContext("2d")!;
  const path = new Path(text);
  context.beginPath();
  path.draw(context);

  const expected = new Path2D(text);
  // Makes the skipped band reach 0.25 to each side of the outline, narrow enough that most samples
  // still count.
  context.lineWidth = 0.5;
  let inside = 0;
  for (let x = 0.25; x < 100; x += 1.5) {
    for (let y = 0.25; y < 100; y += 1.5) {
      // Each draws its own approximation of a curve.
      if (context.isPointInStroke(expected, x, y)) continue;
      const isInside = context.isPointInPath(expected, x, y);
      expect(context.isPointInPath(x, y), `${x}, ${y}`).toBe(isInside);
      if (isInside) {
        inside++;
        // Catches bounds that are too tight, though not ones that are too wide.
        expect(path.getBounds().contains(x, y)).toBe(true);
      }
    }
  }
  // Two empty outlines would agree at every sample, so a minimum of inside points keeps the
  // comparison meaningful.
  expect(inside).toBeGreaterThan(100);
});

describe("a path's bounds", () => {
  // The curve's control points reach y = 10, but at its middle it only gets to 0.375 * 10 + 0.375
  // * 10 = 7.5, so bounds follow the curve itself. A move without a line leaves them empty, with
  // infinite edges.
  it.each([
    ["a half circle over its ends", "M0,0 A5,5 0 0,1 10,0", [0, -5, 10, 0]],
    ["a half circle under its ends", "M0,0 A5,5 0 0,0 10,0", [0, 0, 10, 5]],
    ["a curve", "M0,0 C0,10 10,10 10,0", [0, 0, 10, 7.5]],
    ["a move alone", "M0,0 Z", [Infinity, Infinity, -Infinity, -Infinity]],
  ])("of %s", (_, text, edges) => {
    edgesOf(new Path(text)).forEach((edge, index) => void expect(edge).toBeCloseTo(edges[index]));
  });

  it("are centred with a larger side of 1 when normalised", () => {
    // The larger side is 20, so everything shrinks by 1 / 20 and the width of 10 becomes 0.5, from
    // -0.25 to 0.25.
    expect(edgesOf(new Path(0, 0, 10, 20), true)).toEqual([-0.25, -0.5, 0.25, 0.5]);
    expect(edgesOf(new Path(7, 7, 0, 0), true)).toEqual([0, 0, 0, 0]);
  });
});

it("draws the normalised outline inside the transform and leaves the context's own as it was", () => {
  const context = new OffscreenCanvas(10, 10).getContext("2d")!;
  context.scale(10, 10);
  context.beginPath();
  // The square becomes -0.5 to 0.5 about the origin, and the context's scale of 10 makes that -5
  // to 5 in pixels. isPointInPath takes pixels, hence the samples at 4.9 and 5.1.
  new Path(40, 40, 20, 20).draw(context, null, true);
  expect(context.isPointInPath(4.9, 4.9)).toBe(true);
  expect(context.isPointInPath(5.1, 4.9)).toBe(false);
  expect(context.getTransform().a).toBe(10);
});

// Moving changes absolute coordinates and the opening move, even a relative one, but not later
// relative steps or arc radii. Scaling changes all of these.
it.each([
  ["M0,0 l10,0 l0,10 z", "M5,6 l10,0 l0,10 z", "M0,0 l20,0 l0,30 z"],
  ["m1,1 l2,0", "m6,7 l2,0", "m2,3 l4,0"],
  ["M0,0 H4 V5", "M5,6 H9 V11", "M0,0 H8 V15"],
  ["M0,0 A5,5 30 1,0 10,0", "M5,6 A5,5,30,1,0,15,6", "M0,0 A10,15,30,1,0,20,0"],
])("moves and scales %j", (text, moved, scaled) => {
  expect(new Path(text).translate(5, 6).toString()).toBe(moved);
  expect(new Path(text).scale(2, 3).toString()).toBe(scaled);
});

it("draws arcs as line segments where a context knows no ellipses", () => {
  const points: [number, number][] = [];
  const context = {
    moveTo: (x: number, y: number) => points.push([x, y]),
    lineTo: (x: number, y: number) => points.push([x, y]),
  };
  new Path("M0,0 A10,10 0 0,1 20,0").draw(context as never);
  expect(points.at(-1)).toEqual([expect.closeTo(20), expect.closeTo(0)]);
  // The arc's ends are 20 apart with a radius of 10, so its centre is (10,0) and each recorded
  // point must lie 10 away from it.
  for (const [x, y] of points) expect(Math.hypot(x - 10, y)).toBeCloseTo(10);
  // Tells the upper half circle from the lower one, which would pass the distance check as well.
  expect(Math.min(...points.map(([, y]) => y))).toBeCloseTo(-10);
});
