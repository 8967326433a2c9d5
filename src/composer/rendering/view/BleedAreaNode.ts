import { ShapeNode } from "@/duvane/shape/ShapeNode";
import type { BleedArea } from "../../model/areas/BleedArea";
import { ViewAreaNode } from "./ViewAreaNode";
import type { ViewNode } from "./ViewNode";

/** Marks the bleed, while an editor asks for that. */
export class BleedAreaNode extends ViewAreaNode<BleedArea> {
  constructor(viewNode: ViewNode, area: BleedArea) {
    super(viewNode, area);
    const node = new ShapeNode(area.createShape());
    node.setScaleLineWidth(false);
    this.place(node);
  }

  override update(): void {
    this.setShown(this.getViewNode().getSceneInteractor()?.isBleedShown() ?? false);
  }
}
