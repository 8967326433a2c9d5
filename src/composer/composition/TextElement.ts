import { DocumentLayout } from "@/duvane/text/DocumentLayout";
import { TextDocument, type TextDocumentJSON } from "@/duvane/text/TextDocument";
import type { Color } from "@/zirca/Color";
import { getDefaultFont, getFont, setDefaultFont } from "@/zirca/font/Font";
import type { Dimension } from "@/zirca/math/Dimension";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import { type Signal, signal } from "@/zirca/Signal";
import { isReplaying } from "@/zirca/undo/operation";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import { TEXT_ELEMENT_TYPE } from "./layout/PageElementLayout";
import { TextElementLayout } from "./layout/TextElementLayout";
import {
  PageElement,
  type PageElementArgs,
  type PageElementJSON,
  PageElementOperation,
  ResizeRestriction,
} from "./PageElement";
import { PictureElement } from "./PictureElement";
import { covers } from "./pageChecks";
import { getFirstColor } from "./readableTexts";
import { filterByKind } from "./stacking";
import { getUsableArea, isWithin, pullIntoPage, withoutBorder } from "./textBleed";
import {
  AutoSizeMode,
  getFittingScaling,
  getInk,
  getPreferredFontSize,
  measureUnwrapped,
  resizeToText,
  shrinkLetters,
  VerticalAlignment,
} from "./textSizing";
import { ValidationCheck, type Validator } from "./Validator";

export { Alignment } from "@/duvane/text/TextBlock";
export { AutoSizeMode, VerticalAlignment } from "./textSizing";

export const TextElementOperation = { CHANGE_TEXT: "change-text" } as const;
export type TextElementOperation = (typeof TextElementOperation)[keyof typeof TextElementOperation];

export interface TextElementArgs extends PageElementArgs {
  readonly spineText?: boolean | null;
}

export interface TextElementJSON extends PageElementJSON, TextElementArgs {
  readonly type: typeof TEXT_ELEMENT_TYPE;
  readonly document?: TextDocumentJSON | null;
  readonly verticalAlignment?: VerticalAlignment | null;
  readonly textScaling?: number | null;
  /** "none" when missing, although a new element resizes itself. */
  readonly autoSizeMode?: AutoSizeMode | null;
  /** What older designs have for "resize-element". */
  readonly autoHeight?: boolean | null;
}

export function isTextElementJSON(json: PageElementJSON): json is TextElementJSON {
  return json.type === TEXT_ELEMENT_TYPE;
}

/** Rich text on a page. Font sizes are millimetres, and are drawn multiplied by the text scaling. */
export class TextElement extends PageElement {
  @signal readonly onSetDocument!: Signal<TextDocument | null>;

  protected readonly additionalSupportedRestrictions = Object.values(TextElementOperation);

  private readonly spineText: boolean;
  private document: TextDocument | null = null;
  private documentLayout: DocumentLayout | null = null;
  private verticalAlignment: VerticalAlignment = VerticalAlignment.TOP;
  private autoSizeMode: AutoSizeMode = AutoSizeMode.RESIZE_ELEMENT;
  private textScaling = 1;
  /** Measured once for all steps of a resize gesture. */
  private unwrappedSize: Dimension | null = null;

  constructor(args: TextElementArgs) {
    super(args);
    this.spineText = args.spineText ?? false;
  }

  /** Sizes nothing: the text stands as it was stored, also while its fonts are not loaded. */
  static fromJSON(json: TextElementJSON): TextElement {
    const element = PageElement.fromBaseJSON(new TextElement(json), json);
    element.verticalAlignment = json.verticalAlignment ?? VerticalAlignment.TOP;
    element.textScaling = json.textScaling ?? 1;
    if (json.document) element.internalSetDocument(TextDocument.fromJSON(json.document));
    element.autoSizeMode =
      json.autoHeight === true
        ? AutoSizeMode.RESIZE_ELEMENT
        : (json.autoSizeMode ?? AutoSizeMode.NONE);
    return element;
  }

  override toJSON(): TextElementJSON {
    const { document, verticalAlignment, textScaling, autoSizeMode } = this;
    return {
      ...super.toJSON(),
      type: TEXT_ELEMENT_TYPE,
      ...(document && !document.isEmpty() && { document: document.toJSON() }),
      ...(verticalAlignment !== VerticalAlignment.TOP && { verticalAlignment }),
      ...(textScaling !== 1 && { textScaling }),
      ...(this.spineText && { spineText: true }),
      autoSizeMode,
    };
  }

  override getArgs(refreshId = false): TextElementArgs {
    return { ...super.getArgs(refreshId), spineText: this.spineText };
  }

  clone(_deep = false, refreshId = false): TextElement {
    const copy = this.createClone(new TextElement(this.getArgs(refreshId)));
    copy.verticalAlignment = this.verticalAlignment;
    copy.textScaling = this.textScaling;
    copy.autoSizeMode = this.autoSizeMode;
    copy.internalSetDocument(this.document?.clone() ?? null);
    return copy.setRestrictions(this.getRestrictions());
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    this.document?.setTransactionManager(manager);
  }

