import type { ImageCache } from "@/imagecache/ImageCache";
import { IllegalArgumentError } from "@/zirca/errors";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { clamp } from "@/zirca/math";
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
import { Layer } from "./Layer";
import type { Scene } from "./Scene";
import type { Time } from "./Time";

/** Handed down to all nodes below the one that has it; the nodes that draw something apply it. */
export interface SceneShadow {
  readonly onChange: Signal<unknown>;
  apply(context: AnyCanvasContext2D, transform: AffineTransform): void;
}

/** Changes a node while it is in the node's list of animations, once a frame. */
export interface SceneAnimation {
  update(node: SceneNode, time: Time): void;
}

type NodeType<T extends SceneNode> = abstract new (...args: never[]) => T;

/** False means that a resource is still loading, and the frame is drawn again. */
// biome-ignore lint/suspicious/noConfusingVoidType: a node that always finishes returns nothing
type Finished = boolean | void;

/** What a node's `draw` returns: whether it finished, or what to call once its children are drawn. */
export type DrawResult = Finished | ((context: AnyCanvasContext2D) => Finished);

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
export class SceneNode {
  @signal readonly onPointerDown!: Signal<ScenePointerDownEvent>;
  @signal readonly onWheel!: Signal<SceneWheelEvent>;
  @signal(SceneNode.prototype.initTap) readonly onTap!: Signal<SceneTapEvent>;
  /** Emits the second tap of a pair. */
  @signal(SceneNode.prototype.initDoubleTap) readonly onDoubleTap!: Signal<SceneTapEvent>;
  @signal(SceneNode.prototype.initHold) readonly onHold!: Signal<SceneTapEvent>;
  /** A pan, a pinch or a turn of the wheel. Its steps and its end arrive on the event. */
  @signal(SceneNode.prototype.initTransformStart)
  readonly onTransformStart!: Signal<SceneTransformStartEvent>;

  private id: string | null = null;
  protected scene: Scene | null = null;
  protected parent: SceneNode | null = null;
  protected previousSibling: SceneNode | null = null;
  protected nextSibling: SceneNode | null = null;
  protected firstChild: SceneNode | null = null;
  protected lastChild: SceneNode | null = null;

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
  private blendingChildren = 0;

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
  private treeLayers = -1;

  // What subclasses override

  /** Runs when the node enters a scene. Connect to models here, so that nodes outside hold none. */
  activate(): void {
    this.shadow?.onChange.connect(this.invalidate, this);
  }

