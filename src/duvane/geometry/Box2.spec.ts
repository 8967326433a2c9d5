import { describe, expect, it } from "vitest";
import { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import { Bounds2 } from "./Bounds2";
import { Box2 } from "./Box2";

const quarter = Math.PI / 2;

describe("a box", () => {
  it("contains its corners, in its own turned frame", () => {
    expect(new Box2(0, 0, 10, 20).contains(5, 10)).toBe(true);
    expect(new Box2(0, 0, 10, 20).contains(5.1, 0)).toBe(false);
    expect(new Box2(0, 0, 10, 20, quarter).contains(9, 0)).toBe(true);
    expect(new Box2(0, 0, 10, 20, quarter).contains(0, 9)).toBe(false);
  });

  it.each([
    ["the west edge", 0, Direction.WEST, 5, 0],
    ["the turned west edge", quarter, Direction.WEST, 0, 5],
    ["the south east corner", 0, Direction.SOUTH_EAST, -5, -10],
    ["the centre", 1, Direction.CENTER, 0, 0],
  ])("keeps %s when it is resized about it", (_, rotation, anchor, x, y) => {
    const box = new Box2(0, 0, 10, 10, rotation).resizeBy(10, 20, anchor);
    expect(box.width).toBe(20);
    expect(box.x).toBeCloseTo(x);
    expect(box.y).toBeCloseTo(y);
  });

  it("fits into or around a size", () => {
    const box = new Box2(7, 7, 200, 100, 1);
    expect(
      box
        .clone()
        .contain(100, 100)
        .equals(new Box2(0, 0, 100, 50)),
    ).toBe(true);
    expect(
      box
        .clone()
        .cover(100, 100)
        .equals(new Box2(0, 0, 200, 100)),
    ).toBe(true);
  });

  it.each([
    [new Box2(0, 0, 10, 10), new Bounds2(0, 0, 100, 100), "10x10+5+5"],
    [new Box2(50, 50, 200, 100), new Dimension(100, 100), "100x50+50+50"],
    [new Box2(99, -20, 10, 10), new Dimension(100, 100), "10x10+95+5"],
  ])("%s is kept inside a limit", (box, limit, expected) => {
    expect(box.constrain(limit).toString()).toBe(expected);
  });

  it("writes its rotation only when it has one", () => {
    expect(String(new Box2(10, -5, 100, 50, 2))).toBe("100x50+10-5@2");
    expect(String(new Box2())).toBe("0x0+0+0");
  });
});
