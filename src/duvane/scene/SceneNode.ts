import type { ImageCache } from "@/imagecache/ImageCache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import { recognizeDoubleTaps } from "@/zirca-ui/gestures";
import { Polygon2 } from "../geometry/Polygon2";
import type {
  ScenePointerDownEvent,
  SceneTapEvent,
  SceneTransformStartEvent,
  SceneWheelEvent,
} from "./events";
import { GroupBuffers } from "./GroupBuffers";
import { recognizeHolds, recognizeTaps, recognizeTransforms } from "./gestures";
import { PlacedNode } from "./PlacedNode";
import type { Time } from "./Time";

/** False means that a resource is still loading, and the frame is drawn again. */
// biome-ignore lint/suspicious/noConfusingVoidType: a node that always finishes returns nothing
type Finished = boolean | void;

/** What a node's `draw` answers: whether it finished, or what to call once its children are drawn. */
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
export class SceneNode extends PlacedNode {
  @signal readonly onPointerDown!: Signal<ScenePointerDownEvent>;
  @signal readonly onWheel!: Signal<SceneWheelEvent>;
  @signal(SceneNode.prototype.initTap) readonly onTap!: Signal<SceneTapEvent>;
  /** Emits the second tap of a pair. */
  @signal(SceneNode.prototype.initDoubleTap) readonly onDoubleTap!: Signal<SceneTapEvent>;
  @signal(SceneNode.prototype.initHold) readonly onHold!: Signal<SceneTapEvent>;
  /** A pan, a pinch or a turn of the wheel. Its steps and its end arrive on the event. */
  @signal(SceneNode.prototype.initTransformStart)
  readonly onTransformStart!: Signal<SceneTransformStartEvent>;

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
        this.drawOutline(context, time);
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

  private drawChildren(
    context: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    let finished = true;
    for (let child = this.firstChild; child !== null; child = child.nextSibling) {
      if (!child.drawAll(context, imageCache, time, layer)) finished = false;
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
  private drawOutline(context: AnyCanvasContext2D, time: Time): void {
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
