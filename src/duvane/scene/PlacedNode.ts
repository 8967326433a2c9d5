import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import type { Components } from "@/zirca/math/Vector2";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import { Bounds2 } from "../geometry/Bounds2";
import { Polygon2 } from "../geometry/Polygon2";
import type { SceneNode } from "./SceneNode";
import type { Time } from "./Time";
import { VisibleNode } from "./VisibleNode";

/** Changes a node while it is in the node's list of animations, once a frame. */
export interface SceneAnimation {
  update(node: SceneNode, time: Time): void;
}

/** Where a scene node is: its transform, its bounds, and which nodes lie at a point. */
export abstract class PlacedNode extends VisibleNode {
  private readonly transform = new MutableAffineTransform();
  /** Replaced on every change, so that a running pass keeps the list that it began with. */
  protected animations: readonly SceneAnimation[] = [];

  private valid = false;
  private boundsValid = false;
  private readonly boundsPolygon = new Polygon2();

  // The results of the latest update pass.
  protected readonly sceneTransform = new MutableAffineTransform();
  protected readonly sceneBoundsPolygon = new Polygon2();
  protected readonly sceneBounds = new Bounds2();
  /** Of the node and all below it. */
  private readonly treeBounds = new Bounds2();
  /** Of the node and all below it; all layers until the first update. */
  protected treeLayers = -1;

  /** Fills in the bounds in the node's own coordinates. */
  updateBoundsPolygon(result: Polygon2): void {
    result.clear();
  }

  /** Runs in each update pass before the node is placed. The size is that of the canvas in pixels. */
  update(_time: Time, _width: number, _height: number): void {}

  /** Runs in each update pass once the node is placed, and may move it. */
  alignNode(_sceneTransform: MutableAffineTransform): void {}

  /** The live transform to the parent's coordinates. Changing it directly does not ask for a frame. */
  getTransform(): MutableAffineTransform {
    return this.transform;
  }

  /** The live transform to scene coordinates, as of the latest update. */
  getSceneTransform(): MutableAffineTransform {
    return this.sceneTransform;
  }

  scale(sx: number, sy = sx): void {
    this.transform.scale(sx, sy);
    this.invalidate();
  }

  translate(dx: number, dy: number): void {
    this.transform.translate(dx, dy);
    this.invalidate();
  }

  /** By radians, clockwise on the screen. */
  rotate(angle: number): void {
    this.transform.rotate(angle);
    this.invalidate();
  }

  /** Null where the node has no cursor of its own at the position, given in its own coordinates. */
  getCursor(position: Components | null = null): string | null {
    if (this.cursor === null || position === null) return this.cursor;
    this.validateBounds();
    return this.boundsPolygon.contains(position) ? this.cursor : null;
  }

  getAnimations(): SceneAnimation[] {
    return [...this.animations];
  }

  addAnimation(animation: SceneAnimation): void {
    this.animations = [...this.animations, animation];
    this.invalidate();
  }

  removeAnimation(animation: SceneAnimation): void {
    const index = this.animations.indexOf(animation);
    if (index < 0) return;
    this.animations = this.animations.toSpliced(index, 1);
    this.invalidate();
  }

  /** Whether there was no change since the latest frame. */
  isValid(): boolean {
    return this.valid;
  }

  /** Asks for a new frame, unless an earlier change has done so. */
  override invalidate(): void {
    if (!this.valid) return;
    this.valid = false;
    if (this.parent !== null) this.parent.invalidate();
    else void this.scene?.invalidate();
  }

  /**
   * Lets the node and all below it ask for a new frame again. That includes what no pass will draw:
   * an invalid node would keep quiet about the changes below it, and about its own change to a
   * visible layer.
   */
  validate(): void {
    this.valid = true;
    for (let child = this.firstChild; child !== null; child = child.nextSibling) {
      child.validate();
    }
  }

  /** Has `updateBoundsPolygon` called before the bounds are used again. */
  invalidateBounds(): void {
    this.boundsValid = false;
  }

  validateBounds(): void {
    if (this.boundsValid) return;
    this.updateBoundsPolygon(this.boundsPolygon);
    this.boundsValid = true;
  }

  getBoundsPolygon(result = new Polygon2()): Polygon2 {
    this.validateBounds();
    return result.set(this.boundsPolygon);
  }

  /** The live polygon of the latest update. */
  getSceneBoundsPolygon(): Polygon2 {
    return this.sceneBoundsPolygon;
  }

  /** The live bounds of the latest update. */
  getSceneBounds(): Bounds2 {
    return this.sceneBounds;
  }

  /** Places the node and all below it, and returns their layers. */
  updateAll(
    this: SceneNode,
    parentTransform: AffineTransform,
    time: Time,
    width: number,
    height: number,
  ): number {
    const { animations, sceneTransform, sceneBounds, sceneBoundsPolygon, treeBounds } = this;
    for (let i = 0; i < animations.length; i++) animations[i].update(this, time);
    this.update(time, width, height);

    sceneTransform.set(parentTransform).transform(this.transform);
    if (this.billboard) this.undoScale(parentTransform);
    this.validateBounds();
    this.alignNode(sceneTransform);
    sceneBoundsPolygon.set(this.boundsPolygon).transform(sceneTransform).getBounds(sceneBounds);

    treeBounds.setBounds(sceneBounds);
    let layers = this.layers;
    let child = this.firstChild;
    while (child !== null) {
      // Before its update, in which it may remove itself.
      const next: SceneNode | null = child.nextSibling;
      layers |= child.updateAll(sceneTransform, time, width, height);
      treeBounds.updateBounds(child.treeBounds);
      child = next;
    }
    this.treeLayers = layers;
    return layers;
  }

  private undoScale(parentTransform: AffineTransform): void {
    const ratio = this.scene?.getDevicePixelRatio() ?? getDevicePixelRatio();
    const sx = parentTransform.getScaleX();
    const sy = parentTransform.getScaleY();
    // Below a parent that is scaled to nothing there is nothing to see.
    if (sx > 0 && sy > 0) this.sceneTransform.scale(ratio / sx, ratio / sy);
  }

  /** Hit tests take scene coordinates, and the bounds of the latest update. */
  contains(x: number, y: number): boolean {
    return this.sceneBounds.contains(x, y) && this.sceneBoundsPolygon.contains(x, y);
  }

  /** The nodes at a point from the topmost down, put before those of the given list. */
  getChildrenAt(this: SceneNode, x: number, y: number, result: SceneNode[] = []): SceneNode[] {
    if (!this.shown || !this.treeBounds.contains(x, y)) return result;
    if (this.contains(x, y)) result.unshift(this);
    for (let child = this.firstChild; child !== null; child = child.nextSibling) {
      child.getChildrenAt(x, y, result);
    }
    return result;
  }

  /** The node on the highest layer, and of several there the topmost one. */
  getChildAt(this: SceneNode, x: number, y: number): SceneNode | null {
    let best: SceneNode | null = null;
    let bestLayers = 0;
    for (const node of this.getChildrenAt(x, y)) {
      if ((node.layers & ~bestLayers) > bestLayers) {
        best = node;
        bestLayers = node.layers;
      }
    }
    return best;
  }
}
