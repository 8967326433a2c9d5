/*
 * Holds a colour as four ink fractions and turns it to and from device-cmyk text. Text goes
 * through parseCMYK, which gives null for any other form, and fromString turns that null into an
 * error. The components are set once and held to 0 to 1, and the HSL conversions go by way of RGB.
 * RGBColor.ts imports this module in turn, so the two may use each other's classes only inside
 * methods, not while they load.
 */
import { expose } from "../expose";
import { clamp } from "../math";
import { type Equatable, isEqual } from "../protocols";
import { type CMYK, cmykToRGB } from "./conversion";
import type { HSLAColor, HSLColor } from "./HSLColor";
import { RGBAColor, RGBColor } from "./RGBColor";
import { areClose, demandColor, readFunction, type Scale, toPercent } from "./text";

/**
 * Both "0.5" and "50%" read as 0.5, and one text may mix the two ways.
 */
const INK: Scale = { plain: 1, percent: 100 };

@expose("zirca.CMYKColor")
export class CMYKColor implements Equatable {
  private readonly cyan: number;
  private readonly magenta: number;
  private readonly yellow: number;
  private readonly black: number;

  constructor(cyan = 0, magenta = 0, yellow = 0, black = 0) {
    this.cyan = clamp(cyan, 0, 1);
    this.magenta = clamp(magenta, 0, 1);
    this.yellow = clamp(yellow, 0, 1);
    this.black = clamp(black, 0, 1);
  }

  static fromString(text: string): CMYKColor {
    return demandColor(parseCMYK(text), "CMYK color", text);
  }

  static fromJSON(json: string): CMYKColor {
    return CMYKColor.fromString(json);
  }

  getCyan(): number {
    return this.cyan;
  }

  getMagenta(): number {
    return this.magenta;
  }

  getYellow(): number {
    return this.yellow;
  }

  getBlack(): number {
    return this.black;
  }

  toCSS(): string {
    return `device-cmyk(${this.getCMYK().map(toPercent)})`;
  }

  toString(): string {
    return this.toCSS();
  }

  /**
   * JSON carries the same percentages as the CSS text, so fromJSON can hand its string to
   * fromString.
   */
  toJSON(): string {
    return this.toCSS();
  }

  equals(other: unknown): boolean {
    return isEqual(this, other, (color) => areClose(this.getCMYK(), color.getCMYK()));
  }

  toRGB(): RGBColor {
    return new RGBColor(...cmykToRGB(this.getCMYK()));
  }

  toRGBA(): RGBAColor {
    return this.toRGB().toRGBA();
  }

  toHSL(): HSLColor {
    return this.toRGB().toHSL();
  }

  toHSLA(): HSLAColor {
    return this.toRGB().toHSLA();
  }

  toCMYK(): CMYKColor {
    return this;
  }

  private getCMYK(): CMYK {
    return [this.cyan, this.magenta, this.yellow, this.black];
  }
}

export function parseCMYK(text: string): CMYKColor | null {
  const components = readFunction(text, "device-cmyk", [INK, INK, INK, INK]);
  return components && new CMYKColor(...components);
}
