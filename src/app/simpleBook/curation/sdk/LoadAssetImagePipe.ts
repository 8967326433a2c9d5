import { Injectable, inject, Pipe, type PipeTransform } from "@angular/core";
import type { Asset } from "@/picture/curationBridge";
import { AbstractContainer } from "./AbstractContainer";
import { AssetPicture } from "./AssetPicture";

/** Inside the box, or covering it. */
export type FitKind = "fit-in" | "trim";

/** The longer side of a picture that is fitted to a box. */
export function getFittedSize(ratio: number, type: FitKind, width: number, height: number): number {
  const followsHeight = width / height > ratio === (type === "fit-in");
  return followsHeight ? height * Math.max(ratio, 1) : width / Math.min(ratio, 1);
}

/** The URL of an asset's image for a box that is given in percent of the window. */
@Injectable()
@Pipe({ name: "loadAssetImage" })
export class LoadAssetImagePipe implements PipeTransform {
  private readonly container = inject(AbstractContainer);

  async transform(
    asset: Asset,
    type: FitKind,
    widthPercentage: number,
    heightPercentage?: number,
  ): Promise<string> {
    const width = Math.round((innerWidth * widthPercentage) / 100);
    const height = heightPercentage ? Math.round((innerHeight * heightPercentage) / 100) : width;
    const { dimensionX, dimensionY } = asset.vrimage;
    const picture = new AssetPicture(
      (...request) => this.container.loadImagePathFromAsset(...request),
      asset,
    );
    return (await picture.loadImage(getFittedSize(dimensionX / dimensionY, type, width, height)))
      .src;
  }
}
