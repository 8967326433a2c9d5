import type { Alignment } from "@/duvane/text/TextBlock";
import { TextDocument } from "@/duvane/text/TextDocument";
import { Color } from "@/zirca/Color";
import { Font, type FontJSON } from "@/zirca/font/Font";
import type { AutoSizeMode, TextElement, VerticalAlignment } from "../TextElement";
import {
  PageElementLayout,
  type PageElementLayoutArgs,
  type PageElementLayoutJSON,
  pageElementLayout,
  TEXT_ELEMENT_TYPE,
} from "./PageElementLayout";

interface TextSettings {
  readonly alignment?: Alignment | null;
  readonly verticalAlignment?: VerticalAlignment | null;
  readonly fontSize?: number | null;
  readonly autoSizeMode?: AutoSizeMode | null;
}

export interface TextElementLayoutArgs extends PageElementLayoutArgs, TextSettings {
  readonly font?: Font | null;
  readonly color?: Color | null;
}

export interface TextElementLayoutJSON extends PageElementLayoutJSON, TextSettings {
  readonly font?: FontJSON | null;
  readonly color?: string | null;
}

/** The slot of a text, which may decide its style too. */
@pageElementLayout(TEXT_ELEMENT_TYPE)
export class TextElementLayout extends PageElementLayout {
  private readonly alignment: Alignment | null;
  private readonly verticalAlignment: VerticalAlignment | null;
  private readonly fontSize: number | null;
  private readonly autoSizeMode: AutoSizeMode | null;
  private readonly font: Font | null;
  private readonly color: Color | null;

  constructor(args: TextElementLayoutArgs) {
    super(args);
    this.alignment = args.alignment ?? null;
    this.verticalAlignment = args.verticalAlignment ?? null;
    this.fontSize = args.fontSize ?? null;
    this.autoSizeMode = args.autoSizeMode ?? null;
    this.font = args.font ?? null;
    this.color = args.color ?? null;
  }

  static override fromJSON(json: TextElementLayoutJSON): TextElementLayout {
    const { alignment, verticalAlignment, fontSize, autoSizeMode, font, color } = json;
    return new TextElementLayout({
      ...PageElementLayout.buildBaseArgs(json),
      alignment,
      verticalAlignment,
      fontSize,
      autoSizeMode,
      font: font && Object.keys(font).length > 0 ? Font.fromJSON(font) : null,
      color: color == null ? null : Color.fromJSON(color),
    });
  }

  /** A new document holds one empty line, so that there is something to carry a style. */
  static getOrCreateDocument(element: TextElement): TextDocument {
    const own = element.getDocument();
    if (own !== null) return own;
    const document = TextDocument.fromPlainText("\n");
    element
      .setDocument(document)
      .catch((error) => console.error("Unable to load the font of a new text", error));
    return document;
  }

  override toJSON(): TextElementLayoutJSON {
    const { alignment, verticalAlignment, fontSize, autoSizeMode, color, font } = this;
    return {
      ...super.toJSON(),
      type: TEXT_ELEMENT_TYPE,
      ...(alignment !== null && { alignment }),
      ...(verticalAlignment !== null && { verticalAlignment }),
      ...(fontSize !== null && { fontSize }),
      ...(autoSizeMode !== null && { autoSizeMode }),
      ...(color !== null && { color: color.toJSON() }),
      ...(font !== null && { font: font.toJSON() }),
    };
  }

  getAlignment(): Alignment | null {
    return this.alignment;
  }

  getVerticalAlignment(): VerticalAlignment | null {
    return this.verticalAlignment;
  }

  getFontSize(): number | null {
    return this.fontSize;
  }

  getAutoSizeMode(): AutoSizeMode | null {
    return this.autoSizeMode;
  }

  getFont(): Font | null {
    return this.font;
  }

  getColor(): Color | null {
    return this.color;
  }

  /** Leaves the text's look as it is. */
  place(element: TextElement, applyToPageGroup = false): void {
    // Before the place: whether the text may size itself there is up to the slot.
    element.setRestrictions(this.getRestrictions());
    super.apply(element, applyToPageGroup);
    // The text has sized itself meanwhile, starting from the height it came with.
    this.applyRectangle(element, applyToPageGroup);
  }

  override apply(element: TextElement, applyToPageGroup = false): void {
    this.style(element);
    element.setTextScaling(1);
    // Comes last: the size that the text then takes depends on its look, and above all on how it is to size itself.
    this.place(element, applyToPageGroup);
  }

  private style(element: TextElement): void {
    if (this.verticalAlignment !== null) element.setVerticalAlignment(this.verticalAlignment);
    if (this.autoSizeMode !== null) element.setAutoSizeMode(this.autoSizeMode);

    // A font or a colour alone has no effect; operators' layouts were made that way.
    if (this.fontSize === null && this.alignment === null) return;
    const document = TextElementLayout.getOrCreateDocument(element);
    if (this.fontSize !== null) document.setFontSize(this.fontSize);
    if (this.alignment !== null) document.setAlignment(this.alignment);
    if (this.font !== null) document.setFont(this.font);
    if (this.color !== null) document.setColor(this.color);
  }
}
