import { IllegalStateError } from "../errors";
import { expose } from "../expose";
import { type Equatable, isEqual } from "../protocols";
import { type FontFamily, getFontFamily } from "./FontFamily";
import type { FontFile } from "./FontFile";
import { compareFontStyles, FontStyle, type FontStyleJSON } from "./FontStyle";

export interface FontJSON {
  /** The name of a registered family. */
  readonly family: string;
  /** Left out for the default style. */
  readonly style?: FontStyleJSON | null;
}

/** One style of a family. Families create their fonts; everyone else shares them. */
@expose("zirca.Font")
export class Font implements Equatable {
  constructor(
    private readonly family: FontFamily,
    private readonly file: FontFile,
  ) {}

  /** The family must be registered and have exactly this style. */
  static fromJSON(json: FontJSON): Font {
    return getFont(json.family, FontStyle.fromJSON(json.style));
  }

  toJSON(): FontJSON {
    const family = this.getName();
    const style = this.getStyle();
    return style.isDefault() ? { family } : { family, style: style.toJSON() };
  }

  /** Fonts of the same file are equal, whatever their families are called. */
  equals(other: unknown): boolean {
    return isEqual(this, other, (font) => this.file.equals(font.file));
  }

  getName(): string {
    return this.family.getName();
  }

  getFile(): FontFile {
    return this.file;
  }

  getFamily(): FontFamily {
    return this.family;
  }

  getStyle(): FontStyle {
    return this.file.getStyle();
  }
}

let defaultFont: Font | null = null;

export function compareFonts(a: Font, b: Font): number {
  return compareFontStyles(a.getStyle(), b.getStyle());
}

/** The font of a registered family. */
export function getFont(familyName: string, style: FontStyle = FontStyle.REGULAR): Font {
  return getFontFamily(familyName).getFont(style);
}

/** Sets the font of texts that have none. */
export function setDefaultFont(font: Font): void {
  defaultFont = font;
}

export function getDefaultFont(): Font {
  if (defaultFont === null) throw new IllegalStateError("No default font set");
  return defaultFont;
}
