import { equals } from "../array";
import { IllegalArgumentError } from "../errors";
import { expose } from "../expose";
import { type Equatable, isEqual } from "../protocols";
import { quoteCSS } from "../string";
import type { URI } from "../URI";
import { compareFonts, Font } from "./Font";
import { FontFile, type FontFileJSON } from "./FontFile";
import { FontStyle } from "./FontStyle";

export interface FontFamilyJSON {
  readonly name: string;
  readonly fonts: readonly FontFileJSON[];
}

/** A named set of fonts, from light to heavy. */
@expose("zirca.FontFamily")
export class FontFamily implements Equatable {
  private readonly fonts: readonly Font[];
  private readonly fontMap: ReadonlyMap<string, Font>;

  /** Of two files with the same style, the later one is found by style. */
  constructor(
    private readonly name: string,
    files: readonly FontFile[],
  ) {
    this.fonts = files.map((file) => new Font(this, file)).sort(compareFonts);
    this.fontMap = new Map(this.fonts.map((font) => [this.getStyleKey(font.getStyle()), font]));
  }

  /** Relative URLs of font files are resolved against `baseURI`. */
  static fromJSON(json: FontFamilyJSON, baseURI?: URI | null): FontFamily {
    return new FontFamily(
      json.name,
      json.fonts.map((file) => FontFile.fromJSON(file, baseURI)),
    );
  }

  toJSON(): FontFamilyJSON {
    return { name: this.name, fonts: this.fonts.map((font) => font.getFile().toJSON()) };
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (family) => this.name === family.name && equals(this.fonts, family.fonts),
    );
  }

  getName(): string {
    return this.name;
  }

  getFonts(): readonly Font[] {
    return this.fonts;
  }

  getStyles(): FontStyle[] {
    return this.fonts.map((font) => font.getStyle());
  }

  /** The weight, followed by "i" for italic styles. */
  getStyleKey(weightOrStyle: number | FontStyle, italic = false): string {
    return weightOrStyle instanceof FontStyle
      ? this.getStyleKey(weightOrStyle.getWeight(), weightOrStyle.isItalic())
      : `${weightOrStyle}${italic ? "i" : ""}`;
  }

  hasStyle(weightOrStyle: number | FontStyle, italic = false): boolean {
    return this.fontMap.has(this.getStyleKey(weightOrStyle, italic));
  }

  getFont(weightOrStyle: number | FontStyle, italic = false): Font {
    const key = this.getStyleKey(weightOrStyle, italic);
    const font = this.fontMap.get(key);
    if (font === undefined) throw new IllegalArgumentError(`No font found for style ${key}`);
    return font;
  }

  /** The same slant counts more than a close weight; the lighter of two equally close ones wins. */
  getNearestStyle(style: FontStyle): FontStyle | undefined {
    const hasOtherSlant = (own: FontStyle) => Number(own.isItalic() !== style.isItalic());
    const getDistance = (own: FontStyle) => Math.abs(own.getWeight() - style.getWeight());
    return this.getStyles().sort(
      (a, b) => hasOtherSlant(a) - hasOtherSlant(b) || getDistance(a) - getDistance(b),
    )[0];
  }

  /** One font-face rule a font. */
  toCSS(): string {
    const name = quoteCSS(this.name);
    return this.fonts
      .map((font) => `@font-face { font-family: ${name}; ${font.getFile().toCSS()} }\n`)
      .join("");
  }

  /** Makes the fonts available to a document until the returned function is called. */
  install(document: Document): () => void {
    const element = document.createElement("style");
    element.textContent = this.toCSS();
    document.body.append(element);
    return () => element.remove();
  }
}

const registeredFontFamilies = new Map<string, FontFamily>();

export function registerFontFamily(family: FontFamily): void {
  const name = family.getName();
  if (registeredFontFamilies.has(name)) {
    throw new IllegalArgumentError(`Font family '${name}' is already registered`);
  }
  registeredFontFamilies.set(name, family);
}

/** Those before one that fails stay registered. */
export function registerFontFamilies(families: Iterable<FontFamily>): void {
  for (const family of families) {
    registerFontFamily(family);
  }
}

export function unregisterFontFamily(family: FontFamily | string): void {
  const name = typeof family === "string" ? family : family.getName();
  if (!registeredFontFamilies.delete(name)) throw createNotRegisteredError(name);
}

export function unregisterFontFamilies(families: Iterable<FontFamily | string>): void {
  for (const family of families) {
    unregisterFontFamily(family);
  }
}

/** All registered families by name, in the order of the user's language. */
export function getFontFamilies(): FontFamily[] {
  return [...registeredFontFamilies.values()].sort((a, b) =>
    a.getName().localeCompare(b.getName()),
  );
}

export function getFontFamily(name: string): FontFamily {
  const family = registeredFontFamilies.get(name);
  if (family === undefined) throw createNotRegisteredError(name);
  return family;
}

function createNotRegisteredError(name: string): IllegalArgumentError {
  return new IllegalArgumentError(`Font family '${name}' is not registered`);
}
