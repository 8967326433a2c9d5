import type { ImageCache } from "@/imagecache/ImageCache";
import { type AnyCanvasContext2D, createCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { Layer } from "./Layer";
import { SceneNode } from "./SceneNode";
import type { Time } from "./Time";

/** Fewer nodes are drawn faster than a bitmap of the canvas's size. */
const SHORTEST_RUN = 8;

/**
 * A group that, while a few of its children are dragged, draws all below them from one bitmap and
 * all above them from another. A frame then costs the same however full the group is.
 */
export class HoldingNode extends SceneNode {
  /** The children that have changed since `hold`; null while nothing is held. */
  private restless: Set<SceneNode> | null = null;
  private readonly below = new StillRun();
  private readonly between: SceneNode[] = [];
  private readonly above = new StillRun();
  private readonly heldTransform = new MutableAffineTransform();

  hold(): void {
    this.restless ??= new Set();
  }

  release(): void {
    if (this.restless === null) return;
    this.restless = null;
    this.between.length = 0;
    this.below.clear();
    this.above.clear();
    this.invalidate();
  }

  override deactivate(): void {
    this.release();
    super.deactivate();
  }

  override updateAll(
    parentTransform: AffineTransform,
    time: Time,
    width: number,
    height: number,
  ): number {
    const layers = super.updateAll(parentTransform, time, width, height);
    if (this.restless !== null) this.sortChildren(this.restless);
    return layers;
  }

  protected override drawChildren(
    context: AnyCanvasContext2D,
    imageCache: ImageCache,
    time: Time,
    layer: number,
  ): boolean {
    // Faded as one bitmap, overlapping nodes would no longer shine through each other.
    if (this.between.length === 0 || layer !== Layer.COMPOSITION || context.globalAlpha < 1) {
      return super.drawChildren(context, imageCache, time, layer);
    }
    const below = this.below.draw(context, imageCache, time);
    const between = drawEach(this.between, context, imageCache, time);
    return this.above.draw(context, imageCache, time) && below && between;
  }

  private sortChildren(restless: Set<SceneNode>): void {
    const { below, between, above, heldTransform, sceneTransform } = this;
    if (!heldTransform.equals(sceneTransform)) {
      heldTransform.set(sceneTransform);
      below.clear();
      above.clear();
    }
    let first: SceneNode | null = null;
    let last: SceneNode | null = null;
    for (let child = this.firstChild; child !== null; child = child.getNextSibling()) {
      // A child that blends needs what lies below it on the same canvas.
      if (!child.isValid() || child.getCompositeOperation() !== null) restless.add(child);
      if (!restless.has(child)) continue;
      first ??= child;
      last = child;
    }
    between.length = 0;
    if (last === null) return;
    const end = last.getNextSibling();
    for (let child = first; child !== end && child !== null; child = child.getNextSibling()) {
      between.push(child);
    }
    below.setNodes(this.firstChild, first);
    above.setNodes(end, null);
  }
}

/** Neighbours that don't change, and their bitmap. */
class StillRun {
  private readonly nodes: SceneNode[] = [];
  private bitmap: CanvasRenderingContext2D | null = null;
  private isDrawn = false;

  /** From `first` up to, but without, `end`. */
  setNodes(first: SceneNode | null, end: SceneNode | null): void {
    const { nodes } = this;
    let count = 0;
    for (let node = first; node !== end && node !== null; node = node.getNextSibling()) {
      if (nodes[count] !== node) this.isDrawn = false;
      nodes[count++] = node;
    }
    if (nodes.length !== count) this.isDrawn = false;
    nodes.length = count;
  }

  clear(): void {
    // Safari counts a canvas against its limit until it is collected, or has no size.
    if (this.bitmap !== null) this.bitmap.canvas.width = 0;
    this.bitmap = null;
    this.isDrawn = false;
    this.nodes.length = 0;
  }

  draw(context: AnyCanvasContext2D, imageCache: ImageCache, time: Time): boolean {
    if (this.nodes.length < SHORTEST_RUN) return drawEach(this.nodes, context, imageCache, time);
    const { width, height } = context.canvas;
    this.bitmap ??= createCanvasContext2D(width, height);
    const { canvas } = this.bitmap;
    if (!this.isDrawn || canvas.width !== width || canvas.height !== height) {
      canvas.width = width;
      canvas.height = height;
      this.bitmap.setTransform(context.getTransform());
      this.isDrawn = drawEach(this.nodes, this.bitmap, imageCache, time);
    }
    context.save();
    context.resetTransform();
    context.drawImage(canvas, 0, 0);
    context.restore();
    return this.isDrawn;
  }
}

function drawEach(
  nodes: readonly SceneNode[],
  context: AnyCanvasContext2D,
  imageCache: ImageCache,
  time: Time,
): boolean {
  let finished = true;
  for (const node of nodes) {
    if (!node.drawAll(context, imageCache, time, Layer.COMPOSITION)) finished = false;
  }
  return finished;
}
