import { describe, expect, it } from "vitest";
import { Rectangle } from "@/zirca/math/Rectangle";
import { Bounds2 } from "./Bounds2";

const edges = ({ left, top, right, bottom }: Bounds2) => [left, top, right, bottom];

describe("bounds", () => {
  it("start empty and hold a single point without extent", () => {
    const bounds = new Bounds2();
    expect(bounds.isEmpty()).toBe(true);
    expect(bounds.toRectangle()).toBe(Rectangle.EMPTY);

    bounds.update(3, 4);
    expect(bounds.isEmpty()).toBe(false);
    expect(bounds.toRectangle().equals(new Rectangle(3, 4, 0, 0))).toBe(true);
  });

  it("refuse coordinates that are no numbers", () => {
    expect(() => new Bounds2().updateX(Number.NaN)).toThrow("x must not be NaN");
    expect(() => new Bounds2().updateY(Number.NaN)).toThrow("y must not be NaN");
  });

  it("answer one rectangle until they change", () => {
    const bounds = new Bounds2(0, 0, 10, 10);
    const rectangle = bounds.toRectangle();
    expect(bounds.toRectangle()).toBe(rectangle);
    expect(new Bounds2().setBounds(bounds).toRectangle()).toBe(rectangle);
    expect(bounds.translate(5, 0).toRectangle().getX()).toBe(5);
    expect(bounds.updateX(-1).toRectangle().getX()).toBe(-1);
  });

  it.each([
    ["contain a wide shape", new Bounds2(0, 0, 200, 100).contain(100, 100), [0, 25, 100, 75]],
    ["contain a small shape", new Bounds2(0, 0, 1, 1).contain(200, 100), [50, 0, 150, 100]],
    ["clip outside", new Bounds2(0, 0, 10, 10).clip(new Bounds2(20, 0, 30, 10)), [20, 0, 20, 10]],
    ["a straight cubic", new Bounds2().updateBezier(0, 0, 1, 0, 2, 0, 3, 0), [0, 0, 3, 0]],
    ["a quadratic", new Bounds2().updateQuadraticBezier(0, 0, 5, 10, 10, 0), [0, 0, 10, 5]],
  ])("%s", (_, bounds, expected) => {
    edges(bounds).forEach((edge, index) => void expect(edge).toBeCloseTo(expected[index]));
  });

  it.each([
    ["touching boxes", new Bounds2(10, 0, 20, 10), true],
    ["a point on an edge", new Bounds2(10, 5, 10, 5), true],
    ["boxes apart", new Bounds2(11, 0, 20, 10), false],
    ["empty bounds", new Bounds2(9, 9, 1, 1), false],
  ])("collide with %s: %s", (_, other, collide) => {
    const bounds = new Bounds2(0, 0, 10, 10);
    expect(bounds.collidesWith(other)).toBe(collide);
    expect(other.collidesWith(bounds)).toBe(collide);
  });
});
