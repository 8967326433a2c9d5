import { IllegalArgumentError } from "./errors";
import { register } from "./registry";

const number = String.raw`\s*(\d+(?:\.\d+)?|\.\d+)\s*`;
const integer = String.raw`\s*(\d+)\s*`;
const cmyk = new RegExp(`^\\s*cmyk\\(${number},${number},${number},${number}\\)\\s*$`, "i");
const rgba = new RegExp(`^\\s*rgba\\(${integer},${integer},${integer},${number}\\)\\s*$`, "i");
const rgb = new RegExp(`^\\s*rgb\\(${integer},${integer},${integer}\\)\\s*$`, "i");
const shortHex = /^\s*#([\da-f])([\da-f])([\da-f])\s*$/i;
const longHex = /^\s*#([\da-f]{2})([\da-f]{2})([\da-f]{2})\s*$/i;

/** Channels and alpha run from 0 to 255. */
export class Color {
  static {
    register(this, "nuvel.Color");
  }

  constructor(
    private readonly red = 0,
    private readonly green = 0,
    private readonly blue = 0,
    private readonly alpha = 255,
  ) {}

  static fromString(text: string): Color {
    const inks = CMYKColor.fromString(text);
    if (inks) {
      return inks;
    }
    let parts = rgba.exec(text);
    if (parts) {
      return new Color(+parts[1], +parts[2], +parts[3], +parts[4] * 255);
    }
    parts = rgb.exec(text);
    if (parts) {
      return new Color(+parts[1], +parts[2], +parts[3]);
    }
    parts = shortHex.exec(text);
    if (parts) {
      return Color.fromHex(parts.slice(1).map((digit) => digit + digit));
    }
    parts = longHex.exec(text);
    if (parts) {
      return Color.fromHex(parts.slice(1));
    }
    throw new IllegalArgumentError(`Unable to parse color string: ${text}`);
  }

  private static fromHex([red, green, blue]: string[]): Color {
    return new Color(parseInt(red, 16), parseInt(green, 16), parseInt(blue, 16));
  }

  /** All three from 0 to 1; the hue turns, so that 1 is 0 again. */
  static getHSBColor(hue: number, saturation: number, brightness: number): Color {
    const sector = (hue - Math.floor(hue)) * 6;
    const fraction = sector - Math.floor(sector);
    const b = brightness;
    const p = b * (1 - saturation);
    const q = b * (1 - saturation * fraction);
    const t = b * (1 - saturation * (1 - fraction));
    const [red, green, blue] = [
      [b, t, p],
      [q, b, p],
      [p, b, t],
      [p, q, b],
      [t, p, b],
      [b, p, q],
    ][Math.floor(sector)].map((channel) => Math.trunc(channel * 255 + 0.5));
    return new Color(red, green, blue);
  }

  /** The opaque colour that lies the ratio's share of the way from `a` to `b`. */
  static interim(a: Color, b: Color, ratio: number): Color {
    const mix = (from: number, to: number) =>
      Math.floor(Math.min(255, Math.max(0, from + (to - from) * ratio)));
    return new Color(mix(a.red, b.red), mix(a.green, b.green), mix(a.blue, b.blue));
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

  getAlpha(): number {
    return this.alpha;
  }

  /** "#" and six digits: what every HTML attribute and the server's text renderer reads. The alpha is lost. */
  toHTML(): string {
    const digits = [this.red, this.green, this.blue].map((channel) =>
      Math.round(channel).toString(16).padStart(2, "0"),
    );
    return `#${digits.join("")}`;
  }

  toCSS(): string {
    if (this.alpha === 255) {
      return this.toHTML();
    }
    const channels = [this.red, this.green, this.blue].map(Math.round);
    return `rgba(${channels.join(",")},${this.alpha / 255})`;
  }

  equals(other: unknown): boolean {
    return (
      other instanceof Color &&
      other.constructor === this.constructor &&
      this.toString() === other.toString()
    );
  }

  clone(): this {
    return this;
  }

  /** Stored designs keep this text; `fromString` reads it back. */
  toString(): string {
    return this.toCSS();
  }
}

/** `Color` without its static side: `fromString` of the subclass returns null where that of the base raises. */
const RGB = Color as new (red: number, green: number, blue: number) => Color;

/** A colour for print, its inks in percent; on the screen it shows as the plain conversion to RGB. */
export class CMYKColor extends RGB {
  static {
    register(this, "nuvel.CMYKColor");
  }

  constructor(
    private readonly cyan: number,
    private readonly magenta: number,
    private readonly yellow: number,
    private readonly black: number,
  ) {
    const light = (ink: number) => Math.round(255 * (1 - ink / 100) * (1 - black / 100));
    super(light(cyan), light(magenta), light(yellow));
  }

  /** Null for any other notation, which `Color.fromString` reads. */
  static fromString(text: string): CMYKColor | null {
    const parts = cmyk.exec(text);
    return parts && new CMYKColor(+parts[1], +parts[2], +parts[3], +parts[4]);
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

  override toString(): string {
    return `cmyk(${this.cyan},${this.magenta},${this.yellow},${this.black})`;
  }
}
