import { expose } from "@/zirca/expose";
import type { URI } from "@/zirca/URI";
import { DesignImage, type DesignImageJSON } from "./DesignImage";

export type StickerJSON = DesignImageJSON;

/** An image of the design content that customers put on their pages. */
@expose("composer.Sticker")
export class Sticker extends DesignImage {
  static fromJSON(json: StickerJSON, baseURI?: URI | string | null): Sticker {
    return new Sticker(json, baseURI);
  }
}
