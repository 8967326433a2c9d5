import { describe, expect, it } from "vitest";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { Line2 } from "./Line2";

const line = (x1: number, y1: number, x2: number, y2: number) =>
  new Line2(new MutableVector2(x1, y1), new MutableVector2(x2, y2));

describe("a segment", () => {
  const level = line(0, 0, 10, 0);

  it.each([
    ["one across it", line(5, -5, 5, 5), false, [5, 0]],
    ["one that touches its end", line(10, 0, 10, 5), false, [10, 0]],
    ["one beside it", line(20, -5, 20, 5), false, undefined],
    ["the whole line of one beside it", line(20, -5, 20, 5), true, [20, 0]],
    ["a parallel one", line(0, 0, 5, 0), true, undefined],
  ])("crosses %s", (_, other, infinite, crossing) => {
    expect(level.collidesWith(other, infinite)?.toJSON()).toEqual(crossing);
  });

  it.each([
    [
      [15, 3],
      [10, 0],
    ],
    [
      [-5, 3],
      [0, 0],
    ],
    [
      [4, 3],
      [4, 0],
    ],
  ])("is nearest to %j at %j", ([x, y], nearest) => {
    expect(level.getNearestPoint(new MutableVector2(x, y)).toJSON()).toEqual(nearest);
  });

  it("points its normal to the left of its direction", () => {
    expect(level.getNormal().toJSON()).toEqual([0, -1]);
  });

  it("changes its length at its end, unless it has no direction", () => {
    expect(level.clone().addLength(-5).end.toJSON()).toEqual([5, 0]);
    expect(() => line(1, 1, 1, 1).setLength(5)).toThrow("Can't normalize origin vector");
  });
});
