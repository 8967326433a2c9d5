import type { Asset } from "@/picture/curationBridge";

export abstract class AbstractContainer {
  /** The URL of an image file whose longer side has this many pixels. */
  abstract loadImagePathFromAsset(asset: Asset, size: number): Promise<string>;
}
