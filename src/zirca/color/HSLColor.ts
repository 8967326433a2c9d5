/*
 * Holds colours by hue, saturation and lightness, with or without alpha, and reads and writes
 * their hsl and hsla texts. The shared base clamps and stores the components, converts them
 * through hslToRGB and writes the part that both texts have in common; the subclasses add the
 * alpha and the function name. CMYK is reached through RGB, and an alpha is lost on that way.
 * Objects don't change after construction, so a conversion to the own kind can return the object
 * itself.
 */
import { expose } from "../expose";
import { clamp } from "../math";
import { type Equatable, isEqual } from "../protocols";
import type { CMYKColor } from "./CMYKColor";
import { type HSL, hslToRGB } from "./conversion";
import { RGBAColor, RGBColor } from "./RGBColor";
import {
  ALPHA,
  areClose,
  demandColor,
  readFunction,
  type Scale,
  toPercent,
  writeNumber,
} from "./text";

/**
 * A hue is a plain number of degrees: "120" reads as 1/3, while "50%" makes the whole text fail.
 */
const HUE: Scale = { plain: 360 };
/**
 * The percent sign is required, so "hsl(120,50,50)" reads as null.
 */
const PERCENT: Scale = { percent: 100 };

/** Components are fractions of their full range, the hue one of a full turn. */
export abstract class AbstractHSLColor {
  protected readonly hue: number;
  protected readonly saturation: number;
  protected readonly lightness: number;

  constructor(hue = 0, saturation = 0, lightness = 0) {
    // The hue is clamped, not wrapped: 400 degrees in a text end as 1, a full turn, which hslToRGB
    // treats like 0.
    this.hue = clamp(hue, 0, 1);
    this.saturation = clamp(saturation, 0, 1);
    this.lightness = clamp(lightness, 0, 1);
  }

  getHue(): number {
    return this.hue;
  }

  getSaturation(): number {
    return this.saturation;
  }

  getLightness(): number {
    return this.lightness;
  }

  abstract toCSS(): string;

  toString(): string {
    return this.toCSS();
  }

  toRGB(): RGBColor {
    return new RGBColor(...hslToRGB(this.getHSL()));
  }

  toCMYK(): CMYKColor {
    return this.toRGB().toCMYK();
  }

  protected getHSL(): HSL {
    return [this.hue, this.saturation, this.lightness];
  }

  /**
   * A hue of 1/3, a saturation of 1 and a lightness of 0.25 give "120,100%,25%".
   */
  protected writeHSL(): string {
    return `${writeNumber(360 * this.hue, 3)},${toPercent(this.saturation)},${toPercent(this.lightness)}`;
  }
}

@expose("zirca.HSLColor")
export class HSLColor extends AbstractHSLColor implements Equatable {
  static fromString(text: string): HSLColor {
    return demandColor(parseHSL(text), "HSL color", text);
  }

  static fromJSON(json: string): HSLColor {
    return HSLColor.fromString(json);
  }

  toCSS(): string {
    return `hsl(${this.writeHSL()})`;
  }

  toJSON(): string {
    return this.toCSS();
  }

  /**
   * Components are compared, not the visible colour: hues 0 and 1 give the same RGB but are
   * unequal here.
   */
  equals(other: unknown): boolean {
    return isEqual(this, other, (color) => areClose(this.getHSL(), color.getHSL()));
  }

  toRGBA(): RGBAColor {
    return this.toRGB().toRGBA();
  }

  toHSL(): HSLColor {
    return this;
  }

  toHSLA(): HSLAColor {
    return new HSLAColor(...this.getHSL());
  }
}

@expose("zirca.HSLAColor")
export class HSLAColor extends AbstractHSLColor implements Equatable {
  /** Alpha is kept as given, also outside [0, 1]. */
  constructor(
    hue = 0,
    saturation = 0,
    lightness = 0,
    private readonly alpha = 1,
  ) {
    super(hue, saturation, lightness);
  }

  static fromString(text: string): HSLAColor {
    // The form with alpha is tried first; a plain hsl text then gets the default alpha of 1.
    return demandColor(parseHSLA(text) ?? parseHSL(text)?.toHSLA(), "HSLA color", text);
  }

  static fromJSON(json: string): HSLAColor {
    return HSLAColor.fromString(json);
  }

  getAlpha(): number {
    return this.alpha;
  }

  toCSS(): string {
    return `hsla(${this.writeHSL()},${writeNumber(this.alpha, 5)})`;
  }

  toJSON(): string {
    return this.toCSS();
  }

  equals(other: unknown): boolean {
    return isEqual(this, other, (color) =>
      areClose([...this.getHSL(), this.alpha], [...color.getHSL(), color.alpha]),
    );
  }

  toRGBA(): RGBAColor {
    // Starts from the components, because toRGB would drop the alpha. RGBAColor clamps it, so an
    // alpha of 1.5 arrives as 1.
    return new RGBAColor(...hslToRGB(this.getHSL()), this.alpha);
  }

  toHSL(): HSLColor {
    return new HSLColor(...this.getHSL());
  }

  toHSLA(): HSLAColor {
    return this;
  }
}

export function parseHSL(text: string): HSLColor | null {
  const components = readFunction(text, "hsl", [HUE, PERCENT, PERCENT]);
  return components && new HSLColor(...components);
}

export function parseHSLA(text: string): HSLAColor | null {
  const components = readFunction(text, "hsla", [HUE, PERCENT, PERCENT, ALPHA]);
  return components && new HSLAColor(...components);
}
