import type { InstalledFont, OfflineData } from "./container";
import type { NativePicture } from "./picture";

/** What the runtimes of the three containers have in common. */
export abstract class NativeRuntime extends qem.runtime.AbstractRuntime {
  constructor(id: string) {
    super(id, { appUpdateCheckSupported: true });
  }

  protected abstract getOfflineData(): OfflineData;
  protected abstract listFonts(): Promise<readonly InstalledFont[]>;
  /** Stores the picture on the device, reserved under the context. */
  protected abstract downloadPictureByUrl(url: string, context: string): Promise<NativePicture>;

  override canQuitApp(): boolean {
    return true;
  }

  override getQemLocalBaseUrl(): Promise<string> {
    return this.getOfflineData().getBaseUrl();
  }

  override hasLocalFonts(): boolean {
    return true;
  }

  override async getLocalFonts(): Promise<readonly qem.runtime.LocalFont[]> {
    return (await this.listFonts()).flatMap((font) => {
      const { fontName: name, displayName, url } = font;
      const styles = [
        [font.supportsRegular, false, false],
        [font.supportsItalic, false, true],
        [font.supportsBold, true, false],
        [font.supportsBoldItalic, true, true],
      ] as const;
      return styles
        .filter(([isSupported]) => isSupported)
        .map(([, bold, italic]) => ({ name, displayName, bold, italic, url }));
    });
  }

  override async downloadQemPicture(
    picture: nuvel.io.Picture,
    context: string,
  ): Promise<NativePicture> {
    if (!(picture instanceof qem.io.Picture)) {
      throw new nuvel.IllegalArgumentError(`The picture ${picture.getId()} lies on no server`);
    }
    // A URL with a size leads to a copy without the orientation; only edits are worth that.
    const isEdited = picture.getTransformations().getImageOperation() !== "";
    const url = isEdited
      ? picture.getAbsoluteUrl(picture.getDimension().getMaximum())
      : picture.getUrl();
    const downloaded = await this.downloadPictureByUrl(url, context);
    return downloaded.standFor(picture);
  }
}
