import { NinePatchNode } from "@/duvane/shape/NinePatchNode";
import type { ImageArea } from "../../model/areas/ImageArea";
import { ViewAreaNode } from "./ViewAreaNode";
import type { ViewNode } from "./ViewNode";

/** Draws an image area, or the mask of a cutmask area. */
export class ImageAreaNode extends ViewAreaNode<ImageArea> {
  constructor(viewNode: ViewNode, area: ImageArea) {
    super(viewNode, area);
    const resolution = area.getResolution();
    const size = area.getTargetArea().getSize().scale(resolution);
    const node = new NinePatchNode(size.getWidth(), size.getHeight(), area.getImage());
    this.placeCentered(node, 1 / resolution);
  }
}
