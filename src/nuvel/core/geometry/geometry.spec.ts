import { describe, expect, it } from "vitest";
import { Dimension, Rectangle } from "./";

describe("a size fitted into an area", () => {
  it.each([
    ["a wide one into a square", [200, 100], [50, 50], [0, 12.5, 50, 25], [-25, 0, 100, 50]],
    ["a tall one into a wide area", [1, 2], [400, 300], [125, 0, 150, 300], [0, -250, 400, 800]],
    ["one of the same shape", [4, 3], [400, 300], [0, 0, 400, 300], [0, 0, 400, 300]],
    ["an empty one", [0, 0], [400, 300], [200, 150, 0, 0], [200, 150, 0, 0]],
  ])("%s", (_, [width, height], [areaWidth, areaHeight], contained, covering) => {
    const size = new Dimension(width, height);
    expect(Object.values(size.contain(areaWidth, areaHeight).toObject())).toEqual(contained);
    expect(Object.values(size.cover(new Dimension(areaWidth, areaHeight)).toObject())).toEqual(
      covering,
    );
  });
});

describe("rectangles", () => {
  const rectangle = new Rectangle(10, 10, 20, 20);

  it.each([
    ["that overlap", new Rectangle(20, 0, 100, 15), new Rectangle(20, 10, 10, 5)],
    ["that touch", new Rectangle(30, 10, 5, 5), new Rectangle(30, 10, 0, 5)],
    ["that are apart", new Rectangle(31, 10, 5, 5), Rectangle.EMPTY],
  ])("%s", (_, other, intersection) => {
    expect(rectangle.getIntersection(other)).toEqual(intersection);
  });
});