  /** Runs when the node leaves its scene. */
  deactivate(): void {
    this.shadow?.onChange.disconnect(this.invalidate, this);
  }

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
    _context: AnyCanvasContext2D,
    _transform: AffineTransform,
    _imageCache: ImageCache,
  ): DrawResult {}

  /** Adds a promise for each resource that must be there before the node can be drawn. */
  preload(
    _transform: AffineTransform,
    _imageCache: ImageCache,
    _promises: Promise<unknown>[],
  ): void {}

  // The tree: children run from the first drawn to the last, and all nodes of a tree share one scene

  toString(): string {
    return this.id ?? "Scene Node";
  }

  getId(): string | null {
    return this.id;
  }

  /** A name for diagnostics. */
  setId(id: string | null): void {
    this.id = id;
  }

  getScene(): Scene | null {
    return this.scene;
  }

  isInScene(): boolean {
    return this.scene !== null;
  }

  /** Whether the node is the root of a scene. */
  isRoot(): boolean {
    return this.scene !== null && this.parent === null;
  }

  getParent(): SceneNode | null {
    return this.parent;
  }

  getFirstChild(): SceneNode | null {
    return this.firstChild;
  }

  getLastChild(): SceneNode | null {
    return this.lastChild;
  }

  getNextSibling(): SceneNode | null {
    return this.nextSibling;
  }

  getPreviousSibling(): SceneNode | null {
    return this.previousSibling;
  }

  hasChildNodes(): boolean {
    return this.firstChild !== null;
  }

  /** Moves the node and all below it. Belongs to the tree: other callers append and remove nodes. */
  setScene(scene: Scene | null): void {
    if (scene === this.scene) return;
    if (this.scene !== null) this.deactivate();
    this.scene = scene;
    if (scene !== null) this.activate();
    this.forEachChild((child) => child.setScene(scene));
  }

  /** Puts the node on top of the other children. It leaves its former parent. */
  appendChild(node: SceneNode): void {
    if (node === this) throw new IllegalArgumentError("node can not be appended to itself");
    this.checkNoAncestor(node);
    node.remove();
    this.link(node, null);
    node.invalidate();
    this.invalidate();
  }

  removeChild(node: SceneNode): void {
    if (node.parent !== this) throw new IllegalArgumentError("node must be a child node");
    this.unlink(node);
    node.invalidate();
    this.invalidate();
  }

  /** Puts the node directly below one of the children. It leaves its former parent. */
  insertBefore(newNode: SceneNode, refNode: SceneNode): void {
    if (newNode === this) throw new IllegalArgumentError("node can not be inserted into itself");
    if (refNode.parent !== this) throw new IllegalArgumentError("refNode must be a child node");
    if (newNode === refNode) return;
    this.checkNoAncestor(newNode);
    newNode.remove();
    this.link(newNode, refNode);
    this.invalidate();
  }

  replaceChild(oldNode: SceneNode, newNode: SceneNode): void {
    if (newNode === this) throw new IllegalArgumentError("newNode must not be the parent node");
    if (oldNode.parent !== this) throw new IllegalArgumentError("oldNode must be a child node");
    if (oldNode === newNode) return;
    this.checkNoAncestor(newNode);
    const { nextSibling } = oldNode;
    this.removeChild(oldNode);
    if (nextSibling === null) this.appendChild(newNode);
    else this.insertBefore(newNode, nextSibling);
  }

  remove(): void {
    this.parent?.removeChild(this);
  }

  /** Puts the given node in the place of this one. */
  replace(node: SceneNode): void {
    this.parent?.replaceChild(this, node);
  }

  /** Removes all children. */
  clear(): void {
    while (this.lastChild !== null) this.removeChild(this.lastChild);
  }

  /** The callback may remove the child that it gets. */
  forEachChild<Context = this>(
    callback: (this: Context, child: SceneNode, index: number) => void,
    context: Context = this as unknown as Context,
  ): void {
    let index = 0;
    let child = this.firstChild;
    while (child !== null) {
      const next: SceneNode | null = child.nextSibling;
      callback.call(context, child, index);
      index++;
      child = next;
    }
  }

  getChildren(): SceneNode[] {
    return this.mapChildren((child) => child);
  }

  mapChildren<T, Context = this>(
    callback: (this: Context, child: SceneNode, index: number) => T,
    context: Context = this as unknown as Context,
  ): T[] {
    const result: T[] = [];
    this.forEachChild((child, index) => result.push(callback.call(context, child, index)));
    return result;
  }

  filterChildren<Context = this>(
    callback: (this: Context, child: SceneNode, index: number) => boolean,
    context: Context = this as unknown as Context,
  ): SceneNode[] {
    return this.getChildren().filter((child, index) => callback.call(context, child, index));
  }

  getChildrenByType<T extends SceneNode>(type: NodeType<T>): T[] {
    return this.getChildren().filter((child): child is T => child instanceof type);
  }

  getFirstChildByType<T extends SceneNode>(type: NodeType<T>): T | null {
    for (let child = this.firstChild; child !== null; child = child.nextSibling) {
      if (child instanceof type) return child;
    }
    return null;
  }

  getLastChildByType<T extends SceneNode>(type: NodeType<T>): T | null {
    for (let child = this.lastChild; child !== null; child = child.previousSibling) {
      if (child instanceof type) return child;
    }
    return null;
  }

  /** All nodes below this one, in drawing order, added to the given list. */
  getNodesByType<T extends SceneNode>(type: NodeType<T>, result: T[] = []): T[] {
    this.forEachChild((child) => {
      if (child instanceof type) result.push(child);
      child.getNodesByType(type, result);
    });
    return result;
  }

  private link(node: SceneNode, next: SceneNode | null): void {
    const previous = next === null ? this.lastChild : next.previousSibling;
    node.previousSibling = previous;
    node.nextSibling = next;
    if (previous === null) this.firstChild = node;
    else previous.nextSibling = node;
    if (next === null) this.lastChild = node;
    else next.previousSibling = node;
    node.parent = this;
    if (node.isBlending()) this.blendingChildren++;
    node.setScene(this.scene);
  }

  private unlink(node: SceneNode): void {
    const { previousSibling, nextSibling } = node;
    if (previousSibling === null) this.firstChild = nextSibling;
    else previousSibling.nextSibling = nextSibling;
    if (nextSibling === null) this.lastChild = previousSibling;
    else nextSibling.previousSibling = previousSibling;
    node.parent = null;
    node.previousSibling = null;
    node.nextSibling = null;
    if (node.isBlending()) this.blendingChildren--;
    node.setScene(null);
  }

  /** A tree that hangs below itself would be lost. */
  private checkNoAncestor(node: SceneNode): void {
    if (node.firstChild === null) return;
    for (let ancestor = this.parent; ancestor !== null; ancestor = ancestor.parent) {
      if (ancestor === node) {
        throw new IllegalArgumentError("node can not be put below itself");
      }
    }
  }

  // The look: every change asks for a new frame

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

  private isBlending(): boolean {
    return this.compositeOperation !== null && this.compositeOperation !== "source-over";
  }

  // The place: transform, bounds, and which nodes lie at a point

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
  invalidate(): void {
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

  // Drawing

  /** By how much drawn images should exceed the canvas's resolution. */
  getImageScale(): number {
    if (this.parent === null) return this.scene?.getImageScale() ?? 1;
    return this.parent.isBuffered() ? 1 : this.parent.getImageScale();
  }

  /** How many pixels of a drawn image a unit of the node needs. */
  protected getPixelScale(transform: AffineTransform): number {
    return Math.max(transform.getScaleX(), transform.getScaleY()) * this.getImageScale();
  }

  /** Draws one layer of the node and of all below it, and returns whether that is final. */
  drawAll(context: AnyCanvasContext2D, imageCache: ImageCache, time: Time, layer: number): boolean {
    if (!this.shown || (this.treeLayers & layer) === 0) return true;
    if ((this.layers & layer) === 0) return this.drawChildren(context, imageCache, time, layer);

    const isFaded = this.applyOpacity(context);
    try {
      let finished: boolean;
      if (this.isBuffered()) {
        finished = this.drawGroup(context, imageCache, time, layer);
      } else {
        if (this.compositeOperation) context.globalCompositeOperation = this.compositeOperation;
        finished = this.drawContent(context, imageCache, time, layer);
      }
      if (this.showBounds) {
        this.drawBounds(context, time);
        finished = false;
      }
      return finished && this.animations.length === 0;
    } finally {
      if (isFaded) context.restore();
    }
  }

  /** Returns whether that has saved the context. */
  private applyOpacity(context: AnyCanvasContext2D): boolean {
    const { opacity } = this;
    if (this.mergedOpacity ? opacity === 1 : opacity === context.globalAlpha) return false;
    context.save();
    context.globalAlpha = this.mergedOpacity ? opacity * context.globalAlpha : opacity;
    return true;
  }

  private drawContent(
    context: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    let result: DrawResult = true;
    let finished = true;
    try {
      result = this.draw(context, this.sceneTransform, imageCache);
      finished = this.drawChildren(context, imageCache, time, layer) && result !== false;
    } finally {
      if (typeof result === "function" && result(context) === false) finished = false;
      context.globalCompositeOperation = "source-over";
    }
    return finished;
  }

  protected drawChildren(
    context: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    let finished = true;
    for (let child = this.firstChild; child !== null; ) {
      // A node that removes itself while it is drawn forgets its sibling.
      const next: SceneNode | null = child.nextSibling;
      if (!child.drawAll(context, imageCache, time, layer)) finished = false;
      child = child.parent === this ? child.nextSibling : next;
    }
    return finished;
  }

  /** Draws on a canvas apart, which then goes onto the context as a whole. */
  private drawGroup(
    context: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    const { width, height } = context.canvas;
    const scale = this.getImageScale();
    const buffers = this.scene?.getGroupBuffers() ?? new GroupBuffers();
    const buffer = buffers.open(width * scale, height * scale);
    buffer.save();
    try {
      buffer.scale(scale, scale);
      const { a, b, c, d, e, f } = context.getTransform();
      buffer.transform(a, b, c, d, e, f);
      const finished = this.drawContent(buffer, imageCache, time, layer);

      context.save();
      if (this.compositeOperation) context.globalCompositeOperation = this.compositeOperation;
      context.resetTransform();
      context.drawImage(buffer.canvas, 0, 0, width, height);
      context.restore();
      return finished;
    } finally {
      buffer.restore();
      buffers.close();
    }
  }

  /** Two dashed lines that run along the bounds. */
  private drawBounds(context: AnyCanvasContext2D, time: Time): void {
    if (this.sceneBoundsPolygon.isEmpty()) return;
    const offset = Math.round(((time.getNow() % 1000) * 50) / 1000);
    context.save();
    context.globalAlpha = 0.75;
    context.lineWidth = 3;
    context.setLineDash(OUTLINE_DASHES);

    context.lineDashOffset = offset;
    this.sceneBoundsPolygon.draw(context);
    context.strokeStyle = "#ff0000";
    context.stroke();

    context.lineDashOffset = offset + 25;
    this.sceneBounds.toPolygon(outline).draw(context);
    context.strokeStyle = "#00ff00";
    context.stroke();
    context.beginPath();
    context.restore();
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
