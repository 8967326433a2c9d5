/*
 * Checks the ways to make a rectangle and what its geometry does at the borders. The cases share
 * one rectangle that reaches from 10, 5 to 30, 35, and compare texts of the form "width x height,
 * then x and y". Sharing it works because operations return other rectangles and leave it as it
 * is.
 */
import { describe, expect, it } from "vitest";
import { Dimension } from "./Dimension";
import { Point } from "./Point";
import { Rectangle } from "./Rectangle";

describe("a rectangle", () => {
  const rectangle = new Rectangle(10, 5, 20, 30);

  it.each([
    ["nothing", new Rectangle(), "0x0 0 0"],
    ["another one", new Rectangle(rectangle), "20x30 10 5"],
    ["a position and a size", new Rectangle(new Point(1, 2), new Dimension(3, 4)), "3x4 1 2"],
    ["three numbers", new Rectangle(1, 2, 3), "3x0 1 2"],
    ["the size alone", new Rectangle(null, null, 3, 4), "3x4 0 0"],
    ["JSON", Rectangle.fromJSON(rectangle.toJSON()), "20x30 10 5"],
    ["JSON that lacks members", Rectangle.fromJSON({ x: 1, y: 2 }), "0x0 1 2"],
  ])("from %s", (_, made, expected) => {
    expect(made.toString()).toBe(expected);
  });

  // A plain object with the four getters is accepted, but its numbers are still checked when the
  // size is made.
  it("checks what another object says", () => {
    const other = { getX: () => 0, getY: () => 0, getWidth: () => -1, getHeight: () => 0 };
    expect(() => new Rectangle(other)).toThrow("width must be >= 0 but was -1");
  });

  // Expected are the intersection and then the union. For those that lie apart, the intersection
  // starts at 40, 40, the larger of the left and of the top edges, with its negative size cut to
  // 0.
  it.each([
    ["overlap", new Rectangle(20, 0, 20, 20), "10x15 20 5", "30x35 10 0"],
    ["lie apart", new Rectangle(40, 40, 5, 5), "0x0 40 40", "35x40 10 5"],
    ["are empty", new Rectangle(100, 100, 0, 0), "0x0 100 100", "90x95 10 5"],
  ])("intersects and joins others that %s", (_, other, intersection, union) => {
    expect(rectangle.getIntersection(other).toString()).toBe(intersection);
    expect(rectangle.getUnion(other).toString()).toBe(union);
  });

  it("contains its edges", () => {
    expect(rectangle.contains(30, 35)).toBe(true);
    expect(rectangle.contains(new Point(30.001, 35))).toBe(false);
    expect(rectangle.containsRectangle(rectangle)).toBe(true);
    // Its right edge is at 31, one beyond the 30 of the shared rectangle.
    expect(rectangle.containsRectangle(new Rectangle(10, 5, 21, 1))).toBe(false);
  });

  it("scales and trims its size, not its position", () => {
    expect(rectangle.scale(2).toString()).toBe("40x60 10 5");
    expect(rectangle.trim(15, 100).toString()).toBe("15x30 10 5");
    // With nothing to trim, the same object must come back.
    expect(rectangle.trim(100, 100)).toBe(rectangle);
    expect(() => rectangle.scale(1, -1)).toThrow("Vertical scale must be >=0 but was -1");
  });

  it("has one empty constant", () => {
    expect(Rectangle.EMPTY).toBe(Rectangle.EMPTY);
    expect(Rectangle.EMPTY.equals(new Rectangle())).toBe(true);
  });
});
