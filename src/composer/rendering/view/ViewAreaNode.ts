import type { Polygon2 } from "@/duvane/geometry/Polygon2";
import { ClipNode } from "@/duvane/scene/ClipNode";
import { SceneNode } from "@/duvane/scene/SceneNode";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { ViewArea } from "../../model/areas/ViewArea";
import type { ViewNode } from "./ViewNode";

/** The node of one area of a view. It works in the view's coordinates, and places its content. */
export abstract class ViewAreaNode<Area extends ViewArea = ViewArea> extends SceneNode {
  constructor(
    private readonly viewNode: ViewNode,
    protected readonly area: Area,
  ) {
    super();
  }

  getViewNode(): ViewNode {
    return this.viewNode;
  }

  getArea(): Area {
    return this.area;
  }

  isInteractive(): boolean {
    return this.viewNode.isInteractive();
  }

  override updateBoundsPolygon(bounds: Polygon2): void {
    const target = this.area.getTargetArea();
    const width = target.getWidth();
    const height = target.getHeight();
    bounds.setRectangle(target.getX() - width / 2, target.getY() - height / 2, width, height);
  }

  /** Takes in content that is laid out in the area's own coordinates. Returns the new child. */
  protected place(
    content: SceneNode,
    clipping = this.area.getClipping(),
    placement: AffineTransform = this.area.getViewTransform(),
  ): SceneNode {
    let child = content;
    if (clipping !== null) {
      child = new ClipNode(clipping);
      child.appendChild(content);
    }
    const transform = child.getTransform();
    const own = transform.clone();
    transform.set(placement).transform(own);
    this.appendChild(child);
    return child;
  }

  /** Takes in content that is centred on its origin, with the area's opacity. */
  protected placeCentered(content: SceneNode, scale = 1): void {
    const target = this.area.getTargetArea();
    content.setOpacity(this.area.getOpacity());
    content.translate(target.getWidth() / 2, target.getHeight() / 2);
    content.scale(scale);
    this.place(content);
  }
}
