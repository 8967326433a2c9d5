import { paths } from "../../core/paths";
import type { ServerTextImage } from "../../io/upload";
import { Alignment, parseMillimeters } from "./html";
import { getTextQualityCorrectionFactor, TextImage, type TextPicture } from "./text-images";

/** Phones refuse larger canvases. */
const MAX_PIXELS = 4096 * 4096;
const MAX_SIDE = 16_384;

/** One unit of a text's canvas is a millimetre, which its fonts call a pixel. */
const toCanvasFont = (font: nuvel.Font) => font.toCSS().replace(/(\d)mm /, "$1px ");

/** Drawn on the device with the element's own font and colour, and uploaded with the order. */
export class ClientRenderedCanvasTextImage extends TextImage {
  static {
    nuvel.register(this, "qem.composition.ClientRenderedCanvasTextImage");
  }

  override isLocal(): boolean {
    return true;
  }

  override loadImage(size = 512): nuvel.CancelablePromise<TextPicture> {
    // The text as it is now, whatever becomes of it while its font loads.
    const still = new ClientRenderedCanvasTextImage(this.element.clone());
    const loading = still.loadFont().then(() => {
      const { url, overflow } = still.draw(size);
      return this.loadPicture(url, { overflow });
    });
    return nuvel.CancelablePromise.fromPromise(loading);
  }

  /** A canvas draws with a fallback font instead of waiting. */
  private loadFont(): Promise<unknown> {
    return document.fonts.load(this.element.getFont().toCSS(), this.element.getText());
  }

  /** A word that is wider than the element stays whole. The context must measure in millimetres. */
  wordWrap(context: CanvasRenderingContext2D, text: string): string[] {
    const lines: string[] = [];
    for (const paragraph of text.split(/\r?\n/)) {
      let line = "";
      for (const [, blank, word] of paragraph.matchAll(/(\s*)(\S+)/g)) {
        const longer = line + blank + word;
        if (line && context.measureText(longer).width <= this.element.getWidth()) {
          line = longer;
        } else {
          if (line) lines.push(line);
          line = word;
        }
      }
      lines.push(line);
    }
    return lines;
  }

  /** In the element's width. */
  countLines(): number {
    const context = document.createElement("canvas").getContext("2d")!;
    context.font = toCanvasFont(this.element.getFont());
    return this.wordWrap(context, this.element.getText()).length;
  }

  /** A PNG as data URL; the size is its longer side. */
  createImage(size: number): string {
    return this.draw(size).url;
  }

  private draw(size: number): { readonly url: string; readonly overflow: boolean } {
    const { element } = this;
    const [width, height] = [element.getWidth(), element.getHeight()];
    const scale = Math.min(
      Math.min(size, MAX_SIDE) / Math.max(width, height),
      Math.sqrt(MAX_PIXELS / (width * height)),
    );
    const canvas = document.createElement("canvas");
    canvas.width = Math.max(1, Math.round(width * scale));
    canvas.height = Math.max(1, Math.round(height * scale));
    const context = canvas.getContext("2d")!;
    context.scale(canvas.width / width, canvas.height / height);

    const font = element.getFont();
    context.font = toCanvasFont(font);
    context.fillStyle = context.strokeStyle = element.getColor().toCSS();
    const alignment = element.getAlignment();
    context.textAlign = Alignment.toHorizontalCSS(alignment);
    const x = { START: 0, MIDDLE: width / 2, END: width }[alignment] ?? 0;
    const lineHeight = parseMillimeters(element.getLineHeight()) ?? font.getSize();
    const lines = this.wordWrap(context, element.getText());
    lines.forEach((line, i) => {
      context.fillText(line, x, (i + 1) * lineHeight);
    });
    const overflow =
      lines.length * lineHeight > height ||
      lines.some((line) => context.measureText(line).width > width);
    return { url: canvas.toDataURL("image/png"), overflow };
  }

  override async upload(): Promise<ServerTextImage> {
    const { element } = this;
    await this.loadFont();
    const density = (element.getCartItem()?.getProductResolution() ?? 0) / 1000;
    const size = element.getSize().getMaximum() * density * getTextQualityCorrectionFactor();
    const data = size > 0 ? nuvel.html.dataURLtoBlob(this.createImage(size)) : null;
    if (!data?.size) throw new nuvel.FatalError("Unable to upload text image");

    const upload = await qem.io.Upload.register();
    const url = upload.getUploadUrl() || qem.getAbsoluteUrl(paths.pictures.upload);
    const fields = { uploadToken: upload.getToken(), checksum: "NOCHECK" };
    try {
      await nuvel.io.postFile(url, fields, data, "text.png", () => {});
    } catch (cause) {
      throw new nuvel.FatalError("Unable to upload text image", cause);
    }
    return upload.loadTextImage();
  }
}
