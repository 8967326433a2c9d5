import type { FontRecord } from "@/nuvel/core/fonts";
import { TextOverflowProblem } from "../checks/problems";
import { setProblem } from "../checks/set-problem";
import {
  Element,
  ElementError,
  type ElementProperties,
  type ElementRecord,
  ElementType,
  isQuarterTurn,
  readProperties,
} from "../elements/element";
import { readText } from "../model/stored-values";
import {
  Alignment,
  createHTML,
  filterFonts,
  parseHTML,
  parseMillimeters,
  simplifyQuotes,
  type TextProperties,
} from "./html";
import {
  ClientRenderedServerStoredTextImage,
  createRuntimeTextImage,
  createTextImage,
  getRuntimeTextImageClass,
  ServerRenderedTextImage,
  StoredTextImage,
  type TextImage,
  type TextPicture,
} from "./text-images";

/** Millimetres. */
export const MIN_FONT_SIZE = 2;
/** In font sizes, where a text has none of its own. */
export const LINE_HEIGHT = 1.2;
/** How a text gets smaller while it doesn't fit, and the pixels that are enough to ask. */
const SHRINKING = { factor: 0.9, imageSize: 128 };

interface TextMembers {
  readonly isCreatedByClient?: boolean;
  /** HTML. */
  readonly text?: string | null;
  readonly alignment?: Alignment | null;
  /** A number followed by "mm". */
  readonly lineHeight?: string | null;
  readonly autoResize?: boolean;
  readonly textImageId?: string | null;
  readonly textImageClass?: string | null;
}

export interface TextElementRecord extends ElementRecord, TextMembers {
  readonly color?: string | null;
  readonly font?: FontRecord | null;
}

export interface TextElementProperties extends ElementProperties, TextMembers {
  readonly color?: nuvel.Color | null;
  readonly font?: nuvel.Font | null;
}

/** A short text. Its own font, colour, alignment and line height hold where its HTML says nothing. */
export class TextElement extends Element {
  static {
    Element.kinds.set(ElementType.TEXT, this);
  }

  static readonly Type = { SERVER_RENDERD: "SERVER_RENDERD", CLIENT_RENDERED: "CLIENT_RENDERED" };
  static readonly parseHTML = parseHTML;
  static readonly createHTML = createHTML;

  private html: string;
  private parsed: Readonly<TextProperties> | null = null;
  private color: nuvel.Color;
  private font: nuvel.Font;
  private alignment: Alignment;
  private lineHeight: string | null;
  private readonly autoResize: boolean;
  private readonly isCreatedByClient: boolean;
  private textImageId: string | null;
  private textImage: TextImage;
  /** What the text image shows. Unset while the element is being made. */
  private renderState?: string;
  /** Whether the end of the text is cut off; null until its picture tells. */
  private overflow: boolean | null = null;

  constructor(properties: TextElementProperties) {
    super(ElementType.TEXT, properties);
    this.html = simplifyQuotes(properties.text ?? "");
    this.color = properties.color ?? new nuvel.Color();
    this.font = this.validateFont(properties.font ?? new nuvel.Font());
    this.alignment = properties.alignment ?? Alignment.START;
    this.lineHeight = properties.lineHeight ?? null;
    this.autoResize = properties.autoResize ?? false;
    this.textImageId = properties.textImageId ?? null;
    this.isCreatedByClient = properties.isCreatedByClient ?? this.textImageId !== null;
    const { isCreatedByClient, textImageId } = this;
    this.textImage = createTextImage(
      this,
      isCreatedByClient,
      textImageId,
      properties.textImageClass,
    );
    if (this.html && !(this.textImage instanceof StoredTextImage)) this.validateFontsInText();
    this.renderState = this.getRenderState();
  }

