import { Path } from "@/duvane/geometry/Path";
import type { PageGroupArea } from "../../model/areas/PageGroupArea";
import { PageGroupNode } from "../page/PageGroupNode";
import { ViewAreaNode } from "./ViewAreaNode";
import type { ViewNode } from "./ViewNode";

/** Shows a part of a page group. */
export class PageGroupAreaNode extends ViewAreaNode<PageGroupArea> {
  private readonly pageGroupNode: PageGroupNode;

  constructor(viewNode: ViewNode, area: PageGroupArea) {
    super(viewNode, area);
    this.pageGroupNode = new PageGroupNode(this, area.getPageGroup());
    this.pageGroupNode.setId("page group node");
    this.pageGroupNode.setOpacity(area.getOpacity());
    this.pageGroupNode.getTransform().set(area.createSourceTransform());

    const target = area.getTargetArea();
    const clipping = area.getClipping() ?? new Path(0, 0, target.getWidth(), target.getHeight());
    this.place(this.pageGroupNode, clipping).setId("clipNode");
  }

  getPageGroupNode(): PageGroupNode {
    return this.pageGroupNode;
  }

  isPreview(): boolean {
    return this.area.isPreview();
  }
}
