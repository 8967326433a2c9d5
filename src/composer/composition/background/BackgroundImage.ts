import { type Color, RGBAColor, RGBColor } from "@/zirca/Color";
import { expose } from "@/zirca/expose";
import { createImageData } from "@/zirca/graphics";
import type { URI } from "@/zirca/URI";
import { DesignImage, type DesignImageJSON } from "../design/DesignImage";

export type BackgroundImageJSON = DesignImageJSON;

/** By the ids of images that have been loaded. */
const meanColors = new Map<string, Color>();

/** An image of the design content that covers a page or a spread. */
@expose("composer.Background")
export class BackgroundImage extends DesignImage {
  static fromJSON(json: BackgroundImageJSON, baseURI?: URI | string | null): BackgroundImage {
    return new BackgroundImage(json, baseURI);
  }

  /** Known once the image has been loaded, also for another page or design. */
  getMeanColor(): Color | undefined {
    return meanColors.get(this.getId());
  }

  override async loadImage(...args: Parameters<DesignImage["loadImage"]>) {
    const image = await super.loadImage(...args);
    if (!this.getMeanColor()) meanColors.set(this.getId(), measureColor(image));
    return image;
  }
}

function measureColor(image: HTMLImageElement): Color {
  const size = { resizeWidth: 1, resizeHeight: 1, resizeMode: "exact" } as const;
  const { data } = createImageData(image, { ...size, resizeQuality: "high" });
  const pixel = new DataView(data.buffer).getUint32(0);
  return RGBAColor.fromUint32(pixel).toRGB(new RGBColor(1, 1, 1));
}