  static override fromObject(record: TextElementRecord): TextElement {
    const { textImageId, lineHeight } = record;
    return new TextElement({
      ...readProperties(record),
      isCreatedByClient: Boolean(record.isCreatedByClient),
      text: readText("text", record.text ?? ""),
      color: record.color ? nuvel.Color.fromString(record.color) : null,
      font: record.font && nuvel.Font.fromObject(record.font),
      alignment: record.alignment,
      lineHeight: lineHeight && readText("line height", lineHeight),
      autoResize: record.autoResize,
      textImageId: textImageId && readText("text image id", textImageId),
      textImageClass: record.textImageClass,
    });
  }

  private getMembers(): TextMembers {
    const { isCreatedByClient, alignment, lineHeight, autoResize, textImageId } = this;
    const textImageClass = this.textImage.getClassName();
    return { isCreatedByClient, alignment, lineHeight, autoResize, textImageId, textImageClass };
  }

  override toObject(): TextElementRecord {
    const { html: text, font, color } = this;
    // The HTML of an empty text is left out, and its look may stand there alone.
    const stored = this.isEmpty() ? { text: "", ...this.getLook() } : { text, font, color };
    return {
      ...super.toObject(),
      ...this.getMembers(),
      ...stored,
      color: stored.color.toString(),
      font: stored.font.toObject(),
    };
  }

  override clone(): TextElement {
    const { html: text, color, font } = this;
    const copy = new TextElement({
      ...this.getProperties(),
      ...this.getMembers(),
      text,
      color,
      font,
    });
    copy.overflow = this.overflow;
    return copy;
  }

  override remember(): () => void {
    const restoreElement = super.remember();
    const { html, color, font, alignment, lineHeight, textImage, textImageId } = this;
    return () => {
      Object.assign(this, { html, color, font, alignment, lineHeight, parsed: null });
      restoreElement();
      this.change();
      if (textImage !== this.textImage) this.replaceImage(textImage, textImageId);
    };
  }

  getHtml(): string {
    return this.html;
  }

  setHtml(html: string): void {
    const text = this.getText();
    this.html = simplifyQuotes(this.normalizeSpineText(html));
    this.parsed = null;
    if (this.getText() !== text) this.setOwn(true);
    this.beginUpdate();
    this.setError(null);
    this.validateFontsInText();
    this.change().endUpdate();
  }

  private parse(): Readonly<TextProperties> {
    this.parsed ??= parseHTML(this.html);
    return this.parsed;
  }

  /** Without markup; line breaks part the lines. */
  getText(): string {
    return this.parse().text;
  }

  /** Keeps the formatting. */
  setText(text: string): void {
    this.setHtml(createHTML({ ...this.getFormatting(), text }));
  }

  /** The formatting as it is seen: that of the HTML, completed by the element's own. */
  getFormatting() {
    const { font } = this;
    const parsed = this.parse();
    return {
      alignment: parsed.alignment ?? this.alignment,
      fontFamily: parsed.fontFamily ?? font.getName(),
      italic: parsed.italic ?? font.isItalic(),
      bold: parsed.bold ?? font.isBold(),
      lineHeight: parsed.lineHeight ?? parseMillimeters(this.lineHeight),
      fontSize: parsed.fontSize ?? font.getSize(),
      color: parsed.color ?? this.color,
    };
  }

  /** The formatting in the form of the element's own. */
  private getLook() {
    const { fontFamily, bold, italic, fontSize, lineHeight, color, alignment } =
      this.getFormatting();
    const style = (bold ? nuvel.Font.BOLD : 0) | (italic ? nuvel.Font.ITALIC : 0);
    const font = this.validateFont(new nuvel.Font(fontFamily, style, fontSize));
    const distance = lineHeight === null ? null : `${lineHeight}mm`;
    // On a spine the element's own is the spine's width, also below a larger text.
    const own = this.isSpineText() ? this.lineHeight : null;
    return { font, color, alignment, lineHeight: own ?? distance };
  }

  /** Makes the formatting of the HTML the element's own, where it outlasts the text. */
  adoptFormatting(): void {
    Object.assign(this, this.getLook());
    this.change();
  }

  /** Null removes the style. */
  setHtmlAttribute<Name extends Exclude<keyof TextProperties, "text">>(
    name: Name,
    value: TextProperties[Name],
  ): void {
    this.setHtml(createHTML({ ...this.parse(), [name]: value }));
  }

