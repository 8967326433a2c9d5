import colorNames from "color-name";
import { type CMYKColor, parseCMYK } from "./color/CMYKColor";
import { hslToRGB, rgbToCMYK, rgbToHSL } from "./color/conversion";
import { type HSLAColor, type HSLColor, parseHSL, parseHSLA } from "./color/HSLColor";
import { parseRGB, parseRGBA, RGBAColor, type RGBColor } from "./color/RGBColor";
import { demandColor } from "./color/text";

export { CMYKColor } from "./color/CMYKColor";
export { AbstractHSLColor, HSLAColor, HSLColor } from "./color/HSLColor";
export { AbstractRGBColor, RGBAColor, RGBColor } from "./color/RGBColor";

/** Any colour. `toCSS` is for drawing, `toJSON` for storing, which keeps more of each component. */
export type Color = RGBColor | RGBAColor | HSLColor | HSLAColor | CMYKColor;

export const Color = {
  /** Colour texts by lower-case CSS name. */
  namedColors: Object.freeze(
    Object.fromEntries(Object.entries(colorNames).map(([name, rgb]) => [name, `rgb(${rgb})`])),
  ) as Readonly<Record<string, string>>,

  /** Reads a colour of any kind, also by its CSS name. */
  fromString(text: string): Color {
    const name = text.trim().toLowerCase();
    if (name === "transparent") return new RGBAColor(0, 0, 0, 0);
    const value = Object.hasOwn(Color.namedColors, name) ? Color.namedColors[name] : text;
    const color =
      parseRGB(value) ??
      parseRGBA(value) ??
      parseHSL(value) ??
      parseHSLA(value) ??
      parseCMYK(value);
    return demandColor(color, "color", value);
  },

  fromJSON(json: string): Color {
    return Color.fromString(json);
  },

  rgbToHSL,
  hslToRGB,
  rgbToCMYK,
} as const;
