import { describe, expect, it } from "vitest";
import { Dimension } from "./Dimension";
import { Length } from "./Length";

describe("a length", () => {
  const page = new Dimension(210, 297);

  it.each([
    ["5", "5mm"],
    ["5 MM", "5mm"],
    [" 2.5 CM ", "2.5cm"],
    ["-10 px", "-10px"],
    [5, "5mm"],
    ["50%", "50%"],
  ])("reads %j", (json, expected) => {
    const length = Length.fromJSON(json);
    expect(length.toJSON()).toBe(expected);
    expect(Length.fromJSON(length.toJSON()).equals(length)).toBe(true);
  });

  it.each([".5mm", "5 mm mm", "1e3mm", "5em", ""])("refuses %j", (text) => {
    expect(() => Length.fromString(text)).toThrow(`Unknown length format: ${text}`);
  });

  it.each([
    ["1in", 25.4],
    ["96px", 25.4],
    ["72pt", 25.4],
    ["6pc", 25.4],
    ["4q", 1],
    ["3cm", 30],
    ["5vmin", 10.5],
    ["10vw", 21],
    ["10vh", 29.7],
    ["10vmax", 29.7],
    ["50%", 148.5],
  ])("of %s is %d mm on a page", (text, millimeters) => {
    expect(Length.fromString(text).toMillimeters(page)).toBeCloseTo(millimeters, 10);
  });

  it("takes its reference as numbers, or has none", () => {
    const length = Length.fromString("10vh");
    expect(length.toMillimeters(50)).toBe(5);
    expect(length.toMillimeters(50, 100)).toBe(10);
    expect(length.toMillimeters()).toBe(0);
    expect(() => length.toMillimeters(-1)).toThrow("width must be >= 0 but was -1");
  });

  it("compares as written", () => {
    expect(new Length(10, "mm").equals(new Length(1, "cm"))).toBe(false);
  });
});
