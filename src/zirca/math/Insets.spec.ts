import { describe, expect, it } from "vitest";
import { Insets } from "./Insets";

describe("insets", () => {
  it.each([
    ["nothing", new Insets(), "0px 0px 0px 0px"],
    ["one number", new Insets(-1), "-1px -1px -1px -1px"],
    ["two numbers", new Insets(1, 2), "1px 2px 1px 2px"],
    ["three numbers", new Insets(1, 2, 3), "1px 2px 3px 2px"],
    ["a gap", new Insets(1, null, 3), "1px 1px 3px 1px"],
    ["the second number alone", new Insets(null, 5), "0px 5px 0px 5px"],
    ["other insets", new Insets(new Insets(1, 2, 3, 4)), "1px 2px 3px 4px"],
    ["a JSON number", Insets.fromJSON(5), "5px 5px 5px 5px"],
    ["JSON with one side", Insets.fromJSON({ top: 5 }), "5px 0px 0px 0px"],
  ])("from %s", (_, insets, expected) => {
    expect(insets.toCSS()).toBe(expected);
  });

  it("scale, add up and compare side by side", () => {
    const insets = new Insets(1, 2, 3, 4);
    expect(insets.scale(2, 10).toCSS()).toBe("10px 4px 30px 8px");
    expect(insets.add(new Insets(1)).toCSS()).toBe("2px 3px 4px 5px");
    expect([insets.getHorizontal(), insets.getVertical()]).toEqual([6, 4]);
    expect([insets.getOffsetX(), insets.getOffsetY()]).toEqual([2, -2]);
    expect(Insets.max(insets, new Insets(3, 1)).toCSS()).toBe("3px 2px 3px 4px");
    expect(Insets.max(insets)).toBe(insets);
    expect(Insets.min()).toBe(Insets.NONE);
  });

  it("name the side that is no number", () => {
    expect(() => new Insets(1, 2, Number.NaN)).toThrow("bottom is NaN");
  });
});
