import type { Rectangle } from "@/zirca/math/Rectangle";
import type { NinePatch } from "../NinePatch";
import { ViewArea, type ViewAreaArgs } from "./ViewArea";

/** An image of the product, such as a logo or a frame, stretched over the target. */
export class ImageArea extends ViewArea {
  constructor(
    targetArea: Rectangle,
    private readonly image: NinePatch,
    private readonly resolution = 1,
    ...args: ViewAreaArgs
  ) {
    super(targetArea, ...args);
  }

  getImage(): NinePatch {
    return this.image;
  }

  /** Pixels a millimetre, which decides how wide the image's borders come out. */
  getResolution(): number {
    return this.resolution;
  }
}
