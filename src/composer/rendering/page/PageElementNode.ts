/*
 * Keeps a scene node in line with one page element. A change of the element invalidates the node,
 * and update then copies position, rotation, size and opacity and calls the subclass's sync,
 * provided that the time of the change or the page's bounds differ from those last seen. A change
 * of the settings calls sync directly. Gestures go on to the view's interactor while the node is
 * interactive, and an optional child shows a warning.
 */
import type { SceneTapEvent } from "@/duvane/scene/events";
import type { DrawResult } from "@/duvane/scene/SceneNode";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { ImageCache } from "@/imagecache/ImageCache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { Signal } from "@/zirca/Signal";
import type { PageElement } from "../../composition/PageElement";
import type { ComposerConfig } from "../ComposerConfig";
import { traceRectangle } from "../drawing";
import type { SceneEditor, SceneInteractor } from "../SceneInteractor";
import type { PageGroupAreaNode } from "../view/PageGroupAreaNode";
import type { ViewNode } from "../view/ViewNode";
import type { PageGroupNode } from "./PageGroupNode";
import { placeWarning } from "./placeWarning";
import { WarningIconNode } from "./WarningIconNode";

/**
 * The node of a page element. Its origin is the element's centre, and it turns with the element. It
 * reads the element at most once a frame, however often that has changed.
 */
export abstract class PageElementNode<Element extends PageElement = PageElement> extends SizedNode {
  /** The time of the element's latest change that the node shows. */
  private lastSync = -1;
  /**
   * Compared by identity, so the page has to hand out the same object until its bounds change. A
   * fresh but equal one would make the node sync again.
   */
  private lastPageBounds: Rectangle | null = null;
  private warningNode: WarningIconNode | null = null;

  /**
   * Does not call sync, because the fields of the subclass are not set yet at this point. The
   * first update does it.
   */
  constructor(
    private readonly pageGroupNode: PageGroupNode,
    protected readonly pageElement: Element,
  ) {
    super(pageElement.getWidth(), pageElement.getHeight());
    // The interactor is reached through the page group node, which is assigned right after super
    // returns and not before.
    const interactor = this.getSceneInteractor();
    if (interactor !== null) {
      this.forward(this.onTap, interactor.onPageElementNodeTap);
      this.forward(this.onDoubleTap, interactor.onPageElementNodeDoubleTap);
      this.forward(this.onHold, interactor.onPageElementNodeHold);
    }
  }

  /** Brings the node's children in line with the element and the settings. */
  abstract sync(): void;

