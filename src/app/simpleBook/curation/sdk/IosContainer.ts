import type { Asset } from "@/picture/curationBridge";
import { AbstractContainer } from "./AbstractContainer";
import { getCurationBridge } from "./bridge";

export class IosContainer extends AbstractContainer {
  constructor(private readonly picture = getCurationBridge().picture) {
    super();
  }

  loadImagePathFromAsset(asset: Asset, size: number): Promise<string> {
    return new Promise((...callbacks) =>
      this.picture.loadImage(asset.vrimage.id, size, true, ...callbacks),
    );
  }
}
