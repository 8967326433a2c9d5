/*
 * Holds colours by red, green and blue, with or without alpha, and is the hub through which the
 * other colour kinds convert. The shared base clamps and stores the channels and converts them to
 * HSL, CMYK and hexadecimal text; the subclasses add alpha, blending and their own texts. Text is
 * read by parseRGB and parseRGBA, which return null for a form they don't know, and the fromString
 * methods turn that into an error. Blending builds new colours and leaves both inputs as they are.
 */
import { expose } from "../expose";
import { clamp } from "../math";
import { type Equatable, isEqual } from "../protocols";
import { toHex } from "../string";
import { CMYKColor } from "./CMYKColor";
import { type RGB, rgbToCMYK, rgbToHSL } from "./conversion";
import { HSLAColor, HSLColor } from "./HSLColor";
import {
  ALPHA,
  areClose,
  demandColor,
  readFunction,
  readHexadecimal,
  type Scale,
  toByte,
  toPercent,
  writeNumber,
} from "./text";

/**
 * Channels may mix both ways and need not be whole: "rgb(100%, 127.5, 0)" reads as 1, 0.5 and 0.
 */
const CHANNEL: Scale = { plain: 255, percent: 100 };

/** Components are fractions of their full range. */
export abstract class AbstractRGBColor {
  protected readonly red: number;
  protected readonly green: number;
  protected readonly blue: number;

  constructor(red = 0, green = 0, blue = 0) {
    this.red = clamp(red, 0, 1);
    this.green = clamp(green, 0, 1);
    this.blue = clamp(blue, 0, 1);
  }

  getRed(): number {
    return this.red;
  }

  getGreen(): number {
    return this.green;
  }

  getBlue(): number {
    return this.blue;
  }

  abstract toCSS(): string;

  toString(): string {
    return this.toCSS();
  }

  toHSL(): HSLColor {
    return new HSLColor(...rgbToHSL(this.getRGB()));
  }

  toCMYK(): CMYKColor {
    return new CMYKColor(...rgbToCMYK(this.getRGB()));
  }

  /** "#rrggbb", without alpha. */
  toHTML(): string {
    // Each channel is rounded to a byte first: 0.5 becomes 127.5, then 128, then "80".
    return `#${this.getRGB()
      .map((channel) => toHex(toByte(channel), 2))
      .join("")}`;
  }

  protected getRGB(): RGB {
    return [this.red, this.green, this.blue];
  }
}

@expose("zirca.RGBColor")
export class RGBColor extends AbstractRGBColor implements Equatable {
  static fromString(text: string): RGBColor {
    return demandColor(parseRGB(text), "RGB color", text);
  }

  static fromJSON(json: string): RGBColor {
    return RGBColor.fromString(json);
  }

  toCSS(): string {
    return `rgb(${this.getRGB().map(toByte)})`;
  }

  /**
   * Percentages keep more than the whole bytes of toCSS: 0.5 is written as "50%" here, but as 128
   * there, which reads back as about 0.502.
   */
  toJSON(): string {
    return `rgb(${this.getRGB().map(toPercent)})`;
  }

  equals(other: unknown): boolean {
    return isEqual(this, other, (color) => areClose(this.getRGB(), color.getRGB()));
  }

  toRGB(): RGBColor {
    return this;
  }

  toRGBA(): RGBAColor {
    return new RGBAColor(...this.getRGB());
  }

  toHSLA(): HSLAColor {
    return new HSLAColor(...rgbToHSL(this.getRGB()));
  }

  /** `ratio` is the share of the other colour, whose alpha doesn't count. */
  blend(other: RGBColor | RGBAColor, ratio = 0.5): RGBColor {
    // A ratio outside 0 to 1 goes beyond the two colours, and the constructor then clamps each
    // channel.
    return new RGBColor(
      mix(this.red, other.getRed(), ratio),
      mix(this.green, other.getGreen(), ratio),
      mix(this.blue, other.getBlue(), ratio),
    );
  }
}

@expose("zirca.RGBAColor")
export class RGBAColor extends AbstractRGBColor implements Equatable {
  private readonly alpha: number;

  constructor(red = 0, green = 0, blue = 0, alpha = 1) {
    super(red, green, blue);
    // alphaBlend relies on this range: without negative alphas, its sum is 0 only when both
    // colours are fully transparent.
    this.alpha = clamp(alpha, 0, 1);
  }

