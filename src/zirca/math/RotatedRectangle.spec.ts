/*
 * Checks rectangles that are turned about their centre: how they are made, stored, hit by points
 * and fitted into a target. Texts have the form "width x height, centre, rotation in radians".
 * Results that went through sine and cosine are rounded or compared with `toBeCloseTo`, since a
 * quarter turn is not exact in doubles.
 */
import { describe, expect, it } from "vitest";
import { UnsupportedOperationError } from "../errors";
import { Dimension } from "./Dimension";
import { Point } from "./Point";
import { Rectangle } from "./Rectangle";
import { isRotatedRectangleLike, RotatedRectangle } from "./RotatedRectangle";

const { PI } = Math;

describe("a rotated rectangle", () => {
  const plain = new Rectangle(10, 20, 40, 30);
  const turned = new RotatedRectangle(1, 2, 3, 4, 1);

  // A plain rectangle gives its corner, so 10, 20 with 40x30 has its centre at 30, 35. A rotated
  // one already gives its centre, and an explicit angle of 0 replaces its rotation.
  it.each([
    ["a plain rectangle", new RotatedRectangle(plain), "40x30 30 35 0"],
    ["a plain rectangle and an angle", new RotatedRectangle(plain, 2), "40x30 30 35 2"],
    ["a rotated one", new RotatedRectangle(turned), "3x4 1 2 1"],
    ["a rotated one and an angle", new RotatedRectangle(turned, 0), "3x4 1 2 0"],
    [
      "a centre and a size",
      new RotatedRectangle(new Point(1, 2), new Dimension(3, 4)),
      "3x4 1 2 0",
    ],
    ["numbers", new RotatedRectangle(null, 2, 3, 4), "3x4 0 2 0"],
    ["JSON that lacks members", RotatedRectangle.fromJSON({ x: 5, width: 1 }), "1x0 5 0 0"],
  ])("from %s", (_, made, expected) => {
    expect(made.toString()).toBe(expected);
  });

  // No turn and a full turn both leave the member out; `toEqual` treats a missing member like an
  // undefined one.
  it.each([
    [-PI / 2, 270],
    [0, undefined],
    [2 * PI, undefined],
    [0.5, 28.6478897565],
  ])("of %d radians is stored in degrees", (angle, rotation) => {
    const made = new RotatedRectangle(0, 0, 4, 2, angle);
    const json = JSON.parse(JSON.stringify(made));
    expect(json).toEqual({ x: 0, y: 0, width: 4, height: 2, rotation });
    expect(RotatedRectangle.fromJSON(json).getRotation()).toBeCloseTo(made.getRotation(), 10);
  });

  // The angle is normalized to just below a full turn, and rounding its degrees to 10 places makes
  // that 360. Reading must take this for 0.
  it("reads a rotation that was rounded up to a full turn as none", () => {
    const json = new RotatedRectangle(0, 0, 4, 2, -1e-15).toJSON();
    expect(json.rotation).toBe(360);
    expect(RotatedRectangle.fromJSON(json).getRotation()).toBe(0);
  });

  it("contains its border, turned with it", () => {
    const flat = new RotatedRectangle(0, 0, 4, 2);
    const upright = flat.rotate(PI / 2);
    expect([flat.contains(2, 1), flat.contains(2.001, 0)]).toEqual([true, false]);
    expect([upright.contains(0, 1.9), upright.contains(new Point(1.9, 0))]).toEqual([true, false]);
    // The order is bottom right, top right, top left, bottom left, with y growing downwards.
    expect(flat.getCorners().join()).toBe("2 1,2 -1,-2 -1,-2 1");
    expect(upright.getBoundingBox().round().toString()).toBe("2x4 -1 -2");
  });

  // The first is scaled by 0.4 to 40x20. It fills the width, so x has to be 20, while y may lie
  // between 10 and 30 and ends at 30. The second keeps its size and moves from 95 to 90, where its
  // right edge meets the target's.
  it.each([
    ["shrinks what is too large", [50, 50, 100, 50], [0, 0, 40, 40], "40x20 20 30 0"],
    ["moves what sticks out", [95, 50, 20, 20], [0, 0, 100, 100], "20x20 90 50 0"],
  ] as const)("%s to fit", (_, [x, y, width, height], target, expected) => {
    const fitted = new RotatedRectangle(x, y, width, height).fitInto(new Rectangle(...target));
    expect(fitted.toString()).toBe(expected);
  });

  it("fits turned rectangles by their bounding box", () => {
    const target = new Rectangle(0, 0, 100, 100);
    // Turned upright, it is 50 wide and 100 high and fits exactly, so it must come back as the
    // same object.
    const inside = new RotatedRectangle(50, 50, 100, 50, PI / 2);
    expect(inside.fitInto(target)).toBe(inside);
    const diamond = new RotatedRectangle(0, 0, 100, 100, PI / 4).fitInto(target);
    // The bounding box of the diamond is 100 · √2 wide, which makes the scale 1 / √2.
    expect(diamond.getWidth()).toBeCloseTo(100 / Math.SQRT2);
    expect(diamond.getX()).toBeCloseTo(50);
  });

  it("keeps centre and rotation when its size changes", () => {
    expect(turned.scale(2).toString()).toBe("6x8 1 2 1");
    expect(turned.trim(2, 9).toString()).toBe("2x4 1 2 1");
    expect(turned.trim(9, 9)).toBe(turned);
    // Equality compares the rotation bit for bit, so a derived rectangle must not have it
    // recalculated.
    expect(turned.translate(0, 0).equals(turned)).toBe(true);
    // Unlike with a plain rectangle, it is the size that complains and not the scale.
    expect(() => turned.scale(-1)).toThrow("width must be >= 0 but was -3");
  });

  it("is no plain rectangle", () => {
    const flat = new RotatedRectangle(0, 0, 4, 2);
    expect(flat.equals(new Rectangle(0, 0, 4, 2))).toBe(false);
    // Must hold in both directions, although the numbers of the plain rectangle are all equal.
    expect(new Rectangle(0, 0, 4, 2).equals(flat)).toBe(false);
    expect([flat, plain, new Point(), null].map(isRotatedRectangleLike)).toEqual([
      true,
      false,
      false,
      false,
    ]);
    expect(() => flat.getUnion()).toThrow(UnsupportedOperationError);
  });
});

it("a bar that is turned by 30° clockwise reaches down on its right", () => {
  const bar = new RotatedRectangle(0, 0, 100, 10, PI / 6);
  // With y growing downwards, 35, 20 lies almost on the bar's middle line, since 35 · tan 30° is
  // about 20.2. The mirrored point is far off.
  expect([bar.contains(35, 20), bar.contains(35, -20)]).toEqual([true, false]);
});
