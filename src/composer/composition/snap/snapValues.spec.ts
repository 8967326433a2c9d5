import { expect, it } from "vitest";
import { Dimension } from "@/zirca/math/Dimension";
import { SnapAngle } from "./SnapAngle";
import { SnapLine } from "./SnapLine";
import { SnapProperty } from "./SnapProperty";
import { SingleSize, SnapSize } from "./SnapSize";
import { UnboundedLine } from "./UnboundedLine";

const vertical = (x: number) => new SnapLine(new UnboundedLine(x, 0, 0, 1));

it.each([
  [3.005, 0, -1, true],
  [3.02, 0, 1, false],
  [3, 1, 100, false],
])(
  "the line at x = 3 and one through x = %d along (%d, %d) are the same: %s",
  (x, dx, dy, same) => {
    expect(vertical(3).isDuplicateOfValue(new UnboundedLine(x, 9, dx, dy))).toBe(same);
  },
);

it("lines meet in one point, whichever is asked, and parallel ones at infinity", () => {
  const flat = [0, 1, 4, 1] as const;
  const steep = [3, -3, 1, 5] as const;
  expect(new UnboundedLine(...flat).getIntersection(...steep).toString()).toBe("4 2");
  expect(new UnboundedLine(...steep).getIntersection(...flat).toString()).toBe("4 2");
  expect(new UnboundedLine(...flat).getIntersection(0, 0, 8, 2).x).toBe(Infinity);
});

it("the lines in range come nearest first, with the shift onto them", () => {
  const found = SnapLine.getInRange([5, 6, 1].map(vertical), { x: 2, y: 7 }, 4);
  expect(found.map(({ distance, diffX, diffY }) => [distance, diffX, diffY])).toEqual([
    [1, -1, 0],
    [3, 3, 0],
  ]);
});

it("the closest candidate lies strictly within reach, and is the first of equals", () => {
  const sizes = [new SingleSize(52, true), new SingleSize(8, false)].map(
    (one) => new SnapSize(one),
  );
  expect(SnapProperty.getClosest(sizes, new Dimension(50, 10), 3)).toBe(sizes[0]);
  expect(SnapProperty.getClosest(sizes, new Dimension(50, 9), 3)).toBe(sizes[1]);
  expect(SnapProperty.getClosest(sizes, new Dimension(50, 10), 2)).toBeNull();
});

it("angles are near each other across the full turn", () => {
  expect(new SnapAngle(-0.001).getSnapDistance(0.001)).toBeCloseTo(0.002, 6);
});