  /** Its lines keep their distance in proportion: else large ones would overlap. */
  scaleText(factor: number): void {
    const { fontSize, lineHeight } = this.getFormatting();
    const size = fontSize * factor;
    this.setFont(new nuvel.Font(this.font.getName(), this.font.getStyle(), size));
    if (this.html) this.setHtmlAttribute("fontSize", size);
    // A spine's text is centred by its line height, which is the spine's width.
    if (!lineHeight || this.isSpineText()) return;
    this.setLineHeight(`${lineHeight * factor}mm`);
    if (this.html) this.setHtmlAttribute("lineHeight", lineHeight * factor);
  }

  override isEmpty(): boolean {
    return this.getText().trim() === "";
  }

  /** What is written next looks the same. */
  clear(): void {
    this.adoptFormatting();
    this.setHtml("");
  }

  /** Its text may be edited even where the element is fixed. */
  override isSelectable(): boolean {
    return true;
  }

  getFont(): nuvel.Font {
    return this.font;
  }

  setFont(font: nuvel.Font): void {
    this.font = this.validateFont(font);
    this.change();
  }

  getColor(): nuvel.Color {
    return this.color;
  }

  setColor(color: nuvel.Color): void {
    this.color = color;
    this.change();
  }

  getAlignment(): Alignment {
    return this.alignment;
  }

  setAlignment(alignment: Alignment): void {
    this.alignment = alignment;
    this.change();
  }

  getLineHeight(): string | null {
    return this.lineHeight;
  }

  /** A number followed by "mm". */
  setLineHeight(lineHeight: string | null): void {
    this.lineHeight = lineHeight;
    this.change();
  }

  isAutoResize(): boolean {
    return this.autoResize;
  }

  /** The font, or the default one in its size and style when it isn't offered. */
  validateFont(font: nuvel.Font): nuvel.Font {
    const { fontRegistry } = nuvel;
    if (fontRegistry.getWebFont(font.getName())) return font;
    const name =
      fontRegistry.getDefaultFontName() ?? fontRegistry.getDefaultWebFont()?.getName() ?? "Arial";
    const family = fontRegistry.getFont(name);
    if (!family) throw new nuvel.IllegalStateError(`No font found with name=${name}`);
    console.log("Font %s is not registered, use %s instead.", font.getName(), name);
    return family.createFont(font.getSize(), font.getStyle());
  }

  validateFontsInText(): void {
    let isFontMissing = false;
    this.html = filterFonts(this.html, (family) => {
      if (nuvel.fontRegistry.getWebFont(family)) return true;
      console.log("Font %s is not registered, remove it from CSS.", family);
      isFontMissing = true;
      return false;
    });
    this.parsed = null;
    if (isFontMissing) this.setError(ElementError.MISSING_FONT);
  }

  /** Whether it runs along the spine of a cover. */
  isSpineText(): boolean {
    const page = this.getPage();
    const spine = this.getComposition()?.getSpineSize();
    if (!page?.isCover() || !spine || !isQuarterTurn(this.getRotation())) return false;
    return Math.abs(this.getX() - page.getWidth() / 2) <= spine / 2;
  }

  /** Gives a spine's text a line height with which it stays on the spine and doesn't overlap itself. */
  normalizeSpineText(html: string): string {
    const minimum = parseMillimeters(this.lineHeight);
    const isOnSpine = this.getPage() ? this.isSpineText() : isQuarterTurn(this.getRotation());
    if (minimum === null || !isOnSpine || !html) return html;
    const parsed = parseHTML(html);
    const lineHeight = parsed.lineHeight ?? minimum;
    const size = parsed.fontSize ?? this.font.getSize();
    const normalize = (reason: string, normalized: number) => {
      console.log(`Cover text with ${reason} => normalizing lineHeight to ${normalized}`);
      return createHTML({ ...parsed, lineHeight: normalized });
    };
    if (lineHeight < size) {
      return normalize(`lineHeight(${lineHeight}) smaller than fontSize(${size})`, size);
    }
    if (size <= minimum && lineHeight > minimum) {
      return normalize(`fontSize(${size}) smaller than minLineHeight(${minimum})`, minimum);
    }
    return html;
  }

