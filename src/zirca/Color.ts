import colorNames from "color-name";
import {
  type CMYK,
  cmykToRGB,
  type HSL,
  hslToRGB,
  type RGB,
  rgbToCMYK,
  rgbToHSL,
} from "./colorConversion";
import { IllegalArgumentError } from "./errors";
import { expose } from "./expose";
import { clamp } from "./math";
import { type Equatable, isEqual } from "./protocols";
import { toHex } from "./string";

/** Any colour. `toCSS` is for drawing, `toJSON` for storing, which keeps more of each component. */
export type Color = RGBColor | RGBAColor | HSLColor | HSLAColor | CMYKColor;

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
    return parsed(parseRGB(text), "RGB color", text);
  }

  static fromJSON(json: string): RGBColor {
    return RGBColor.fromString(json);
  }

  toCSS(): string {
    return `rgb(${this.getRGB().map(toByte)})`;
  }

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
    this.alpha = clamp(alpha, 0, 1);
  }

  static fromString(text: string): RGBAColor {
    return parsed(parseRGBA(text) ?? parseRGB(text)?.toRGBA(), "RGBA color", text);
  }

  static fromJSON(json: string): RGBAColor {
    return RGBAColor.fromString(json);
  }

  /** From 0xRRGGBBAA. */
  static fromUint32(value: number): RGBAColor {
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
    return `rgba(${this.getRGB().map(toByte)},${write(this.alpha, 3)})`;
  }

  toJSON(): string {
    return `rgba(${this.getRGB().map(toPercent)},${write(this.alpha, 5)})`;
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
    const dstShare = dst.alpha * (1 - this.alpha);
    const alpha = this.alpha + dstShare;
    if (alpha === 0) return new RGBAColor(0, 0, 0, 0);
    const over = (src: number, below: number) => (src * this.alpha + below * dstShare) / alpha;
    return new RGBAColor(
      over(this.red, dst.red),
      over(this.green, dst.green),
      over(this.blue, dst.blue),
      alpha,
    );
  }
}

/** Components are fractions of their full range, the hue one of a full turn. */
export abstract class AbstractHSLColor {
  protected readonly hue: number;
  protected readonly saturation: number;
  protected readonly lightness: number;

  constructor(hue = 0, saturation = 0, lightness = 0) {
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

  protected writeHSL(): string {
    return `${write(360 * this.hue, 3)},${toPercent(this.saturation)},${toPercent(this.lightness)}`;
  }
}

@expose("zirca.HSLColor")
export class HSLColor extends AbstractHSLColor implements Equatable {
  static fromString(text: string): HSLColor {
    return parsed(parseHSL(text), "HSL color", text);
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
    return parsed(parseHSLA(text) ?? parseHSL(text)?.toHSLA(), "HSLA color", text);
  }

  static fromJSON(json: string): HSLAColor {
    return HSLAColor.fromString(json);
  }

  getAlpha(): number {
    return this.alpha;
  }

  toCSS(): string {
    return `hsla(${this.writeHSL()},${write(this.alpha, 5)})`;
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
    return new RGBAColor(...hslToRGB(this.getHSL()), this.alpha);
  }

  toHSL(): HSLColor {
    return new HSLColor(...this.getHSL());
  }

  toHSLA(): HSLAColor {
    return this;
  }
}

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
    return parsed(parseCMYK(text), "CMYK color", text);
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
    return parsed(color, "color", value);
  },

  fromJSON(json: string): Color {
    return Color.fromString(json);
  },

  rgbToHSL,
  hslToRGB,
  rgbToCMYK,
} as const;

/** What a number in a colour text is divided by, without and with "%". An absent way is an error. */
interface Scale {
  readonly plain?: number;
  readonly percent?: number;
}

const CHANNEL: Scale = { plain: 255, percent: 100 };
const HUE: Scale = { plain: 360 };
const PERCENT: Scale = { percent: 100 };
const ALPHA: Scale = { plain: 1 };
const INK: Scale = { plain: 1, percent: 100 };

function parseRGB(text: string): RGBColor | null {
  const channels =
    readHexadecimal(text, 6) ??
    readHexadecimal(text, 3) ??
    readFunction(text, "rgb", [CHANNEL, CHANNEL, CHANNEL]);
  return channels && new RGBColor(...channels);
}

function parseRGBA(text: string): RGBAColor | null {
  const channels =
    readFunction(text, "rgba", [CHANNEL, CHANNEL, CHANNEL, ALPHA]) ?? readHexadecimal(text, 8);
  return channels && new RGBAColor(...channels);
}

function parseHSL(text: string): HSLColor | null {
  const components = readFunction(text, "hsl", [HUE, PERCENT, PERCENT]);
  return components && new HSLColor(...components);
}

function parseHSLA(text: string): HSLAColor | null {
  const components = readFunction(text, "hsla", [HUE, PERCENT, PERCENT, ALPHA]);
  return components && new HSLAColor(...components);
}

function parseCMYK(text: string): CMYKColor | null {
  const components = readFunction(text, "device-cmyk", [INK, INK, INK, INK]);
  return components && new CMYKColor(...components);
}

function parsed<C>(color: C | null | undefined, kind: string, text: string): C {
  if (!color) throw new IllegalArgumentError(`Unable to parse ${kind}: ${text}`);
  return color;
}

/** The fractions of a text such as "rgb(10%, 20, 3.5)", or null when it is not of that form. */
function readFunction(text: string, name: string, scales: readonly Scale[]): number[] | null {
  const match = /^\s*([a-z-]+)\s*\(([^()]*)\)\s*$/i.exec(text);
  const parts = match?.[2].split(",");
  if (match?.[1].toLowerCase() !== name || parts?.length !== scales.length) return null;
  const fractions = parts.map((part, i) => readFraction(part.trim(), scales[i]));
  return fractions.every((fraction) => fraction !== null) ? fractions : null;
}

/** A number without digits is 0. */
function readFraction(text: string, scale: Scale): number | null {
  const match = /^(\d*(?:\.\d+)?)\s*(%?)$/.exec(text);
  const divisor = match?.[2] ? scale.percent : scale.plain;
  return match && divisor ? Number(match[1]) / divisor : null;
}

/** The fractions of a text such as "#ff8000", or null when it has not this many digits. */
function readHexadecimal(text: string, digits: 3 | 6 | 8): number[] | null {
  const match = /^#([0-9a-f]+)$/i.exec(text.trim());
  if (match?.[1].length !== digits) return null;
  const pairs = digits === 3 ? match[1].replace(/./g, "$&$&") : match[1];
  return pairs.match(/../g)!.map((pair) => Number.parseInt(pair, 16) / 255);
}

/** The shortest text of the rounded number. */
function write(value: number, decimals: number): string {
  return String(Number(value.toFixed(decimals)));
}

function toPercent(fraction: number): string {
  return `${write(100 * fraction, 3)}%`;
}

function toByte(fraction: number): number {
  return Math.round(255 * fraction);
}

function mix(own: number, other: number, ratio: number): number {
  return ratio * other + (1 - ratio) * own;
}

/** Equal to five decimals, more than the JSON forms keep. */
function areClose(a: readonly number[], b: readonly number[]): boolean {
  return a.every((value, i) => Math.round(value * 100000) === Math.round(b[i] * 100000));
}
