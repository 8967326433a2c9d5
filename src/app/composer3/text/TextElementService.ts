import { Injectable } from "@angular/core";
import { isLostOnPaper } from "@/composer/composition/readableTexts";
import { type Alignment, AutoSizeMode, type TextElement } from "@/composer/composition/TextElement";
import { hasFontMetrics, loadFontMetrics } from "@/duvane/font/FontMetrics";
import { TextDocument } from "@/duvane/text/TextDocument";
import type { Color } from "@/zirca/Color";
import type { Font } from "@/zirca/font/Font";
import type { FontFamily } from "@/zirca/font/FontFamily";
import { FontStyle } from "@/zirca/font/FontStyle";

interface LastUsedValues {
  font?: Font;
  color?: Color;
  alignment?: Alignment;
  size?: number;
}

/**
 * Changes a text as a whole, by one undoable swap of its document, and remembers the look last chosen for the
 * next new text. Callers commit.
 */
@Injectable({ providedIn: "root" })
export class TextElementService {
  private lastUsed: LastUsedValues = {};

  setText(element: TextElement, text: string): Promise<void> {
    return this.change(element, (document) => document.setText(text));
  }

  setAlignment(element: TextElement, alignment: Alignment): Promise<void> {
    this.lastUsed.alignment = alignment;
    return this.change(element, (document) => document.setAlignment(alignment));
  }

  setColor(element: TextElement, color: Color): Promise<void> {
    this.lastUsed.color = color;
    return this.change(element, (document) => document.setColor(color));
  }

  setSize(element: TextElement, size: number): Promise<void> {
    this.lastUsed.size = size;
    return this.change(element, (document) => document.setFontSize(size));
  }

  async setFont(
    element: TextElement,
    family: FontFamily,
    style = FontStyle.REGULAR,
  ): Promise<void> {
    const font = family.getFont(style);
    this.lastUsed.font = font;
    // The document is copied afterwards, so that what is typed while the font loads stays.
    if (!hasFontMetrics(font)) await loadFontMetrics(font);
    await this.change(element, (document) => document.setFont(font));
  }

  getColor(element: TextElement): Color | null {
    return element.getDocument()?.getFirstBlock()?.getFirstFragment()?.getColor() ?? null;
  }

  getFirstFont(element: TextElement): Font | null {
    const [font = null] = element.getDocument()?.getFonts() ?? [];
    return font;
  }

  async initLastUsedValues(element: TextElement): Promise<void> {
    const { font, color, alignment, size } = this.lastUsed;
    const sizesItself =
      element.getAutoSizeMode() === AutoSizeMode.SCALE_TEXT ||
      (element.isOnPage() && element.getPage().isAutoLayouting());
    if (font) {
      await this.setFont(element, font.getFamily(), font.getStyle()).catch((error) =>
        console.warn("The font last chosen is not available:", error),
      );
    }
    if (color && !isLostOnPaper(color, element)) await this.setColor(element, color);
    if (alignment) await this.setAlignment(element, alignment);
    if (size && !sizesItself) await this.setSize(element, size);
  }

  forgetLastUsedValues(): void {
    this.lastUsed = {};
  }

  deleteFromPage(element: TextElement): void {
    element.getPage().removeElement(element);
  }

  initOrCloneTextDocument(element: TextElement): TextDocument {
    return element.getDocument()?.clone() ?? new TextDocument();
  }

  private async change(
    element: TextElement,
    edit: (document: TextDocument) => void,
  ): Promise<void> {
    const document = this.initOrCloneTextDocument(element);
    edit(document);
    // Choosing again what is chosen would leave an undo step that undoes nothing.
    if (!document.equals(element.getDocument())) await element.setDocument(document);
  }
}
