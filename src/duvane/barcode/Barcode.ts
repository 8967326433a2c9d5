import renderBarcode from "jsbarcode";
import { Color, RGBColor } from "@/zirca/Color";
import { error, RuntimeException } from "@/zirca/errors";
import { Font, type FontJSON } from "@/zirca/font/Font";
import { createCanvasContext2D, createImage } from "@/zirca/graphics";
import { equals } from "@/zirca/object";
import { quoteCSS } from "@/zirca/string";
import { CodeModel } from "./CodeModel";

export interface BarcodeJSON {
  readonly data?: string;
  /** Left out for "auto". */
  readonly format?: string;
  /** Left out for black. */
  readonly color?: string;
  readonly font?: FontJSON;
}

/** Data that a symbology can't encode, or a symbology that nobody knows. */
@error("BarcodeException")
export class BarcodeException extends RuntimeException {}

const AUTO = "auto";
const BLACK = new RGBColor(0, 0, 0);
const FONT_SIZE = 100;

/** A linear barcode with its data written below it. */
export class Barcode extends CodeModel {
  private loadedFont: Font | null = null;

  constructor(
    data = "",
    /** The name of a symbology, such as "ean13", or "auto". */
    private format = AUTO,
    color: Color = BLACK,
    private font: Font | null = null,
  ) {
    super(data, color);
  }

  static fromJSON(json: BarcodeJSON): Barcode {
    return new Barcode(
      json.data,
      json.format,
      json.color === undefined ? undefined : Color.fromJSON(json.color),
      json.font && Font.fromJSON(json.font),
    );
  }

  toJSON(): BarcodeJSON {
    return {
      data: this.getData(),
      ...(this.format !== AUTO && { format: this.format }),
      ...(!this.getColor().equals(BLACK) && { color: this.getColor().toJSON() }),
      ...(this.font !== null && { font: this.font.toJSON() }),
    };
  }

  getFormat(): string {
    return this.format;
  }

  setFormat(format: string): this {
    if (format === this.format) return this;
    this.format = format;
    return this.change();
  }

  getFont(): Font | null {
    return this.font;
  }

  setFont(font: Font | null): this {
    if (equals(font, this.font)) return this;
    this.font = font;
    return this.change();
  }

  protected override hasSameSettings(other: Barcode): boolean {
    return other.format === this.format && equals(other.font, this.font);
  }

  /** A canvas draws with a fallback font instead of waiting. */
  override loadResources(): Promise<unknown> | null {
    const { font } = this;
    if (font === null || font === this.loadedFont) return null;
    return document.fonts
      .load(`${FONT_SIZE}px ${quoteCSS(font.getName())}`)
      .catch((error: unknown) => console.warn("Unable to load the font of a barcode:", error))
      .then(() => {
        this.loadedFont = font;
      });
  }

  protected override render(): HTMLImageElement {
    // The renderer gives the canvas the size that the symbol needs.
    const context = createCanvasContext2D(320, 200);
    const font = this.font === null ? "monospace" : quoteCSS(this.font.getName());
    context.font = `${FONT_SIZE}px ${font}`;
    // The renderer's own picture ends at the baseline, and cuts off letters and old-style figures.
    const descent = context.measureText(this.getData()).actualBoundingBoxDescent;
    try {
      renderBarcode(context.canvas, this.getData(), {
        // Without a format the renderer chooses one.
        ...(this.format !== AUTO && { format: this.format }),
        lineColor: this.getColor().toRGBA().toCSS(),
        background: "rgba(0, 0, 0, 0)",
        margin: 0,
        marginBottom: Math.max(0, Math.ceil(descent)),
        textMargin: 10,
        width: 10,
        fontSize: FONT_SIZE,
        height: 500,
        font,
      });
    } catch (failure) {
      throw new BarcodeException(String(failure), failure);
    }
    return createImage(context.canvas);
  }
}
