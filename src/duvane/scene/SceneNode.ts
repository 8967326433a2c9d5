import type { ImageCache } from "@/imagecache/ImageCache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import type { Components } from "@/zirca/math/Vector2";
import { type Signal, signal } from "@/zirca/Signal";
import { recognizeDoubleTaps } from "@/zirca-ui/gestures";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import { Bounds2 } from "../geometry/Bounds2";
import { Polygon2 } from "../geometry/Polygon2";
import type {
  ScenePointerDownEvent,
  SceneTapEvent,
  SceneTransformStartEvent,
  SceneWheelEvent,
} from "./events";
import { GroupBuffers } from "./GroupBuffers";
import { recognizeHolds, recognizeTaps, recognizeTransforms } from "./gestures";
import type { Time } from "./Time";
import { VisibleNode } from "./VisibleNode";

/** Changes a node while it is in the node's list of animations, once a frame. */
export interface SceneAnimation {
  update(node: SceneNode, time: Time): void;
}

/** False means that a resource is still loading, and the frame is drawn again. */
// biome-ignore lint/suspicious/noConfusingVoidType: a node that always finishes returns nothing
type Finished = boolean | void;

/** What a node's `draw` answers: whether it finished, or what to call once its children are drawn. */
export type DrawResult = Finished | ((ctx: AnyCanvasContext2D) => Finished);

const OUTLINE_DASHES = [25, 25];
const outline = new Polygon2();

/**
 * A node of the retained scene graph, on which every canvas, thumbnail and print image is drawn. It
 * places its children. Subclasses draw something: they override `draw`, `updateBoundsPolygon` and
 * `preload`, and follow their models in `update`, or from `activate` to `deactivate`.
 *
 * Each frame has an update pass, which computes where everything is, then a drawing pass for each
 * layer. Opacity, clipping and blending of a node act on its children in the passes of its own layers.
 */
export class SceneNode extends VisibleNode {
  @signal readonly onPointerDown!: Signal<ScenePointerDownEvent>;
  @signal readonly onWheel!: Signal<SceneWheelEvent>;
  @signal(SceneNode.prototype.initTap) readonly onTap!: Signal<SceneTapEvent>;
  /** Emits the second tap of a pair. */
  @signal(SceneNode.prototype.initDoubleTap) readonly onDoubleTap!: Signal<SceneTapEvent>;
  @signal(SceneNode.prototype.initHold) readonly onHold!: Signal<SceneTapEvent>;
  /** A pan, a pinch or a turn of the wheel. Its steps and its end arrive on the event. */
  @signal(SceneNode.prototype.initTransformStart)
  readonly onTransformStart!: Signal<SceneTransformStartEvent>;

  private readonly transform = new MutableAffineTransform();
  /** Replaced on every change, so that a running pass keeps the list that it began with. */
  private animations: readonly SceneAnimation[] = [];

  private valid = false;
  private boundsValid = false;
  private readonly boundsPolygon = new Polygon2();

  // The results of the latest update pass.
  private readonly sceneTransform = new MutableAffineTransform();
  private readonly sceneBoundsPolygon = new Polygon2();
  private readonly sceneBounds = new Bounds2();
  /** Of the node and all below it. */
  private readonly treeBounds = new Bounds2();
  /** Of the node and all below it; all layers until the first update. */
  private treeLayers = -1;

  /** Fills in the bounds in the node's own coordinates. */
  updateBoundsPolygon(result: Polygon2): void {
    result.clear();
  }

  /** Runs in each update pass before the node is placed. The size is that of the canvas in pixels. */
  update(_time: Time, _width: number, _height: number): void {}

  /** Runs in each update pass once the node is placed, and may move it. */
  alignNode(_sceneTransform: MutableAffineTransform): void {}

  /** `transform` leads from the node to the scene; the node applies it to the context itself. */
  draw(
    _ctx: AnyCanvasContext2D,
    _transform: AffineTransform,
    _imageCache: ImageCache,
  ): DrawResult {}

  /** Adds a promise for each resource that must be there before the node can be drawn. */
  preload(
    _transform: AffineTransform,
    _imageCache: ImageCache,
    _promises: Promise<unknown>[],
  ): void {}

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

