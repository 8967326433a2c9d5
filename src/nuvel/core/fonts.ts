import { register } from "./registry";
import type { LocalizedString } from "./text/localized-string";

/** 12 points in millimetres. */
const DEFAULT_SIZE = 4.233;

export interface FontRecord {
  readonly name: string;
  readonly style: number;
  readonly size: number;
}

/** A font as a text uses it: family, bold and italic, size in millimetres. */
export class Font {
  static {
    register(this, "nuvel.Font");
  }

  static readonly PLAIN = 0;
  static readonly BOLD = 1;
  static readonly ITALIC = 2;

  constructor(
    private readonly name = fontRegistry.getDefaultFontName() ?? "Arial",
    private readonly style = Font.PLAIN,
    private readonly size = DEFAULT_SIZE,
  ) {}

  static fromObject(record: Partial<FontRecord>): Font {
    return new Font(record.name, record.style, record.size);
  }

  getName(): string {
    return this.name;
  }

  getStyle(): number {
    return this.style;
  }

  getSize(): number {
    return this.size;
  }

  isBold(): boolean {
    return (this.style & Font.BOLD) !== 0;
  }

  isItalic(): boolean {
    return (this.style & Font.ITALIC) !== 0;
  }

  equals(other: unknown): boolean {
    return (
      other instanceof Font &&
      this.name === other.name &&
      this.style === other.style &&
      this.size === other.size
    );
  }

  toObject(): FontRecord {
    return { name: this.name, style: this.style, size: this.size };
  }

  /** The value of the style property `font`, which canvases take too. */
  toCSS(): string {
    const family = this.name.replace(/["\\]/g, "\\$&");
    const style = `${this.isItalic() ? "italic " : ""}${this.isBold() ? "bold " : ""}`;
    return `${style}${this.size}mm "${family}"`;
  }
}

/** A font family that texts can be set in. */
export class FontDef {
  static {
    register(this, "nuvel.FontDef");
  }

  static readonly STYLE_PLAIN = 1;
  static readonly STYLE_BOLD = 2;
  static readonly STYLE_ITALIC = 4;
  static readonly STYLE_BOLD_ITALIC = 8;
  static readonly ALL_STYLES = 15;

  constructor(
    private readonly name: string,
    /** The faces that exist. */
    private readonly styles: number = FontDef.ALL_STYLES,
    private readonly displayName: LocalizedString | null = null,
  ) {}

  getName(): string {
    return this.name;
  }

  getLocalizedName(): string {
    return this.displayName?.get(null, this.name) ?? this.name;
  }

  createFont(size?: number, style?: number): Font {
    return new Font(this.name, style, size);
  }

  isWebFont(): boolean {
    return fontRegistry.getWebFont(this.name) !== null;
  }

  hasBold(): boolean {
    return (this.styles & FontDef.STYLE_BOLD) !== 0;
  }

  hasItalic(): boolean {
    return (this.styles & FontDef.STYLE_ITALIC) !== 0;
  }

  hasBoldItalic(): boolean {
    return (this.styles & FontDef.STYLE_BOLD_ITALIC) !== 0;
  }

  hasOnlyBold(): boolean {
    return this.styles === FontDef.STYLE_BOLD;
  }

  hasOnlyItalic(): boolean {
    return this.styles === FontDef.STYLE_ITALIC;
  }

  hasOnlyBoldItalic(): boolean {
    return this.styles === FontDef.STYLE_BOLD_ITALIC;
  }
}

/** A font that the page loads through a style sheet; an empty URL when its faces are declared. */
export class WebFont {
  static {
    register(this, "nuvel.WebFont");
  }

  constructor(
    private readonly name: string,
    private readonly styleSheet = "",
  ) {}

  getName(): string {
    return this.name;
  }

  getStyleSheet(): string {
    return this.styleSheet;
  }
}

/** The fonts that the older text editor and the older designs offer. */
export class FontRegistry {
  static {
    register(this, "nuvel.FontRegistry");
  }

  static readonly SORTORDER_ALPHABETIC = "alphabetic";

  private readonly definitions = new Map<string, FontDef>();
  private readonly webFonts = new Map<string, WebFont>();
  /** The names on offer, in order. */
  private index: readonly string[] = [];
  private defaultFontName: string | null = null;
  private sortOrder: string | null = null;

  registerFont(definition: FontDef): void {
    this.definitions.set(definition.getName(), definition);
    this.offer(definition.getName());
  }

  /** A web font that nobody has defined counts as having every face: the web view makes up the rest. */
  getFont(name: string): FontDef | null {
    return this.definitions.get(name) ?? (this.webFonts.has(name) ? new FontDef(name) : null);
  }

  registerWebFont(name: string, styleSheet = ""): void {
    this.webFonts.set(name, new WebFont(name, styleSheet));
    this.offer(name);
  }

  unregisterWebFont(name: string): void {
    this.webFonts.delete(name);
    if (!this.definitions.has(name)) {
      this.index = this.index.filter((offered) => offered !== name);
    }
  }

  getWebFont(name: string): WebFont | null {
    return this.webFonts.get(name) ?? null;
  }

  /** The web font that stands in for one that is not registered. */
  getDefaultWebFont(): WebFont | null {
    return this.webFonts.get(this.defaultFontName ?? "") ?? [...this.webFonts.values()][0] ?? null;
  }

  /** Offers just these fonts, in this order. */
  filterFonts(names: readonly string[]): void {
    this.index = [...new Set(names)];
  }

  getFonts(): FontDef[] {
    const fonts = this.index.flatMap((name) => {
      const font = this.getFont(name);
      if (!font) {
        console.warn(`Font not found or not registered: ${name}`);
      }
      return font ?? [];
    });
    return this.sortOrder === FontRegistry.SORTORDER_ALPHABETIC ? fonts.sort(compareNames) : fonts;
  }

  setDefaultFontName(name: string | null): void {
    this.defaultFontName = name;
  }

  getDefaultFontName(): string | null {
    return this.defaultFontName;
  }

  setSortOrder(order: string | null): void {
    this.sortOrder = order;
  }

  /** Forgets the definitions and what was on offer. */
  clear(): void {
    this.definitions.clear();
    this.index = [];
  }

  private offer(name: string): void {
    if (!this.index.includes(name)) {
      this.index = [...this.index, name];
    }
  }
}

function compareNames(a: FontDef, b: FontDef): number {
  const [left, right] = [a.getLocalizedName(), b.getLocalizedName()];
  return left < right ? -1 : Number(left > right);
}

export const fontRegistry = new FontRegistry();
