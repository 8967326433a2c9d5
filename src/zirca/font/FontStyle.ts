/*
 * Describes a font's style as a numeric weight and a slant, with constants for the named weights.
 * JSON and text forms lead back to an equal style, though not always to the same object, so styles
 * are compared with `equals`. `compareFontStyles` gives the order in which a family keeps its
 * fonts.
 */
import { IllegalArgumentError } from "../errors";
import { expose } from "../expose";
import { i18n } from "../i18n";
import { type Equatable, isEqual } from "../protocols";
import { FontWeight, getFontWeightName } from "./FontWeight";

/** Regular and upright are left out. */
export interface FontStyleJSON {
  /**
   * Null means the same as leaving the field out; both give the regular weight.
   */
  readonly weight?: number | null;
  readonly italic?: boolean | null;
}

// Runs when the module loads, so the message is set before `getName` can ask for it.
i18n.setMessages({ "font-style.italic": { message: "Italic" } });

/** The weight and slant of a font. Immutable. */
@expose("zirca.FontStyle")
export class FontStyle implements Equatable {
  static readonly THIN = new FontStyle(FontWeight.THIN);
  static readonly THIN_ITALIC = new FontStyle(FontWeight.THIN, true);
  static readonly EXTRA_LIGHT = new FontStyle(FontWeight.EXTRA_LIGHT);
  static readonly EXTRA_LIGHT_ITALIC = new FontStyle(FontWeight.EXTRA_LIGHT, true);
  static readonly LIGHT = new FontStyle(FontWeight.LIGHT);
  static readonly LIGHT_ITALIC = new FontStyle(FontWeight.LIGHT, true);
  static readonly REGULAR = new FontStyle(FontWeight.REGULAR);
  static readonly REGULAR_ITALIC = new FontStyle(FontWeight.REGULAR, true);
  static readonly MEDIUM = new FontStyle(FontWeight.MEDIUM);
  static readonly MEDIUM_ITALIC = new FontStyle(FontWeight.MEDIUM, true);
  static readonly SEMI_BOLD = new FontStyle(FontWeight.SEMI_BOLD);
  static readonly SEMI_BOLD_ITALIC = new FontStyle(FontWeight.SEMI_BOLD, true);
  static readonly BOLD = new FontStyle(FontWeight.BOLD);
  static readonly BOLD_ITALIC = new FontStyle(FontWeight.BOLD, true);
  static readonly EXTRA_BOLD = new FontStyle(FontWeight.EXTRA_BOLD);
  static readonly EXTRA_BOLD_ITALIC = new FontStyle(FontWeight.EXTRA_BOLD, true);
  static readonly BLACK = new FontStyle(FontWeight.BLACK);
  static readonly BLACK_ITALIC = new FontStyle(FontWeight.BLACK, true);

  /**
   * Must come after the constants, since static fields are initialised from top to bottom. Kept in
   * the order of `compareFontStyles`; a new style has to go in its sorted place.
   */
  static readonly ALL: readonly FontStyle[] = [
    FontStyle.THIN,
    FontStyle.THIN_ITALIC,
    FontStyle.EXTRA_LIGHT,
    FontStyle.EXTRA_LIGHT_ITALIC,
    FontStyle.LIGHT,
    FontStyle.LIGHT_ITALIC,
    FontStyle.REGULAR,
    FontStyle.REGULAR_ITALIC,
    FontStyle.MEDIUM,
    FontStyle.MEDIUM_ITALIC,
    FontStyle.SEMI_BOLD,
    FontStyle.SEMI_BOLD_ITALIC,
    FontStyle.BOLD,
    FontStyle.BOLD_ITALIC,
    FontStyle.EXTRA_BOLD,
    FontStyle.EXTRA_BOLD_ITALIC,
    FontStyle.BLACK,
    FontStyle.BLACK_ITALIC,
  ];

  /**
   * The weight is not checked, so numbers between the named ones, such as 450, are allowed.
   */
  constructor(
    private readonly weight: number = FontWeight.REGULAR,
    private readonly italic = false,
  ) {}

  /**
   * Null or undefined gives the shared `REGULAR`, while an empty object gives a new style equal to
   * it.
   */
  static fromJSON(json?: FontStyleJSON | null): FontStyle {
    return json
      ? new FontStyle(json.weight ?? FontWeight.REGULAR, Boolean(json.italic))
      : FontStyle.REGULAR;
  }

  /** Reads "700" and "700-italic". */
  static fromString(text: string): FontStyle {
    // The anchors refuse anything around the number and the suffix. "700-italic" gives the groups
    // "700" and "-italic"; for "700" the second group is undefined, which means upright.
    const match = /^(\d+)(-italic)?$/.exec(text);
    if (match === null) throw new IllegalArgumentError(`Invalid font style: ${text}`);
    return new FontStyle(Number(match[1]), match[2] !== undefined);
  }

  /**
   * Spreading `false` adds nothing, so usual values leave no key: regular upright gives `{}`, and
   * 700 italic gives both fields.
   */
  toJSON(): FontStyleJSON {
    return {
      ...(this.weight !== FontWeight.REGULAR && { weight: this.weight }),
      ...(this.italic && { italic: true }),
    };
  }

  /**
   * The form that `fromString` reads. It differs from the "700i" keys of `FontFamily`, so the two
   * can't be swapped.
   */
  toString(): string {
    return this.italic ? `${this.weight}-italic` : String(this.weight);
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (style) => this.weight === style.weight && this.italic === style.italic,
    );
  }

  /** Whether the style is regular and upright. */
  isDefault(): boolean {
    return this.weight === FontWeight.REGULAR && !this.italic;
  }

  /** Other heavy weights are not bold. */
  isBold(): boolean {
    return this.weight === FontWeight.BOLD;
  }

  /** The name on screen. */
  getName(): string {
    const name = getFontWeightName(this.weight);
    return this.italic ? `${name} ${i18n.getMessage("font-style.italic")}` : name;
  }

  getWeight(): number {
    return this.weight;
  }

  isItalic(): boolean {
    return this.italic;
  }

  toCSS(): string {
    return `font-weight: ${this.weight}; font-style: ${this.italic ? "italic" : "normal"};`;
  }
}

/** Lighter styles first, and upright ones before italic ones of the same weight. */
export function compareFontStyles(a: FontStyle, b: FontStyle): number {
  // The slant only decides when the weights differ by 0: 400 italic against 700 gives -300, and
  // 700 against 700 italic gives 0 - 1 = -1, upright first.
  return a.getWeight() - b.getWeight() || Number(a.isItalic()) - Number(b.isItalic());
}