  /** Where the page has text constraints, the whole text keeps within them. */
  override correctPlacing(): void {
    const page = this.getPage();
    const insets = page?.getTextConstraints();
    if (!page || !insets) {
      super.correctPlacing();
      return;
    }
    const { width, height } = page.getSize().subInsets(insets).toObject();
    const allowed = new nuvel.graphics.Bounds2(insets.getLeft(), insets.getTop(), width, height);
    this.setBox(this.getBox().constrain(allowed));
  }

  /** All that the text image depends on. */
  getRenderState(): string {
    const { html, color, font, alignment, lineHeight } = this;
    return [this.getSize(), color, font.toCSS(), alignment, lineHeight, html].join("|");
  }

  override change(): this {
    const state = this.renderState && this.getRenderState();
    if (state !== this.renderState) {
      this.renderState = state;
      this.overflow = null;
      // An image of the former text must never be printed.
      if (this.textImage instanceof StoredTextImage) this.useRuntimeTextImage();
    }
    return super.change();
  }

  getTextImage(): TextImage {
    return this.textImage;
  }

  getTextImageId(): string | null {
    return this.textImageId;
  }

  /** Tells the images that come from the server from those of the device. */
  getTextImageType(): string {
    const isFromServer =
      this.textImage instanceof ServerRenderedTextImage ||
      this.textImage instanceof ClientRenderedServerStoredTextImage;
    return isFromServer ? TextElement.Type.SERVER_RENDERD : TextElement.Type.CLIENT_RENDERED;
  }

  replaceImage(textImage: TextImage, id: string | null): void {
    this.textImage = textImage;
    this.textImageId = id;
  }

  /** The text will be drawn and uploaded again. */
  resetUpload(): void {
    this.useRuntimeTextImage();
  }

  private useRuntimeTextImage(): void {
    this.replaceImage(createRuntimeTextImage(this), null);
  }

  loadImage(size?: number): nuvel.CancelablePromise<TextPicture> {
    const { textImage, renderState } = this;
    return textImage.loadImage(size).then(
      (picture) => {
        if (renderState === this.renderState) this.validateTextImage(picture.overflow ?? false);
        return picture;
      },
      (error) => {
        if (error === nuvel.CancelablePromise.PROMISE_CANCELED) throw error;
        console.warn("Failed to load textImage file", error);
        if (textImage instanceof getRuntimeTextImageClass()) throw error;
        console.log(
          "Trying to autorepair textImage by converting into default runtime textImage class",
        );
        this.useRuntimeTextImage();
        return this.loadImage(size);
      },
    );
  }

  /** Makes the letters smaller until nothing of the text is cut off, or the element changes otherwise or goes. */
  async shrinkToFit(): Promise<void> {
    while (!this.isEmpty() && this.getFormatting().fontSize > MIN_FONT_SIZE) {
      const state = this.getRenderState();
      const { overflow } = await this.loadImage(SHRINKING.imageSize);
      if (!overflow || state !== this.getRenderState() || !this.getPage()) return;
      this.scaleText(SHRINKING.factor);
    }
  }

  /** Its picture may be on its way, or never have been shown. Without an answer the text counts as whole. */
  async findOverflow(): Promise<void> {
    if (this.isEmpty() || this.overflow !== null || this.textImage instanceof StoredTextImage)
      return;
    await this.loadImage(SHRINKING.imageSize).catch(() => undefined);
  }

  /** Notes whether the text was cut off in its image. */
  validateTextImage(overflow = this.textImage.isOverflow()): void {
    const isNews = overflow !== (this.overflow ?? false);
    this.overflow = overflow;
    if (isNews) this.getValidator().validate();
  }

  override validate(validator: nuvel.validation.Validator): void {
    super.validate(validator);
    setProblem(validator, "overflow", this.overflow ?? false, () => new TextOverflowProblem(this));
  }
}
