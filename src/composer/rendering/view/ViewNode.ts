import type { Polygon2 } from "@/duvane/geometry/Polygon2";
import { SceneNode } from "@/duvane/scene/SceneNode";
import { UnsupportedOperationError } from "@/zirca/errors";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { Page } from "../../composition/Page";
import type { PageElement } from "../../composition/PageElement";
import { BarcodeArea } from "../../model/areas/BarcodeArea";
import { BleedArea } from "../../model/areas/BleedArea";
import { CutmaskArea } from "../../model/areas/CutmaskArea";
import { ImageArea } from "../../model/areas/ImageArea";
import { PageGroupArea } from "../../model/areas/PageGroupArea";
import { ShapeArea } from "../../model/areas/ShapeArea";
import type { ViewArea } from "../../model/areas/ViewArea";
import type { View2D } from "../../model/View2D";
import { ComposerConfig } from "../ComposerConfig";
import type { PageElementNode } from "../page/PageElementNode";
import type { PageGroupNode } from "../page/PageGroupNode";
import type { PageNode } from "../page/PageNode";
import type { SceneInteractor } from "../SceneInteractor";
import { BarcodeAreaNode } from "./BarcodeAreaNode";
import { BleedAreaNode } from "./BleedAreaNode";
import { ImageAreaNode } from "./ImageAreaNode";
import { PageGroupAreaNode } from "./PageGroupAreaNode";
import { ShapeAreaNode } from "./ShapeAreaNode";
import type { ViewAreaNode } from "./ViewAreaNode";

/**
 * Draws a view, in millimetres from its top left corner: in an editor, and on every thumbnail and
 * print image. It is built once; the nodes below it follow the design while they are in a scene.
 */
export class ViewNode extends SceneNode {
  private readonly areaNodes: ViewAreaNode[] = [];
  private transparent = true;
  private interactive = false;

  constructor(
    private readonly view: View2D,
    private readonly config = new ComposerConfig(),
    private readonly sceneInteractor: SceneInteractor | null = null,
  ) {
    super();
    let openCutmask: CutmaskArea | null = null;
    let parent: SceneNode = this;
    for (const area of view.getAreas()) {
      if (area instanceof CutmaskArea) continue;
      const cutmask = area.getCutmask();
      // Neighbours with the same mask share a group, since each group costs a canvas.
      if (cutmask !== openCutmask) parent = cutmask === null ? this : this.openGroup(cutmask);
      openCutmask = cutmask;
      const node = this.createViewAreaNode(area);
      this.areaNodes.push(node);
      parent.appendChild(node);
    }
  }

  getView(): View2D {
    return this.view;
  }

  getConfig(): ComposerConfig {
    return this.config;
  }

  getSceneInteractor(): SceneInteractor | null {
    return this.sceneInteractor;
  }

  isTransparent(): boolean {
    return this.transparent;
  }

  /** A view that is not transparent lies on white. */
  setTransparent(transparent: boolean): void {
    if (transparent === this.transparent) return;
    this.transparent = transparent;
    this.invalidate();
  }

  /** Never without an interactor. */
  isInteractive(): boolean {
    return this.interactive && this.sceneInteractor !== null;
  }

  setInteractive(interactive: boolean): void {
    if (interactive === this.interactive) return;
    this.interactive = interactive;
    this.invalidate();
  }

  getPageGroupAreaNodes(): PageGroupAreaNode[] {
    return this.areaNodes.filter((node) => node instanceof PageGroupAreaNode);
  }

  /** Without those of cutmasks. */
  getImageAreaNodes(): ImageAreaNode[] {
    return this.areaNodes.filter((node) => node instanceof ImageAreaNode);
  }

  getShapeAreaNodes(): ShapeAreaNode[] {
    return this.areaNodes.filter((node) => node instanceof ShapeAreaNode);
  }

  getBleedAreaNodes(): BleedAreaNode[] {
    return this.areaNodes.filter((node) => node instanceof BleedAreaNode);
  }

  /** Of an element that is shown several times, the node in its main area. */
  getElementNode(element: PageElement): PageElementNode | null {
    if (!element.isOnPage()) return null;
    return this.findMainNode(element)?.getElementNode(element) ?? null;
  }

  getPageNode(page: Page): PageNode | null {
    return this.findMainNode(page)?.getPageNode(page) ?? null;
  }

  createViewAreaNode(area: ViewArea): ViewAreaNode {
    if (area instanceof PageGroupArea) return new PageGroupAreaNode(this, area);
    if (area instanceof ImageArea) return new ImageAreaNode(this, area);
    if (area instanceof BarcodeArea) return new BarcodeAreaNode(this, area);
    if (area instanceof ShapeArea) return new ShapeAreaNode(this, area);
    if (area instanceof BleedArea) return new BleedAreaNode(this, area);
    throw new UnsupportedOperationError("Unknown view area type");
  }

  override updateBoundsPolygon(bounds: Polygon2): void {
    bounds.setRectangle(0, 0, this.view.getWidth(), this.view.getHeight());
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    if (this.transparent) return;
    context.save();
    transform.apply(context);
    context.fillStyle = "white";
    context.fillRect(0, 0, this.view.getWidth(), this.view.getHeight());
    context.restore();
  }

  private findMainNode(item: PageElement | Page): PageGroupNode | undefined {
    const area = this.view.getMainPageGroupArea(item);
    return this.getPageGroupAreaNodes()
      .find((node) => node.getArea() === area)
      ?.getPageGroupNode();
  }

  /** Returns the node whose children show only on the mask. */
  private openGroup(cutmask: CutmaskArea): SceneNode {
    const source = new SceneNode();
    source.setCompositeOperation("source-atop");
    const group = new SceneNode();
    group.appendChild(new ImageAreaNode(this, cutmask));
    group.appendChild(source);
    this.appendChild(group);
    return source;
  }
}
