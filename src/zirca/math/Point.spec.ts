import { describe, expect, it } from "vitest";
import { ImmutableAffineTransform } from "./ImmutableAffineTransform";
import { Point } from "./Point";
import { isPointLike } from "./PointLike";
import { Rectangle } from "./Rectangle";

describe("a point", () => {
  const point = new Point(3, 4);

  it.each([
    ["nothing", new Point(), "0 0"],
    ["an object", new Point(new Rectangle(7, 8, 1, 1)), "7 8"],
    ["y alone", new Point(null, 5), "0 5"],
    ["JSON", Point.fromJSON({ x: 1.5, y: -2 }), "1.5 -2"],
    ["JSON that lacks a member", Point.fromJSON({ x: 1 }), "1 0"],
  ])("from %s", (_, made, text) => {
    expect(String(made)).toBe(text);
  });

  it("refuses NaN, also as the result of an operation", () => {
    expect(() => new Point(Number.NaN, 1)).toThrow("x is NaN");
    expect(() => point.scale(1, Number.NaN)).toThrow("y is NaN");
    expect(new Point({ getX: () => Number.NaN, getY: () => 1 }).x).toBeNaN();
  });

  it.each([
    ["add", point.add(new Point(1, 1)), [4, 5]],
    ["sub", point.sub(new Point(1, 1)), [2, 3]],
    ["scale", point.scale(2), [6, 8]],
    ["rotate, clockwise on screen", new Point(1, 0).rotate(Math.PI / 2), [0, 1]],
    ["round, halves up", new Point(2.5, -2.5).round(), [3, -2]],
    ["swap", point.swap(), [4, 3]],
  ])("%s", (_, { x, y }, [expectedX, expectedY]) => {
    expect(x).toBeCloseTo(expectedX);
    expect(y).toBeCloseTo(expectedY);
  });

  it("maps through a transform and back", () => {
    const transform = new ImmutableAffineTransform(1, 2, 3, 4, 5, 6);
    const mapped = point.transform(transform);
    expect(String(mapped)).toBe("20 28");
    expect(mapped.inverseTransform(transform).equals(point)).toBe(true);
    expect(() => point.inverseTransform(ImmutableAffineTransform.createScale(0))).toThrow(
      "Matrix determinant is 0",
    );
  });

  it("compares exactly and measures distances", () => {
    expect(new Point(0, 0).equals(new Point(-0, 0))).toBe(true);
    expect(point.equals(new Point(3, 4.0000001))).toBe(false);
    expect(Point.ORIGIN.getDistance(point)).toBe(5);
    expect(point.getDistance(3, 0)).toBe(4);
  });

  it("is told by its getters", () => {
    expect([point, new Rectangle()].every(isPointLike)).toBe(true);
    expect([null, 5, { getX: () => 0 }].some(isPointLike)).toBe(false);
  });
});
