import { AbstractNativeTextImage } from "../common/text-image";
import { uploadTextImage } from "../common/text-upload";
import { ask, osx } from "./container";
import { uploadFile } from "./file-system";

const CLASS_NAME = "qem.osx.OSXTextImage";

export function uploadTextFile(fileUrl: string): Promise<qem.io.ServerTextImage> {
  return uploadTextImage(
    async (url, fields) => ({ url, fields }),
    ({ url, fields }) => uploadFile(fileUrl, url, fields),
  );
}

export class OSXTextImage extends AbstractNativeTextImage {
  static {
    nuvel.register(this, CLASS_NAME);
  }

  getClassName(): string {
    return CLASS_NAME;
  }

  protected async renderPreview(size: number): Promise<qem.composition.TextPicture> {
    const { isClipped, url } = await ask<{ isClipped: boolean; url: string }>((done, fail) =>
      osx().text.renderPreviewHTML(...this.getBox(), size, this.element.isSpineText(), done, fail),
    );
    // Loaded first: whoever draws it at once would otherwise draw nothing.
    return Object.assign(await nuvel.ui.Image.preload(url), { overflow: isClipped });
  }

  async prepareUpload(): Promise<this> {
    await this.getFileUrl();
    return this;
  }

  async upload(): Promise<qem.io.ServerTextImage> {
    return uploadTextFile(await this.getFileUrl());
  }

  private getFileUrl(): Promise<string> {
    return this.renderPrintImage(async (box) => {
      const [dpi, isSpine] = [this.getPrintResolution(), this.element.isSpineText()];
      const { url } = await ask<{ url: string }>((done, fail) =>
        osx().text.renderHTML(...box, dpi, isSpine, done, fail),
      );
      return url;
    });
  }
}
