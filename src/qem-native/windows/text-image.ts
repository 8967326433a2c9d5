/*
 * Lets the Windows container draw text images and send them to the server. For a preview the
 * container answers with a URI, which is loaded into an image element and returned with the
 * details on overflow and characters. An upload hands the container the same box with a
 * resolution, a URL and fields, then runs the transfer whose id comes back.
 */
import { AbstractNativeTextImage } from "../common/text-image";
import { logFailure, uploadTextImage } from "../common/text-upload";
import { runTransfer, win32 } from "./container";

const CLASS_NAME = "qem.windows.WindowsTextImage";

export class WindowsTextImage extends AbstractNativeTextImage {
  static {
    nuvel.register(this, CLASS_NAME);
  }

  getClassName(): string {
    return CLASS_NAME;
  }

  protected async renderPreview(size: number): Promise<qem.composition.TextPicture> {
    const rendering = win32().text.renderTextImageThumbnail(...this.getBox(), size);
    const answer = await logFailure("Creating text image thumbnail failed: ", rendering);
    const image = new nuvel.ui.Image();
    await new Promise((resolve, reject) => {
      image.setSource(answer.uri, resolve, (cause) =>
        reject(new nuvel.ImageLoadError(image.element, "Loading text image failed", cause)),
      );
    });
    const { overflow, unreadableCharacters: unrenderableCharacters } = answer;
    return Object.assign(image, { overflow, unrenderableCharacters });
  }

  /** The container draws the print image as part of its upload. */
  async prepareUpload(): Promise<this> {
    return this;
  }

  upload(): Promise<qem.io.ServerTextImage> {
    return uploadTextImage(
      (url, fields) => {
        // Rounded up to whole dots, so the print image is not coarser than asked for: 299.2
        // becomes 300.
        const dpi = Math.ceil(this.getPrintResolution());
        return win32().transfer.prepareTextImageUpload(...this.getBox(), dpi, url, fields);
      },
      ({ transferId }) => runTransfer(transferId),
    );
  }
}
