import { describe, expect, it } from "vitest";
import { CMYKColor, Color } from "./color";
import { IllegalArgumentError } from "./errors";

const channels = (color: Color) => [
  color.getRed(),
  color.getGreen(),
  color.getBlue(),
  color.getAlpha(),
];

describe("a colour read from text", () => {
  it.each([
    ["#abc", [170, 187, 204, 255]],
    ["#0A141e", [10, 20, 30, 255]],
    ["rgb(10, 20,30)", [10, 20, 30, 255]],
    ["rgba( 10, 20, 30, 0.5 )", [10, 20, 30, 127.5]],
    ["cmyk(0, 100, 100, 0)", [255, 0, 0, 255]],
  ])("%s", (text, expected) => {
    const color = Color.fromString(text);
    expect(channels(color)).toEqual(expected);
    expect(Color.fromString(color.toString()).equals(color)).toBe(true);
  });

  it("keeps inks as inks", () => {
    const color = Color.fromString("cmyk(12.5,0,100,3)");
    expect(color).toBeInstanceOf(CMYKColor);
    expect(color.toString()).toBe("cmyk(12.5,0,100,3)");
    expect(CMYKColor.fromString("#fff")).toBeNull();
  });

  it.each(["red", "#abcd", "rgb(1,2)", ""])("refuses %o", (text) => {
    expect(() => Color.fromString(text)).toThrow(
      new IllegalArgumentError(`Unable to parse color string: ${text}`),
    );
  });
});

it("turns hue, saturation and brightness into a colour", () => {
  expect(channels(Color.getHSBColor(0, 1, 1))).toEqual([255, 0, 0, 255]);
  expect(channels(Color.getHSBColor(1, 1, 1))).toEqual([255, 0, 0, 255]);
  expect(channels(Color.getHSBColor(0.5, 0.5, 1))).toEqual([128, 255, 255, 255]);
  expect(channels(Color.getHSBColor(0.3, 0, 0.5))).toEqual([128, 128, 128, 255]);
});

it("mixes two colours", () => {
  const mixed = Color.interim(new Color(200, 0, 0, 10), new Color(200, 255, 3), 0.5);
  expect(channels(mixed)).toEqual([200, 127, 1, 255]);
});
