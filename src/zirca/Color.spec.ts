/*
 * Checks the reading, writing, conversion, comparison and mixing of colours. Components are
 * fractions from 0 to 1 inside, while the texts show them as bytes, percents or degrees, so many
 * expected values are a matter of rounding. Conversions and stored texts are compared with equals,
 * which tolerates differences beyond the fifth decimal.
 */
import { describe, expect, it } from "vitest";
import { CMYKColor, Color, HSLAColor, HSLColor, RGBAColor, RGBColor } from "./Color";

describe("a colour text", () => {
  // Bytes are rounded, 50% of 255 = 127.5 to 128, and capped, 300 to 255. An empty component is 0.
  // A hue of 400 is capped at 360 rather than wrapped to 40, yet an alpha of 2 is kept as it is.
  it.each([
    ["#FFF", RGBColor, "rgb(255,255,255)"],
    [" #ff8000 ", RGBColor, "rgb(255,128,0)"],
    ["rgb(50%, 0 %, 100%)", RGBColor, "rgb(128,0,255)"],
    ["RGB ( 300 , 50% , .5 )", RGBColor, "rgb(255,128,1)"],
    ["rgb(,,)", RGBColor, "rgb(0,0,0)"],
    ["BurlyWood", RGBColor, "rgb(222,184,135)"],
    ["#aabbcc80", RGBAColor, "rgba(170,187,204,0.502)"],
    ["rgba(255, 255, 255, 0.3)", RGBAColor, "rgba(255,255,255,0.3)"],
    ["Transparent", RGBAColor, "rgba(0,0,0,0)"],
    ["hsl(120, 100%, 33.3336%)", HSLColor, "hsl(120,100%,33.334%)"],
    ["hsl(400, 0%, 0%)", HSLColor, "hsl(360,0%,0%)"],
    ["hsla(0, 0%, 0%, 2)", HSLAColor, "hsla(0,0%,0%,2)"],
    ["device-cmyk(0, 1, 50%, .25)", CMYKColor, "device-cmyk(0%,100%,50%,25%)"],
  ])("%j is read and drawn", (text, kind, css) => {
    const color = Color.fromString(text);
    expect(color).toBeInstanceOf(kind);
    expect(color.toCSS()).toBe(css);
    expect(Color.fromJSON(color.toJSON()).equals(color)).toBe(true);
  });

  // Names are looked up with Object.hasOwn, so "constructor" doesn't find the member that every
  // plain object inherits. In hsl the percent signs are required, and alpha takes none.
  it.each([
    "#ffff",
    "rgb(1, 2)",
    "rgb(1 2, 3, 4)",
    "rgb(-1, 2, 3)",
    "rgba(1, 2, 3, 50%)",
    "hsl(120, 100, 50)",
    "constructor",
    "",
  ])("%j is refused", (text) => {
    expect(() => Color.fromString(text)).toThrow(`Unable to parse color: ${text}`);
  });

  it("is read by each kind, opaque where alpha is missing, and refused with the kind's name", () => {
    expect(RGBAColor.fromString("#fff").toJSON()).toBe("rgba(100%,100%,100%,1)");
    expect(HSLAColor.fromString("hsl(0,0%,0%)").getAlpha()).toBe(1);
    expect(() => RGBAColor.fromString("red")).toThrow("Unable to parse RGBA color: red");
    expect(() => CMYKColor.fromString("#fff")).toThrow("Unable to parse CMYK color: #fff");
  });

  it("keeps thirds in JSON", () => {
    const color = new RGBColor(1 / 3, 0.5, 1);
    // Three decimals of a percent are five of the fraction, just what equals compares. In HTML a
    // third is 85 of 255, or 55 in hex.
    expect(color.toJSON()).toBe("rgb(33.333%,50%,100%)");
    expect(color.toHTML()).toBe("#5580ff");
  });
});

describe("a colour", () => {
  /** Each hue sixth, a dark and a light colour, and greys. */
  const texts = ["#f80", "#8f0", "#0f8", "#08f", "#80f", "#f08", "#321", "#fed", "#888", "#000"];

  it.each(texts)("%s survives every conversion", (text) => {
    const color = RGBColor.fromString(text);
    expect(color.toHSL().toRGB().equals(color)).toBe(true);
    expect(color.toCMYK().toRGB().equals(color)).toBe(true);
    expect(color.toHSLA().toRGBA().toCMYK().toHSL().toRGB().equals(color)).toBe(true);
  });

  it("has the known values of green and black", () => {
    // Hue is a fraction of the full turn, so 120 degrees is 1/3.
    expect(Color.rgbToHSL([0, 1, 0])).toEqual([1 / 3, 1, 0.5]);
    // The usual formula divides by 1 - black, which is 0 here; the inks must come out as 0, not
    // NaN.
    expect(Color.rgbToCMYK([0, 0, 0])).toEqual([0, 0, 0, 1]);
  });

  it("compares to five decimals, and only with its own kind", () => {
    const color = new RGBColor(0.5);
    expect(color.equals(new RGBColor(0.500001))).toBe(true);
    expect(color.equals(new RGBColor(0.50002))).toBe(false);
    expect(color.equals(color.toRGBA())).toBe(false);
    expect(color.toHSL().equals(color.toHSLA())).toBe(false);
    expect(new RGBAColor(0, 0, 0, 0.5).equals(new RGBAColor(0, 0, 0, 0.6))).toBe(false);
  });

  it("blends by share and paints over another", () => {
    const [red, blue] = [new RGBAColor(1, 0, 0, 0.5), new RGBAColor(0, 0, 1, 1)];
    // The share is that of the other colour: 0.25 leaves 75% of the red.
    expect(new RGBColor(1).blend(blue, 0.25).toJSON()).toBe("rgb(75%,0%,25%)");
    // Without a share both count half, alpha included: (0.5 + 1) / 2 = 0.75.
    expect(red.blend(blue).toJSON()).toBe("rgba(50%,0%,50%,0.75)");
    expect(red.alphaBlend(blue).toJSON()).toBe("rgba(50%,0%,50%,1)");
    // Alpha is 0.5 + 0.5 × 0.5 = 0.75, of which red holds 0.5 / 0.75 and blue 0.25 / 0.75.
    expect(red.alphaBlend(new RGBAColor(0, 0, 1, 0.5)).toJSON()).toBe(
      "rgba(66.667%,0%,33.333%,0.75)",
    );
    expect(red.toRGB(new RGBColor(1, 1, 1)).toJSON()).toBe("rgb(100%,50%,50%)");
    const none = new RGBAColor(1, 1, 1, 0);
    // The total alpha is 0 and can't be divided by, so every component is 0.
    expect(none.alphaBlend(none).toJSON()).toBe("rgba(0%,0%,0%,0)");
  });

  it("is unpacked from 32 bits", () => {
    // Red is in the highest byte and alpha in the lowest. The value is beyond the signed 32-bit
    // range, so the red byte must be taken out unsigned.
    expect(RGBAColor.fromUint32(0xff8000ff).toCSS()).toBe("rgba(255,128,0,1)");
  });
});
