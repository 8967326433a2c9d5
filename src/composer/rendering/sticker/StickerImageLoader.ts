import type { Sticker } from "../../composition/design/Sticker";
import { DesignImageLoader } from "../DesignImageLoader";

export class StickerImageLoader extends DesignImageLoader<Sticker> {
  private static readonly instance = new StickerImageLoader();

  static getInstance(): StickerImageLoader {
    return StickerImageLoader.instance;
  }

  /** A background may have the same id. */
  override getImageId(sticker: Sticker): string {
    return `sticker ${super.getImageId(sticker)}`;
  }

  protected getOriginalSize(sticker: Sticker): number {
    return sticker.getOriginalSize().max();
  }
}