  isSpineText(): boolean {
    return this.spineText;
  }

  // The text

  getDocument(): TextDocument | null {
    return this.document;
  }

  /** Laid out at the element's width divided by the text scaling. */
  getDocumentLayout(): DocumentLayout | null {
    return this.documentLayout;
  }

  /** Attaches the document without recording, announcing or sizing anything. */
  internalSetDocument(document: TextDocument | null): void {
    this.document?.setTransactionManager(null);
    this.document?.onChange.disconnect(this.documentChange, this);
    this.document = document;
    this.documentLayout = document && new DocumentLayout(document, this.getLayoutWidth());
    this.unwrappedSize = null;
    document?.setTransactionManager(this.getTransactionManager());
    document?.onChange.connect(this.documentChange, this);
  }

  /**
   * The document is attached and recorded when the call returns, and the element sized. Only a font that
   * nobody has loaded before holds the sizing up, which then belongs to the step that is open by that time.
   */
  async setDocument(document: TextDocument | null): Promise<void> {
    const previous = this.document;
    if (document === previous) return;

    if (document !== null) pinStyles(document, getFirstColor(this));
    this.liftUnused();
    this.internalSetDocument(document);
    this.record(this.restoreDocument, { document: previous }, { document });
    this.onSetDocument.emit(document);
    if (document !== null && !document.hasFontMetrics()) {
      this.change();
      await document.loadFontMetrics();
      if (document !== this.document) return;
    }
    this.autoSize();
    this.change();
  }

  /**
   * The document comes in a record, because the history would drop a change between two equal
   * documents, while its earlier steps edit the first of them.
   */
  private restoreDocument({ document }: { readonly document: TextDocument | null }): void {
    this.internalSetDocument(document);
    this.onSetDocument.emit(document);
    this.change();
  }

  private documentChange(): void {
    this.unwrappedSize = null;
    this.change();
  }

  getText(): string {
    return this.document?.toPlainText() ?? "";
  }

  /** The new text takes the style of the old one's beginning, and its alignment if it had just one. */
  setText(text: string): Promise<void> {
    const document = new TextDocument();
    document.setText(text);
    const style = this.document?.getFirstBlock()?.getFirstFragment()?.getStyle();
    if (style) document.setStyle(style);
    const alignment = this.document?.getAlignment();
    if (alignment) document.setAlignment(alignment);
    return this.setDocument(document);
  }

  /** White space counts as no text. */
  override isEmpty(): boolean {
    return this.getText().trim() === "";
  }

  scaleFontSize(factor: number): void {
    this.document?.scaleFontSize(factor);
  }

  getVerticalAlignment(): VerticalAlignment {
    return this.verticalAlignment;
  }

  setVerticalAlignment(alignment: VerticalAlignment): this {
    if (!this.record(this.setVerticalAlignment, this.verticalAlignment, alignment)) return this;
    this.verticalAlignment = alignment;
    this.change();
    return this;
  }

  // Sizing

  getAutoSizeMode(): AutoSizeMode {
    return this.autoSizeMode;
  }

  setAutoSizeMode(mode: AutoSizeMode): this {
    if (!this.record(this.setAutoSizeMode, this.autoSizeMode, mode)) return this;
    this.autoSizeMode = mode;
    this.autoSize();
    this.change();
    return this;
  }

  getTextScaling(): number {
    return this.textScaling;
  }

  setTextScaling(scaling: number): this {
    if (!this.record(this.setTextScaling, this.textScaling, scaling)) return this;
    this.textScaling = scaling;
    this.layOut();
    this.change();
    return this;
  }

  override setWidth(width: number): this {
    return super.setWidth(width).layOut();
  }

  override setHeight(height: number): this {
    return super.setHeight(height).layOut();
  }

  override setRotatedRectangle(rectangle: RotatedRectangle): this {
    return super.setRotatedRectangle(rectangle).layOut();
  }

  private getLayoutWidth(): number {
    return this.getWidth() / this.textScaling;
  }

  private layOut(): this {
    if (this.documentLayout === null) return this;
    this.documentLayout.setWidth(this.getLayoutWidth());
    this.autoSize();
    return this;
  }

  /** Fits the element to its text, or the text to the element, as the mode says. */
  autoSize(): void {
    if (isReplaying(this)) return;
    if (this.autoSizeMode === AutoSizeMode.NONE) {
      this.setTextScaling(1);
      return;
    }
    const layout = this.getMeasurableLayout();
    if (layout === null) return;

    if (this.autoSizeMode === AutoSizeMode.SCALE_TEXT) {
      const document = layout.getDocument();
      this.unwrappedSize ??= measureUnwrapped(document);
      this.setTextScaling(getFittingScaling(this, document, this.unwrappedSize));
    } else if (this.isAllowed(PageElementOperation.RESIZE)) {
      resizeToText(this, layout);
    }
  }

