import { expose } from "@/zirca/expose";
import type { URI } from "@/zirca/URI";
import { DesignImage, type DesignImageJSON } from "../design/DesignImage";

export type BackgroundImageJSON = DesignImageJSON;

/** An image of the design content that covers a page or a spread. */
@expose("composer.Background")
export class BackgroundImage extends DesignImage {
  static fromJSON(json: BackgroundImageJSON, baseURI?: URI | string | null): BackgroundImage {
    return new BackgroundImage(json, baseURI);
  }
}
