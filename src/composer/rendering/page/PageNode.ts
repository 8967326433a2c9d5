/*
 * Shows the background of one page at its place in the group and passes gestures on to the
 * interactor, if the view has one. The bounds are taken from the page in the constructor, on
 * activation and, while active, whenever its signal reports new ones. The element nodes are not
 * children of this node: it reaches them through the group's holder and map. Other page nodes are
 * found by asking the scene what lies at a point.
 */
import type { SceneNode } from "@/duvane/scene/SceneNode";
import { ImmutableVector2 } from "@/zirca/math/ImmutableVector2";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Components } from "@/zirca/math/Vector2";
import type { Page } from "../../composition/Page";
import type { PageElement } from "../../composition/PageElement";
import type { ComposerConfig } from "../ComposerConfig";
import type { SceneInteractor } from "../SceneInteractor";
import type { PageGroupAreaNode } from "../view/PageGroupAreaNode";
import type { ViewNode } from "../view/ViewNode";
import { NodeWithBackground } from "./NodeWithBackground";
import { PageElementNode } from "./PageElementNode";
import type { PageGroupNode } from "./PageGroupNode";

/** A page's background and its place for taps. Its elements lie above all pages of the group. */
export class PageNode extends NodeWithBackground {
  constructor(
    private readonly pageGroupNode: PageGroupNode,
    private readonly page: Page,
    private readonly pageElementsNode: SceneNode,
  ) {
    super(page);
    // The super constructor knows the page's size alone; this adds its position in the group.
    this.setBounds(page.getBounds());
    const interactor = this.getSceneInteractor();
    if (interactor !== null) {
      this.onTap.connect((event) => interactor.onPageNodeTap.emit(event));
      this.onDoubleTap.connect((event) => interactor.onPageNodeDoubleTap.emit(event));
      this.onHold.connect((event) => interactor.onPageNodeHold.emit(event));
    }
  }

  getPage(): Page {
    return this.page;
  }

  getPageGroupNode(): PageGroupNode {
    return this.pageGroupNode;
  }

  getPageGroupAreaNode(): PageGroupAreaNode {
    return this.pageGroupNode.getPageGroupAreaNode();
  }

  getViewNode(): ViewNode {
    return this.pageGroupNode.getViewNode();
  }

  getSceneInteractor(): SceneInteractor | null {
    return this.getViewNode().getSceneInteractor();
  }

  getConfig(): ComposerConfig {
    return this.pageGroupNode.getConfig();
  }

  isPreview(): boolean {
    return this.pageGroupNode.isPreview();
  }

  isInteractive(): boolean {
    return this.pageGroupNode.isInteractive();
  }

  setBounds(bounds: Rectangle): void {
    // The position goes into the transform, so the extent starts at zero. Bounds at 500, 0 with a
    // size of 500 by 700 give a shift of 500 and an extent of 0, 0, 500, 700.
    this.getTransform().setTranslate(bounds.getX(), bounds.getY());
    this.setExtent(new Rectangle(0, 0, bounds.getWidth(), bounds.getHeight()));
    // setExtent does nothing if the page has moved but kept its size, so the move has to be
    // announced here.
    this.invalidate();
  }

  /** Of the whole page group, from back to front. */
  getPageElementNodes(): PageElementNode[] {
    return this.pageElementsNode.getChildrenByType(PageElementNode);
  }

  /** For any element of the page group. */
  getElementNode(element: PageElement): PageElementNode | null {
    return this.pageGroupNode.getElementNode(element);
  }

  /** The editable page at a position given on this one, which is taken to stand upright. */
  getPageNodeAt({ x, y }: Components): PageNode | null {
    const transform = this.getSceneTransform();
    const scale = transform.getScaleX();
    // With this page's corner at 100, 50 in the scene and a scale of 2, the position 10, 20
    // becomes 120, 90. The horizontal scale is used for both axes. Outside a scene there are no
    // nodes to search, and the result is null.
    const nodes = this.scene?.getNodesAt(transform.dx + x * scale, transform.dy + y * scale) ?? [];
    const pageNodes = nodes.filter((node) => node instanceof PageNode);
    return pageNodes.find((node) => !node.isPreview()) ?? null;
  }

  /** From this page's corner to the other's, in scene units. */
  getDistance(other: PageNode): ImmutableVector2 {
    const from = this.getSceneTransform();
    const to = other.getSceneTransform();
    // The scale of the view is included: corners that lie 500 apart in the page group are 1000
    // apart at a scale of 2.
    return new ImmutableVector2(to.dx - from.dx, to.dy - from.dy);
  }

  override activate(): void {
    super.activate();
    this.page.onBoundsChange.connect(this.setBounds, this);
    this.setBounds(this.page.getBounds());
  }

  override deactivate(): void {
    this.page.onBoundsChange.disconnect(this.setBounds, this);
    super.deactivate();
  }
}
