/*
 * Keeps one child in step with the background of a provider and holds it as the first child, so
 * that the others lie above it. While active, the node hears of changes through the provider's
 * signal; on activation it also reads the current background, since earlier changes may have gone
 * unheard. Subclasses tell through setExtent which rectangle is covered, and node and background
 * follow.
 */
import type { Polygon2 } from "@/duvane/geometry/Polygon2";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Signal } from "@/zirca/Signal";
import type { Background } from "../../composition/background/Background";
import { type BackgroundNode, createBackgroundNode } from "./backgroundNodes";

/** A page or a page group. */
export interface BackgroundProvider extends DimensionLike {
  readonly onBackgroundChange: Signal<Background | null>;
  getBackground(): Background | null;
}

/** A node that shows the background of a page or a page group below its other children. */
export abstract class NodeWithBackground extends SizedNode {
  private backgroundNode: BackgroundNode | null = null;
  private extent: Rectangle;

  /**
   * Runs before the fields of a subclass are set, so an override that is called from here must not
   * rely on them.
   */
  constructor(private readonly backgroundProvider: BackgroundProvider) {
    super(backgroundProvider.getWidth(), backgroundProvider.getHeight());
    this.extent = new Rectangle(0, 0, this.getWidth(), this.getHeight());
    this.setBackground(backgroundProvider.getBackground());
  }

  setBackground(background: Background | null): void {
    // Compared by identity: passing the background that is shown, or null when there is none,
    // changes nothing.
    if (background === (this.backgroundNode?.getBackground() ?? null)) return;
    this.backgroundNode?.remove();
    this.backgroundNode = null;
    if (background === null) return;

    this.backgroundNode = createBackgroundNode(this, background);
    // A new background node takes over the size alone, while the extent may begin elsewhere than
    // at the origin.
    this.placeBackground();
    if (this.firstChild === null) this.appendChild(this.backgroundNode);
    else this.insertBefore(this.backgroundNode, this.firstChild);
  }

  override activate(): void {
    super.activate();
    this.backgroundProvider.onBackgroundChange.connect(this.setBackground, this);
    this.setBackground(this.backgroundProvider.getBackground());
  }

  override deactivate(): void {
    this.backgroundProvider.onBackgroundChange.disconnect(this.setBackground, this);
    super.deactivate();
  }

  override updateBoundsPolygon(bounds: Polygon2): void {
    bounds.setRectangle(this.extent);
  }

  /** What the node and its background cover, in the node's coordinates. */
  protected setExtent(extent: Rectangle): void {
    // Spares a redraw when nothing has changed, so callers may pass an equal rectangle as often as
    // they like.
    if (extent.equals(this.extent)) return;
    this.extent = extent;
    this.setSize(extent.getWidth(), extent.getHeight());
    this.placeBackground();
    this.invalidateBounds();
    this.invalidate();
  }

  private placeBackground(): void {
    const { backgroundNode, extent } = this;
    backgroundNode?.setSize(extent.getWidth(), extent.getHeight());
    backgroundNode?.getTransform().setTranslate(extent.getX(), extent.getY());
  }
}