  /** Null while fonts are missing, as they are just after a design was opened. */
  private getMeasurableLayout(): DocumentLayout | null {
    return this.document?.hasFontMetrics() ? this.documentLayout : null;
  }

  private followsText(): boolean {
    return this.autoSizeMode === AutoSizeMode.RESIZE_ELEMENT;
  }

  override getMinWidth(height?: number): number {
    const layout = this.followsText() ? this.getMeasurableLayout() : null;
    return Math.max(super.getMinWidth(height), layout?.getDocument().getMinWidth() ?? 0);
  }

  override getResizeRestriction(): ResizeRestriction {
    return this.followsText() && !this.isEmpty()
      ? ResizeRestriction.ONLY_HORIZONTAL
      : ResizeRestriction.NONE;
  }

  override isMaximizable(): boolean {
    return !this.followsText();
  }

  isOverflow(): boolean {
    const ink = this.getMeasurableLayout()?.getBounds().scale(this.textScaling);
    if (ink === undefined) return false;
    return ink.getWidth() > this.getWidth() || ink.getHeight() > this.getHeight();
  }

  /** For a text that takes the place of a picture in a layout. */
  getPreferredFontSize(): number {
    return getPreferredFontSize(this);
  }

  /** Without automatic sizing, makes the letters smaller until they have room. */
  shrinkToFit(): void {
    if (this.autoSizeMode === AutoSizeMode.NONE) shrinkLetters(this);
  }

  // The page's edges

  /** Where text may stand, in the coordinates of the element's page. */
  getEffectivePageBounds(subtractBleed = true, limitToFrontCover = true): Rectangle {
    return getUsableArea(this.getPage(), subtractBleed, limitToFrontCover);
  }

  isOutsideOfPage(includeBleed = true): boolean {
    if (!this.isOnPage()) return false;
    const layout = this.getMeasurableLayout();
    const box = layout ? getInk(this, layout) : this.getRotatedRectangle().getBoundingBox();
    return !isWithin(this.getEffectivePageBounds(includeBleed, false), box);
  }

  /**
   * Pulls the text out of the bleed, on a cover onto the front; returns whether it stuck out.
   * The margin, a share of the page's shorter side, is kept free too.
   */
  correctForBleed(margin = 0): boolean {
    return (
      this.isOnPage() && pullIntoPage(this, withoutBorder(this.getEffectivePageBounds(), margin))
    );
  }

  // Layouts

  override isAutoLayouted(): boolean {
    return true;
  }

  override manuallyEdited(): this {
    this.getPage().setAutoLayouting(false);
    this.liftUnused();
    return this;
  }

  /** For the customer who now uses it: a layout that has ended may have left it below photos. */
  private liftUnused(): void {
    if (!this.isEmpty() || !this.isOnPage() || this.getPage().isAutoLayouting()) return;
    // A sticker that lies on it stays there.
    if (this.getPicturesAbove().length > 0) this.bringToFront();
  }

  private getPicturesAbove(): PictureElement[] {
    if (!this.isOnPage()) return [];
    const stack = this.getPage().getSurface().getPageElements();
    return filterByKind(stack.slice(stack.indexOf(this) + 1), PictureElement);
  }

  createLayout(forPageGroup = false): TextElementLayout {
    const { document, verticalAlignment, autoSizeMode } = this;
    const fragment = document?.getFirstBlock()?.getFirstFragment();
    const fontSize = document?.getSmallestFontSize();
    return new TextElementLayout({
      ...this.createLayoutArgs(forPageGroup),
      alignment: document?.getAlignment(),
      verticalAlignment,
      fontSize: Number.isFinite(fontSize) ? fontSize : null,
      color: fragment?.getColor(),
      font: fragment?.getFont(),
      autoSizeMode,
    });
  }

  // Checks

  override getValidationChecks(): readonly ValidationCheck[] {
    return [ValidationCheck.EmptyText, ValidationCheck.TextOutsidePage];
  }

  /** An unused place below a photo prints nothing, and the customer couldn't find it. */
  private isHidden(): boolean {
    const place = this.getAbsoluteRotatedRectangle();
    return this.getPicturesAbove().some(
      (picture) => !picture.isEmpty() && covers(picture.getAbsoluteRotatedRectangle(), place),
    );
  }

  override validate(validator: Validator): Validator {
    for (const check of validator.resolveValidationChecks(this)) {
      const fails =
        (check === ValidationCheck.EmptyText && this.isEmpty() && !this.isHidden()) ||
        (check === ValidationCheck.TextOutsidePage && this.isOutsideOfPage());
      if (fails) validator.addFailure(check, this);
    }
    return validator;
  }
}

/** Gives every fragment a style of its own, so that a later default font changes no design. */
function pinStyles(document: TextDocument, color: Color): void {
  try {
    getDefaultFont();
  } catch {
    setDefaultFont(getFont("Roboto"));
  }
  for (const block of document) {
    for (const fragment of block.getFragments()) {
      if (!fragment.getStyle()) fragment.setColor(color);
    }
  }
}