  static fromString(text: string): RGBAColor {
    // A text without alpha is accepted as well and becomes opaque through toRGBA.
    return demandColor(parseRGBA(text) ?? parseRGB(text)?.toRGBA(), "RGBA color", text);
  }

  static fromJSON(json: string): RGBAColor {
    return RGBAColor.fromString(json);
  }

  /** From 0xRRGGBBAA. */
  static fromUint32(value: number): RGBAColor {
    // The unsigned shift keeps red positive when the top bit is set. 0xFF800040 gives red 1, green
    // 128/255, blue 0 and alpha 64/255.
    return new RGBAColor(
      (value >>> 24) / 255,
      ((value >>> 16) & 255) / 255,
      ((value >>> 8) & 255) / 255,
      (value & 255) / 255,
    );
  }

  getAlpha(): number {
    return this.alpha;
  }

  toCSS(): string {
    return `rgba(${this.getRGB().map(toByte)},${writeNumber(this.alpha, 3)})`;
  }

  toJSON(): string {
    return `rgba(${this.getRGB().map(toPercent)},${writeNumber(this.alpha, 5)})`;
  }

  equals(other: unknown): boolean {
    return isEqual(this, other, (color) =>
      areClose([...this.getRGB(), this.alpha], [...color.getRGB(), color.alpha]),
    );
  }

  /** Drops alpha, or lays the colour over a background; the result is of the background's kind. */
  toRGB(): RGBColor;
  toRGB<Background extends RGBColor | RGBAColor>(background: Background): Background;
  toRGB(background?: RGBColor | RGBAColor): RGBColor | RGBAColor {
    // The background is the receiver, so its own blend decides the kind of the result, and this
    // alpha is the share of this colour. White with alpha 0.25 over a black RGBColor gives 0.25 in
    // each channel.
    return background ? background.blend(this, this.alpha) : new RGBColor(...this.getRGB());
  }

  toRGBA(): RGBAColor {
    return this;
  }

  toHSLA(): HSLAColor {
    return new HSLAColor(...rgbToHSL(this.getRGB()), this.alpha);
  }

  /** `ratio` is the share of the other colour, for alpha too. */
  blend(other: RGBAColor, ratio = 0.5): RGBAColor {
    return new RGBAColor(
      mix(this.red, other.red, ratio),
      mix(this.green, other.green, ratio),
      mix(this.blue, other.blue, ratio),
      mix(this.alpha, other.alpha, ratio),
    );
  }

  /** This colour painted over `dst`. */
  alphaBlend(dst: RGBAColor): RGBAColor {
    // What this colour lets through of the background. With both alphas at 0.5 the share is 0.25
    // and the total alpha 0.75.
    const dstShare = dst.alpha * (1 - this.alpha);
    const alpha = this.alpha + dstShare;
    // Nothing is visible, and the division in over would be 0 / 0.
    if (alpha === 0) return new RGBAColor(0, 0, 0, 0);
    // Channels are stored without alpha applied, so they are weighted first and divided by the
    // total after. Red 1 over red 0, both at alpha 0.5, gives 0.5 / 0.75, about 0.667.
    const over = (src: number, below: number) => (src * this.alpha + below * dstShare) / alpha;
    return new RGBAColor(
      over(this.red, dst.red),
      over(this.green, dst.green),
      over(this.blue, dst.blue),
      alpha,
    );
  }
}

/**
 * Each hexadecimal reader accepts just its own number of digits, so at most one of the forms can
 * match.
 */
export function parseRGB(text: string): RGBColor | null {
  const channels =
    readHexadecimal(text, 6) ??
    readHexadecimal(text, 3) ??
    readFunction(text, "rgb", [CHANNEL, CHANNEL, CHANNEL]);
  return channels && new RGBColor(...channels);
}

/**
 * In the eight-digit form the last pair is the alpha. "#ff8000" and "rgb(...)" give null here;
 * RGBAColor.fromString falls back to parseRGB for them.
 */
export function parseRGBA(text: string): RGBAColor | null {
  const channels =
    readFunction(text, "rgba", [CHANNEL, CHANNEL, CHANNEL, ALPHA]) ?? readHexadecimal(text, 8);
  return channels && new RGBAColor(...channels);
}

/**
 * A ratio of 0 gives own and 1 gives other; mix(0.2, 0.6, 0.25) is 0.15 + 0.15 = 0.3.
 */
function mix(own: number, other: number, ratio: number): number {
  return ratio * other + (1 - ratio) * own;
}