  getPageElement(): Element {
    return this.pageElement;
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

  getEditor(): SceneEditor | null {
    return this.getSceneInteractor()?.getEditor() ?? null;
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

  /** Whether the node may ever show a placeholder: in an editor, outside previews. */
  isEditable(): boolean {
    return this.getSceneInteractor() !== null && !this.isPreview();
  }

  override getCursor(): string | null {
    return this.isInteractive() ? "default" : null;
  }

  getWarningNode(): WarningIconNode | null {
    return this.warningNode;
  }

  enableWarning(): void {
    // Repeated calls keep the icon that is there, so setWarning may be called with the same value
    // again and again.
    if (this.warningNode !== null) return;
    this.warningNode = new WarningIconNode(this.getConfig(), this.pageElement, this.getEditor());
    this.appendChild(this.warningNode);
  }

  disableWarning(): void {
    this.warningNode?.remove();
    this.warningNode = null;
  }

  /** Of the nodes that a view has for one element, whether this one carries the warnings. */
  isOnMainPageGroupArea(): boolean {
    // A locked element is judged by its area: the bottom right one of the view counts. Any other
    // element needs an editor that names this very node; without an editor the comparison is with
    // undefined and gives false.
    if (this.pageElement.isLocked()) {
      const area = this.getViewNode().getView().getBottomRightPageGroupArea();
      return area === this.getPageGroupAreaNode().getArea();
    }
    return !this.isPreview() && this.getEditor()?.getElementNode(this.pageElement) === this;
  }

  override activate(): void {
    super.activate();
    this.pageElement.onChange.connect(this.invalidate, this);
    this.getConfig().onChange.connect(this.handleSettingsChange, this);
    // The settings may have changed while nobody listened, and the element's time would not tell.
    // Forgetting that time makes the next update sync.
    this.lastSync = -1;
  }

  override deactivate(): void {
    this.pageElement.onChange.disconnect(this.invalidate, this);
    this.getConfig().onChange.disconnect(this.handleSettingsChange, this);
    super.deactivate();
  }

  override update(): void {
    const element = this.pageElement;
    // Read before the sync and stored after it, so that a later change made in the meantime is not
    // taken for one that is shown.
    const changed = element.onChange.getLastEmitted();
    const pageBounds = element.getPage().getBounds();
    if (changed !== this.lastSync || pageBounds !== this.lastPageBounds) {
      this.getTransform()
        .setTranslate(element.getAbsoluteX(), element.getAbsoluteY())
        .rotate(element.getRotation());
      this.setSize(element.getWidth(), element.getHeight());
      this.setOpacity(element.getOpacity());
      // In a view without an interactor, what lies out of sight is hidden, and preloadAll passes
      // over hidden nodes, so their images are not waited for.
      if (this.getSceneInteractor() === null) this.setShown(this.isInSight());
      this.sync();
      this.lastSync = changed;
      this.lastPageBounds = pageBounds;
    }
    // Stands outside the check above, so the icon is placed at each update, even if the element
    // itself has not changed.
    if (this.warningNode !== null && this.isOnMainPageGroupArea()) {
      placeWarning(this.warningNode, this);
    }
  }

  override preloadAll(imageCache: ImageCache, promises: Promise<unknown>[]): void {
    if (this.shown) super.preloadAll(imageCache, promises);
  }

  override draw(context: AnyCanvasContext2D): DrawResult {
    if (!this.pageElement.isEffectiveClipToPage()) return true;
    const page = this.pageElement.getPage();
    // The page's rectangle is given in the coordinates of the page group, so it needs the group's
    // transform. The node's own is shifted and turned with the element.
    const transform = this.pageGroupNode.getSceneTransform();
    traceRectangle(context, transform, page.getX(), page.getY(), page.getWidth(), page.getHeight());
    // The clip has to last beyond this method, so the matching restore is returned for the caller
    // to run later. Without it the clip would stay on for whatever is drawn next.
    context.save();
    context.clip();
    return restore;
  }

  /** All that the node may draw on, in its page group; null where that is not known. */
  protected getReach(): Rectangle | null {
    return this.pageElement.getAbsoluteRotatedRectangle().getBoundingBox();
  }

  protected setWarning(isWarned: boolean): void {
    if (isWarned) this.enableWarning();
    else this.disableWarning();
  }

  protected handleSettingsChange(): void {
    // Called directly, since update would find the element unchanged and skip the sync.
    this.sync();
    this.invalidate();
  }

  /** The image of one page must not wait for the photos of the facing page. */
  private isInSight(): boolean {
    const element = this.pageElement;
    const area = this.getPageGroupAreaNode().getArea();
    // A clipped element cannot show beyond its page, so the page's bounds stand in for its own.
    // For an area that shows 0 to 500 across, an unclipped element from 450 to 700 overlaps by 50
    // and is shown, while one from 600 to 700 is hidden.
    const reach = element.isEffectiveClipToPage() ? element.getPage().getBounds() : this.getReach();
    // In doubt the element counts as in sight, since a photo loaded for nothing does less harm
    // than a gap in the image.
    if (reach === null || area.getClipping() !== null) return true;
    return !reach.getIntersection(area.getSourceArea()).isEmpty();
  }

  private forward(gestures: Signal<SceneTapEvent>, target: Signal<SceneTapEvent>): void {
    // Asks at each gesture and not when connecting, so the node may become interactive, or cease
    // to be, without any rewiring.
    gestures.connect((event) => {
      if (this.isInteractive()) target.emit(event);
    });
  }
}

function restore(context: AnyCanvasContext2D): void {
  context.restore();
}
