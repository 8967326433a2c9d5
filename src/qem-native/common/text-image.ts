import { logFailure } from "./text-upload";

const DEFAULT_SIZE = 512;
const METRES_PER_INCH = 0.0254;

/** The document with the element's width and height in millimetres, as all renderers take them. */
export type TextBox = readonly [html: string, width: number, height: number];

/** The image of a text of the older editor, which the container draws from an HTML document. */
export abstract class AbstractNativeTextImage {
  private latest: qem.composition.TextAnswer = {};
  private printImage: { readonly key: string; readonly result: Promise<string> } | null = null;

  constructor(protected readonly element: qem.composition.TextElement) {}

  /** The name that is stored with the element. */
  abstract getClassName(): string;
  abstract prepareUpload(): Promise<this>;
  abstract upload(): Promise<qem.io.ServerTextImage>;
  /** `size` is the longer side in pixels. */
  protected abstract renderPreview(size: number): Promise<qem.composition.TextPicture>;

  loadImage(size?: number | null): nuvel.CancelablePromise<qem.composition.TextPicture> {
    const load = async () => {
      const picture = await this.renderPreview(qem.getThumbnailSize(size || DEFAULT_SIZE));
      const { overflow, unrenderableCharacters } = picture;
      this.latest = { overflow, unrenderableCharacters };
      return picture;
    };
    return nuvel.CancelablePromise.fromPromise(load());
  }

  isLocal(): boolean {
    return true;
  }

  /** In the picture that came last. */
  isOverflow(): boolean {
    return this.latest.overflow ?? false;
  }

  getUnrenderableCharacters(): readonly string[] {
    return this.latest.unrenderableCharacters ?? [];
  }

  /** Written anew: a text may have come with somebody else's export, and the container draws any markup. */
  getElementHtml(): string {
    const { element } = this;
    const content = { ...element.getFormatting(), text: element.getText() };
    // Quotes as in the element's own HTML.
    return qem.composition.TextElement.createHTML(content).replaceAll("&quot;", "'");
  }

  createHtml(): string {
    const { element } = this;
    const font = element.getFont();
    const lineHeight = Number(/(.*)mm/.exec(element.getLineHeight() ?? "")?.[1]);
    const style = [
      font.isBold() ? "font-weight:bold;" : "",
      font.isItalic() ? "font-style:italic;" : "",
      `color:${element.getColor().toHTML()};`,
      `font-family:${font.getName()};`,
      `font-size:${font.getSize()}mm;`,
      `text-align:${qem.composition.Alignment.toHorizontalCSS(element.getAlignment())};`,
      lineHeight ? `line-height:${lineHeight}mm` : "",
    ].join("");
    return `<html style="${nuvel.escapeXml(style)}">${this.getElementHtml()}</html>`;
  }

  /** The next upload draws the text again. */
  resetUpload(): void {
    this.printImage = null;
  }

  protected getBox(): TextBox {
    return [this.createHtml(), this.element.getWidth(), this.element.getHeight()];
  }

  /** Dots per inch, not rounded. */
  protected getPrintResolution(): number {
    const product = this.element.getProduct();
    if (!product) throw new nuvel.IllegalStateError("The text belongs to no product");
    const resolution = product.getResolution();
    return METRES_PER_INCH * resolution * qem.composition.getTextQualityCorrectionFactor();
  }

  /** Draws once for each text, size and resolution. A failure is not remembered. */
  protected renderPrintImage(render: (box: TextBox) => Promise<string>): Promise<string> {
    const box = this.getBox();
    const key = JSON.stringify([...box, this.getPrintResolution()]);
    if (this.printImage?.key !== key) {
      const result = logFailure("Production image could not be created: ", render(box));
      this.printImage = { key, result };
      result.catch(() => {
        if (this.printImage?.result === result) this.printImage = null;
      });
    }
    return this.printImage.result;
  }
}
