import { ShapeNode } from "@/duvane/shape/ShapeNode";
import type { ShapeArea } from "../../model/areas/ShapeArea";
import { ViewAreaNode } from "./ViewAreaNode";
import type { ViewNode } from "./ViewNode";

/** Draws the vector shape of an area. */
export class ShapeAreaNode extends ViewAreaNode<ShapeArea> {
  constructor(viewNode: ViewNode, area: ShapeArea) {
    super(viewNode, area);
    const node = new ShapeNode(area.getShape());
    node.setScaleLineWidth(area.isScaleLineWidth());
    this.place(node, area.getClipping(), area.getShapeTransform());
  }
}
