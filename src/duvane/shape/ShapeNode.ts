/*
 * Puts a shape into the scene and keeps the node's bounds and picture in step with it. The node
 * listens to the shape only while it is in a scene, so a shared shape does not hold on to nodes
 * that were removed. A change of the shape, or of how lines are measured, leads to one handler
 * that invalidates both bounds and picture. Drawing is left to the shape, in two passes where a
 * shadow requires it.
 */
import type { ImageCache } from "@/imagecache/ImageCache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Bounds2 } from "../geometry/Bounds2";
import type { Polygon2 } from "../geometry/Polygon2";
import { SceneNode } from "../scene/SceneNode";
import type { Shape } from "./Shape";

/**
 * Shared by all nodes of this class, so its content holds only within one update and is written to
 * the polygon before that ends.
 */
const helperBounds = new Bounds2();

/** Draws a shape, which other nodes may draw as well. */
export class ShapeNode extends SceneNode {
  private scaleLineWidth = true;

  constructor(private shape: Shape | null = null) {
    super();
  }

  getShape(): Shape | null {
    return this.shape;
  }

  setShape(shape: Shape | null): void {
    if (shape === this.shape) return;
    this.shape?.onChanged.disconnect(this.handleChange, this);
    this.shape = shape;
    // Outside a scene the connection is left to activate, which makes it when the node enters one.
    if (this.isInScene()) shape?.onChanged.connectOnce(this.handleChange, this);
    this.handleChange();
  }

  isScaleLineWidth(): boolean {
    return this.scaleLineWidth;
  }

  /** Whether lines are measured in the node's units and grow with it, or else in the canvas's. */
  setScaleLineWidth(scaleLineWidth: boolean): void {
    if (scaleLineWidth === this.scaleLineWidth) return;
    this.scaleLineWidth = scaleLineWidth;
    this.handleChange();
  }

  override activate(): void {
    super.activate();
    this.shape?.onChanged.connectOnce(this.handleChange, this);
    // The shape may have changed while nobody listened.
    this.invalidateBounds();
  }

  override deactivate(): void {
    // Undoes the connection of activate, or else the shape would keep a reference to this node.
    this.shape?.onChanged.disconnect(this.handleChange, this);
    super.deactivate();
  }

  override updateBoundsPolygon(polygon: Polygon2): void {
    const { shape } = this;
    if (!shape?.getPath()) return;
    const bounds = shape.getBounds(helperBounds);
    // Lines in the canvas's units have no fixed size in the node's units, so they are left out.
    // Empty bounds stay as they are, because growing them would claim an area where nothing is
    // drawn.
    if (this.scaleLineWidth && shape.getStrokeStyle() !== null && !bounds.isEmpty()) {
      // Half of a line lies outside the path: a width of 4 adds 2 on each side, and a missing
      // width counts as 1 and adds 0.5.
      const reach = (shape.getLineWidth() ?? 1) / 2;
      bounds.set(
        bounds.left - reach,
        bounds.top - reach,
        bounds.right + reach,
        bounds.bottom + reach,
      );
    }
    bounds.toPolygon(polygon);
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): boolean {
    const { shape, scaleLineWidth } = this;
    if (shape === null) return true;
    const shadow = this.getEffectiveShadow();
    if (shadow === null) return shape.draw(context, transform, scaleLineWidth);

    // The line of a filled shape lies within the shadow of the fill, and has none of its own.
    const hasBoth = shape.getFillStyle() !== null && shape.getStrokeStyle() !== null;
    context.save();
    shadow.apply(context, transform);
    // With both styles this pass draws the fill alone. With one, it draws whatever there is,
    // shadow included.
    const finished = shape.draw(context, transform, scaleLineWidth, true, !hasBoth);
    context.restore();
    if (!hasBoth) return finished;
    // The restore has dropped the shadow, so the line is drawn without one. The call stands before
    // finished, as the other order would skip the line while the fill is loading.
    return shape.draw(context, transform, scaleLineWidth, false, true) && finished;
  }

  override preload(
    _transform: AffineTransform,
    _imageCache: ImageCache,
    promises: Promise<unknown>[],
  ): void {
    this.shape?.preload(promises);
  }

  private handleChange(): void {
    this.invalidateBounds();
    this.invalidate();
  }
}
