import { describe, expect, it } from "vitest";
import { Direction } from "./Direction";

const MEMBERS = [0, 1, 2, 4, 8, 5, 9, 6, 10] as Direction[];

describe("directions", () => {
  it("turn clockwise in steps of 45 degrees", () => {
    expect(Direction.rotate(Direction.NORTH_WEST, -1)).toBe(Direction.WEST);
    expect(Direction.rotate(Direction.NORTH, 2)).toBe(Direction.EAST);
    expect(Direction.invert(Direction.NORTH_EAST)).toBe(Direction.SOUTH_WEST);
    expect(Direction.invert(Direction.CENTER)).toBe(Direction.CENTER);
    expect([8, 1.9, -1, Number.NaN].map(Direction.fromAngle)).toEqual([
      Direction.NORTH_WEST,
      Direction.NORTH,
      Direction.WEST,
      Direction.NORTH_WEST,
    ]);
  });

  it("come back from their stored names", () => {
    expect(MEMBERS.map(Direction.toJSON).map(Direction.fromJSON)).toEqual(MEMBERS);
    expect(Direction.toJSON(Direction.NORTH_WEST)).toBe("north-west");
    expect(["north_west", "NORTH-WEST"].map(Direction.valueOf)).toEqual([5, 5]);
  });

  it.each(["up", "5", "toCSS", ""])("have no member named %j", (name) => {
    expect(() => Direction.valueOf(name)).toThrow(`Invalid direction name: ${name}`);
  });

  it("have cursors and class names", () => {
    expect(Direction.toCursor(Direction.SOUTH_WEST)).toBe("sw-resize");
    expect(Direction.toCursor(Direction.SOUTH_WEST, true)).toBe("nesw-resize");
    expect(Direction.toCursor(3 as Direction)).toBe("crosshair");
    expect(Direction.toCSS(Direction.SOUTH, "a-", "-b")).toBe("a-south-b");
  });

  it("are edges, corners or neither", () => {
    expect(MEMBERS.filter(Direction.isEdge)).toEqual([1, 2, 4, 8]);
    expect(MEMBERS.filter(Direction.isCorner)).toEqual([5, 9, 6, 10]);
    expect(Direction.isHorizontal(Direction.NORTH_EAST)).toBe(true);
    expect(Direction.isVertical(Direction.EAST)).toBe(false);
  });

  it("refuse numbers that are none", () => {
    expect(() => Direction.toCSS(3 as Direction)).toThrow("No CSS class name for direction 3");
    expect(() => Direction.rotate(7 as Direction, 1)).toThrow("No angle found for direction: 7");
    expect(() => Direction.toAngle(Direction.CENTER)).toThrow("No angle found for direction: 0");
  });
});
