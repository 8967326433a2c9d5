import { AbstractNativeTextImage } from "../common/text-image";
import { logFailure, uploadTextImage } from "../common/text-upload";
import { plugins } from "./plugins";

const CLASS_NAME = "qem.phone.PhoneTextImage";

/** Uploads a text image that the device keeps under that id. */
export function uploadKeptTextImage(id: string): Promise<qem.io.ServerTextImage> {
  return uploadTextImage(
    (url, fields) => plugins().text.upload(id, url, {}, {}, fields),
    (handle) => plugins().upload.start(handle, () => {}),
  );
}

export class PhoneTextImage extends AbstractNativeTextImage {
  static {
    nuvel.register(this, CLASS_NAME);
  }

  getClassName(): string {
    return CLASS_NAME;
  }

  protected async renderPreview(size: number): Promise<qem.composition.TextPicture> {
    const box = this.getBox();
    const rendering = plugins().text.renderThumbnailImage(...box, size);
    const url = await logFailure("Creating text image thumbnail failed: ", rendering);
    const image = await nuvel.ui.Image.preload(url, "anonymous").catch((cause) => {
      console.error("Loading text image failed");
      throw new Error("Unable to load text image", { cause });
    });
    return Object.assign(image, { overflow: await plugins().text.isOverflowing(...box) });
  }

  async prepareUpload(): Promise<this> {
    await this.getRenderId();
    return this;
  }

  async upload(): Promise<qem.io.ServerTextImage> {
    return uploadKeptTextImage(await this.getRenderId());
  }

  private getRenderId(): Promise<string> {
    const dpi = Math.ceil(this.getPrintResolution());
    return this.renderPrintImage((box) => plugins().text.renderProductionImage(...box, dpi));
  }
}
