import { describe, expect, it } from "vitest";
import { Dimension, isDimensionString } from "./Dimension";
import { Insets } from "./Insets";
import { Rectangle } from "./Rectangle";

describe("a size", () => {
  it.each([
    ["1920x1080", "1920x1080"],
    [" 7.5 x 3 ", "7.5x3"],
    ["21*29.7", "21x29.7"],
    ["100, 50", "100x50"],
  ])("reads %j", (text, expected) => {
    expect(Dimension.fromString(text).toString()).toBe(expected);
  });

  it.each(["10-15", "10x15mm", "1e3x5", ".5x1", ""])("refuses %j", (text) => {
    expect(isDimensionString(text)).toBe(false);
    expect(() => Dimension.fromString(text)).toThrow(`Invalid dimension string: ${text}`);
  });

  it.each([
    ["a negative width first", () => new Dimension(-1, -2), "width must be >= 0 but was -1"],
    ["NaN", () => new Dimension(1, Number.NaN), "height must be >= 0 but was NaN"],
    ["negative text", () => Dimension.fromString("5x-2"), "height must be >= 0 but was -2"],
    ["a negative result", () => new Dimension(5, 5).scale(-1), "width must be >= 0 but was -5"],
    ["a ratio of 0", () => new Dimension(4, 1).scaleToAspectRatio(0), "width must be >= 0"],
  ])("is never negative: %s", (_, make, message) => {
    expect(make).toThrow(message);
  });

  it.each([
    ["covers", new Dimension(400, 200).cover(100, 100), "200x100 -50 0"],
    ["covers a tall box", new Dimension(200, 400).cover(100, 100), "100x200 0 -50"],
    ["is contained in", new Dimension(400, 200).contain(100, 100), "100x50 0 25"],
    ["is contained in a wide box", new Dimension(200, 400).contain(100, 100), "50x100 25 0"],
    ["is empty", new Dimension(0, 5).cover(100, 100), "0x0 0 0"],
    ["covers nothing", new Dimension(4, 3).cover(0, 0), "0x0 0 0"],
    ["is contained in a line", new Dimension(4, 3).contain(10, 0), "0x0 5 0"],
  ])("fits a box that it %s", (_, rectangle, expected) => {
    expect(rectangle.toString()).toBe(expected);
  });

  it.each([
    ["two numbers", new Dimension(100, 50).trim(80, 80), "80x50"],
    ["a largest size", new Dimension(100, 50).trim(new Dimension(80, 80)), "80x50"],
    ["a smallest size that wins", new Dimension(100, 50).trim(50, 50, 60, 60), "60x60"],
    [
      "two sizes",
      new Dimension(100, 50).trim(new Dimension(90, 90), new Dimension(10, 70)),
      "90x70",
    ],
    ["a largest size left out", new Dimension(100, 50).trim(null, null, 10, 10), "10x10"],
  ])("is trimmed by %s", (_, trimmed, expected) => {
    expect(trimmed.toString()).toBe(expected);
  });

  it("returns itself where nothing changes", () => {
    const size = new Dimension(4, 1);
    expect(size.trim(200, 200)).toBe(size);
    expect(size.scaleToAspectRatio(4)).toBe(size);
    expect(size.subInsets(Insets.NONE)).toBe(size);
    expect(size.scaleToAspectRatio(1).toString()).toBe("2x2");
    expect(size.subInsets(new Insets(3)).toString()).toBe("0x0");
  });

  it("picks the largest and smallest by area, the first of equals", () => {
    const sizes = [new Dimension(2, 3), new Rectangle(9, 9, 3, 2), new Dimension(1, 1)];
    expect(Dimension.max(...sizes)).toBe(sizes[0]);
    expect(Dimension.min(...sizes)).toBe(sizes[2]);
    expect(() => Dimension.max()).toThrow("Argument must not be empty");
  });
});
