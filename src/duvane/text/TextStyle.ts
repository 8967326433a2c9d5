/*
 * Describes how text looks by a font, a size and a color, and measures, outlines and paints text
 * accordingly. Measuring goes through the metrics of the font, to which each call passes this
 * style's size. The fields don't change after construction, so scaling gives a new style. The JSON
 * form leaves out a default size or color, and reading fills them in again.
 */
import { Color, RGBColor } from "@/zirca/Color";
import { Font, type FontJSON } from "@/zirca/font/Font";
import type { FontFamily } from "@/zirca/font/FontFamily";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { isEqual } from "@/zirca/protocols";
import { type FontMetrics, getFontMetrics } from "../font/FontMetrics";
import type { Path } from "../geometry/Path";

export interface TextStyleJSON {
  readonly font: FontJSON;
  readonly fontSize?: number;
  readonly color?: string;
}

/** How a text looks. Measures come out in the unit of the font size, in which the text is laid out. */
export class TextStyle {
  static readonly DEFAULT_FONT_SIZE = 12;
  static readonly DEFAULT_COLOR: Color = new RGBColor(0, 0, 0);

  constructor(
    private readonly font: Font,
    private readonly fontSize = TextStyle.DEFAULT_FONT_SIZE,
    private readonly color = TextStyle.DEFAULT_COLOR,
  ) {}

  static fromJSON(json: TextStyleJSON): TextStyle {
    // The constructor defaults step in for undefined, so a missing size becomes 12 while a stored
    // 0 stays 0. An empty color text counts as missing and gives black.
    return new TextStyle(
      Font.fromJSON(json.font),
      json.fontSize,
      json.color ? Color.fromJSON(json.color) : undefined,
    );
  }

  toJSON(): TextStyleJSON {
    // Spreading false adds no key, so a black style of size 12 is written with its font alone.
    return {
      font: this.font.toJSON(),
      ...(this.fontSize !== TextStyle.DEFAULT_FONT_SIZE && { fontSize: this.fontSize }),
      ...(!this.color.equals(TextStyle.DEFAULT_COLOR) && { color: this.color.toJSON() }),
    };
  }

  equals(other: unknown): boolean {
    return isEqual<TextStyle>(
      this,
      other,
      (style) =>
        this.font.equals(style.font) &&
        this.color.equals(style.color) &&
        this.fontSize === style.fontSize,
    );
  }

  getFont(): Font {
    return this.font;
  }

  getFontFamily(): FontFamily {
    return this.font.getFamily();
  }

  getFontSize(): number {
    return this.fontSize;
  }

  getColor(): Color {
    return this.color;
  }

  scaleFontSize(factor: number): TextStyle {
    // The product isn't rounded: 12 by a factor of 1.5 gives 18, by 1.1 about 13.2.
    return new TextStyle(this.font, this.fontSize * factor, this.color);
  }

  getFontMetrics(): FontMetrics {
    return getFontMetrics(this.font);
  }

  getAdvanceWidth(text: string): number {
    return this.getFontMetrics().getAdvanceWidth(text, this.fontSize);
  }

  getKerningValue(first: string, second: string): number {
    // The pair is looked up in one font, so a caller that joins two styles has to choose which of
    // them to ask.
    return this.getFontMetrics().getKerningValue(first, second, this.fontSize);
  }

  getAscender(): number {
    return this.getFontMetrics().getAscender(this.fontSize);
  }

  /** Negative below the baseline. */
  getDescender(): number {
    return this.getFontMetrics().getDescender(this.fontSize);
  }

  getPath(text: string): Path {
    return this.getFontMetrics().getPath(text, this.fontSize);
  }

  /** Fills the context's current path, always at full opacity. */
  draw(context: AnyCanvasContext2D, outline?: Path2D): void {
    context.fillStyle = this.color.toRGBA().toHTML();
    if (outline) context.fill(outline);
    else context.fill();
  }
}