  /** By how much drawn images should exceed the canvas's resolution. */
  getImageScale(): number {
    if (this.parent === null) return this.scene?.getImageScale() ?? 1;
    return this.parent.isBuffered() ? 1 : this.parent.getImageScale();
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
  updateAll(parentTransform: AffineTransform, time: Time, width: number, height: number): number {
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
      unite(treeBounds, child.treeBounds);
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

  /** Draws one layer of the node and of all below it, and returns whether that is final. */
  drawAll(ctx: AnyCanvasContext2D, imageCache: ImageCache, time: Time, layer: number): boolean {
    if (!this.shown || (this.treeLayers & layer) === 0) return true;
    if ((this.layers & layer) === 0) return this.drawChildren(ctx, imageCache, time, layer);

    const isFaded = this.applyOpacity(ctx);
    try {
      let finished: boolean;
      if (this.isBuffered()) {
        finished = this.drawGroup(ctx, imageCache, time, layer);
      } else {
        if (this.compositeOperation) ctx.globalCompositeOperation = this.compositeOperation;
        finished = this.drawContent(ctx, imageCache, time, layer);
      }
      if (this.showBounds) {
        this.drawOutline(ctx, time);
        finished = false;
      }
      return finished && this.animations.length === 0;
    } finally {
      if (isFaded) ctx.restore();
    }
  }

  /** Returns whether that has saved the context. */
  private applyOpacity(ctx: AnyCanvasContext2D): boolean {
    const { opacity } = this;
    if (this.mergedOpacity ? opacity === 1 : opacity === ctx.globalAlpha) return false;
    ctx.save();
    ctx.globalAlpha = this.mergedOpacity ? opacity * ctx.globalAlpha : opacity;
    return true;
  }

  private drawContent(
    ctx: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    let result: DrawResult = true;
    let finished = true;
    try {
      result = this.draw(ctx, this.sceneTransform, imageCache);
      finished = this.drawChildren(ctx, imageCache, time, layer) && result !== false;
    } finally {
      if (typeof result === "function" && result(ctx) === false) finished = false;
      ctx.globalCompositeOperation = "source-over";
    }
    return finished;
  }

  private drawChildren(
    ctx: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    let finished = true;
    for (let child = this.firstChild; child !== null; child = child.nextSibling) {
      if (!child.drawAll(ctx, imageCache, time, layer)) finished = false;
    }
    return finished;
  }

  /** Draws on a canvas apart, which then goes onto the context as a whole. */
  private drawGroup(
    ctx: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    const { width, height } = ctx.canvas;
    const scale = this.getImageScale();
    const buffers = this.scene?.getGroupBuffers() ?? new GroupBuffers();
    const buffer = buffers.open(width * scale, height * scale);
    buffer.save();
    try {
      buffer.scale(scale, scale);
      const { a, b, c, d, e, f } = ctx.getTransform();
      buffer.transform(a, b, c, d, e, f);
      const finished = this.drawContent(buffer, imageCache, time, layer);

      ctx.save();
      if (this.compositeOperation) ctx.globalCompositeOperation = this.compositeOperation;
      ctx.resetTransform();
      ctx.drawImage(buffer.canvas, 0, 0, width, height);
      ctx.restore();
      return finished;
    } finally {
      buffer.restore();
      buffers.close();
    }
  }

  /** Two dashed lines that run along the bounds. */
  private drawOutline(ctx: AnyCanvasContext2D, time: Time): void {
    if (this.sceneBoundsPolygon.isEmpty()) return;
    const offset = Math.round(((time.getNow() % 1000) * 50) / 1000);
    ctx.save();
    ctx.globalAlpha = 0.75;
    ctx.lineWidth = 3;
    ctx.setLineDash(OUTLINE_DASHES);

    ctx.lineDashOffset = offset;
    this.sceneBoundsPolygon.draw(ctx);
    ctx.strokeStyle = "#ff0000";
    ctx.stroke();

    ctx.lineDashOffset = offset + 25;
    this.sceneBounds.toPolygon(outline).draw(ctx);
    ctx.strokeStyle = "#00ff00";
    ctx.stroke();
    ctx.beginPath();
    ctx.restore();
  }

  preloadAll(imageCache: ImageCache, promises: Promise<unknown>[]): void {
    this.preload(this.sceneTransform, imageCache, promises);
    this.forEachChild((child) => child.preloadAll(imageCache, promises));
  }

  /** Whether the node is drawn apart, so that it blends as a whole or its children among themselves. */
  private isBuffered(): boolean {
    if (this.isRoot()) return false;
    if (this.blendingChildren > 0) return true;
    const first = this.firstChild;
    return (
      this.isBlending() && first !== null && (first.nextSibling !== null || first.hasChildNodes())
    );
  }

  /** Hit tests take scene coordinates, and the bounds of the latest update. */
  contains(x: number, y: number): boolean {
    return this.sceneBounds.contains(x, y) && this.sceneBoundsPolygon.contains(x, y);
  }

  /** The nodes at a point from the topmost down, put before those of the given list. */
  getChildrenAt(x: number, y: number, result: SceneNode[] = []): SceneNode[] {
    if (!this.shown || !this.treeBounds.contains(x, y)) return result;
    if (this.contains(x, y)) result.unshift(this);
    for (let child = this.firstChild; child !== null; child = child.nextSibling) {
      child.getChildrenAt(x, y, result);
    }
    return result;
  }

  /** The node on the highest layer, and of several there the topmost one. */
  getChildAt(x: number, y: number): SceneNode | null {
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

  private initTap(taps: Signal<SceneTapEvent>): () => void {
    return recognizeTaps(this, taps);
  }

  private initDoubleTap(doubleTaps: Signal<SceneTapEvent>): () => void {
    return recognizeDoubleTaps(this.onTap, doubleTaps);
  }

  private initHold(holds: Signal<SceneTapEvent>): () => void {
    return recognizeHolds(this, holds);
  }

  private initTransformStart(starts: Signal<SceneTransformStartEvent>): () => void {
    return recognizeTransforms(this, starts);
  }
}

function unite(bounds: Bounds2, other: Bounds2): void {
  bounds.set(
    Math.min(bounds.left, other.left),
    Math.min(bounds.top, other.top),
    Math.max(bounds.right, other.right),
    Math.max(bounds.bottom, other.bottom),
  );
}
