import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { clamp } from "@/zirca/math";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { Signal } from "@/zirca/Signal";
import { Layer } from "./Layer";
import type { SceneNode } from "./SceneNode";
import { TreeNode } from "./TreeNode";

/** Handed down to all nodes below the one that has it; the nodes that draw something apply it. */
export interface SceneShadow {
  readonly onChange: Signal<unknown>;
  apply(context: AnyCanvasContext2D, transform: AffineTransform): void;
}

/** How a scene node looks and with what it is drawn together. Every change asks for a new frame. */
export abstract class VisibleNode extends TreeNode {
  protected opacity = 1;
  protected mergedOpacity = true;
  protected shown = true;
  protected showBounds = false;
  protected layers: number = Layer.COMPOSITION;
  protected shadow: SceneShadow | null = null;
  protected compositeOperation: GlobalCompositeOperation | null = null;
  protected cursor: string | null = null;
  protected billboard = false;
  /** Children that blend with their siblings. */
  protected blendingChildren = 0;

  override activate(): void {
    this.shadow?.onChange.connect(this.invalidate, this);
  }

  override deactivate(): void {
    this.shadow?.onChange.disconnect(this.invalidate, this);
  }

  isBillboard(): boolean {
    return this.billboard;
  }

  /** A billboard's units are CSS pixels, whatever the scale of its parents. */
  setBillboard(billboard: boolean): this {
    if (billboard !== this.billboard) {
      this.billboard = billboard;
      this.invalidate();
    }
    return this;
  }

  getOpacity(): number {
    return this.opacity;
  }

  setOpacity(opacity: number): void {
    const clamped = clamp(opacity, 0, 1);
    if (clamped === this.opacity) return;
    this.opacity = clamped;
    this.invalidate();
  }

  isMergedOpacity(): boolean {
    return this.mergedOpacity;
  }

  /** Whether the opacity multiplies that of the parents, or else replaces it. */
  setMergedOpacity(mergedOpacity: boolean): void {
    if (mergedOpacity === this.mergedOpacity) return;
    this.mergedOpacity = mergedOpacity;
    this.invalidate();
  }

  /** Whether the node can be seen on its layers. Its parents are not asked. */
  isShown(): boolean {
    return this.shown && this.scene !== null && (this.layers & this.scene.getVisibleLayers()) !== 0;
  }

  /** A node that is not shown is neither drawn nor hit, nor is anything below it. */
  setShown(shown: boolean): void {
    if (shown === this.shown) return;
    this.shown = shown;
    this.invalidate();
  }

  show(): void {
    this.setShown(true);
  }

  hide(): void {
    this.setShown(false);
  }

  isShowBounds(): boolean {
    return this.showBounds;
  }

  /** Outlines the bounds, for diagnostics. */
  setShowBounds(showBounds: boolean): void {
    if (showBounds === this.showBounds) return;
    this.showBounds = showBounds;
    this.invalidate();
  }

  /** The bits of {@link Layer} on which the node is drawn and gets input. */
  getLayers(): number {
    return this.layers;
  }

  setLayers(layers: number): void {
    if (layers === this.layers) return;
    this.layers = layers;
    this.invalidate();
  }

  getShadow(): SceneShadow | null {
    return this.shadow;
  }

  setShadow(shadow: SceneShadow | null): void {
    if (shadow === this.shadow) return;
    if (this.isInScene()) {
      this.shadow?.onChange.disconnect(this.invalidate, this);
      shadow?.onChange.connect(this.invalidate, this);
    }
    this.shadow = shadow;
    this.invalidate();
  }

  /** The node's own shadow, or else that of the nearest parent with one. */
  getEffectiveShadow(): SceneShadow | null {
    return this.shadow ?? this.parent?.getEffectiveShadow() ?? null;
  }

  getCompositeOperation(): GlobalCompositeOperation | null {
    return this.compositeOperation;
  }

  /** How the node, with all below it, blends with what its parent has drawn before. */
  setCompositeOperation(operation: GlobalCompositeOperation | null): void {
    if (operation === this.compositeOperation) return;
    const before = Number(this.isBlending());
    this.compositeOperation = operation;
    if (this.parent !== null) this.parent.blendingChildren += Number(this.isBlending()) - before;
    this.invalidate();
  }

  setCursor(cursor: string | null): void {
    this.cursor = cursor;
  }

  protected isBlending(): boolean {
    return this.compositeOperation !== null && this.compositeOperation !== "source-over";
  }

  override handleChildAdded(child: SceneNode): void {
    if (child.isBlending()) this.blendingChildren++;
  }

  override handleChildRemoved(child: SceneNode): void {
    if (child.isBlending()) this.blendingChildren--;
  }
}
