import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { ImageCache } from "@/imagecache/ImageCache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import { GroupBuffers } from "./GroupBuffers";
import { SceneNode } from "./SceneNode";
import { Time } from "./Time";

const ALL_LAYERS = -1;

/**
 * A tree of nodes with what it needs to be drawn: on screen again and again by a
 * {@link SceneElement}, or once on any canvas after `preload`. Scene coordinates are those of the
 * context that it is drawn on.
 */
export class Scene {
  /** A new frame is needed. Emitted once until that is drawn, however much changes. */
  @signal readonly onInvalidate!: Signal<Scene>;
  @signal readonly onValidate!: Signal<Scene>;

  private readonly rootNode = new SceneNode();
  private readonly imageCache: ImageCache;
  private readonly groupBuffers = new GroupBuffers();
  private readonly time = new Time();
  private activeLayers = 0;
  private visibleLayers = ALL_LAYERS;
  private imageScale = 1;
  private devicePixelRatio = getDevicePixelRatio();
  private validation: Promise<Scene> | null = null;

  constructor(imageCache: ImageCache = GlobalImageCache.getInstance()) {
    this.imageCache = new ImageCache(imageCache);
    this.rootNode.setScene(this);
  }

  getRootNode(): SceneNode {
    return this.rootNode;
  }

  /** Holds the images of unfinished frames, so that its parent can't forget them meanwhile. */
  getImageCache(): ImageCache {
    return this.imageCache;
  }

  /** For the nodes of this scene. */
  getGroupBuffers(): GroupBuffers {
    return this.groupBuffers;
  }

  /** As of the latest update; asking the platform for every node would be slow. */
  getDevicePixelRatio(): number {
    return this.devicePixelRatio;
  }

  getVisibleLayers(): number {
    return this.visibleLayers;
  }

  setVisibleLayers(layers: number): void {
    if (layers === this.visibleLayers) return;
    this.visibleLayers = layers;
    void this.invalidate();
  }

  showLayers(layers: number): void {
    this.setVisibleLayers(this.visibleLayers | layers);
  }

  hideLayers(layers: number): void {
    this.setVisibleLayers(this.visibleLayers & ~layers);
  }

  getImageScale(): number {
    return this.imageScale;
  }

  /** Above 1, images and groups are drawn from more pixels than the canvas has. */
  setImageScale(imageScale: number): void {
    if (imageScale === this.imageScale) return;
    this.imageScale = imageScale;
    void this.invalidate();
  }

  isValid(): boolean {
    return this.validation === null;
  }

  /** Completes when the scene is drawn the next time. */
  invalidate(): Promise<Scene> {
    if (this.validation !== null) return this.validation;
    const validation = new Promise<Scene>((resolve) => {
      this.onValidate.first().connect(resolve);
    });
    this.validation = validation;
    this.onInvalidate.emit(this);
    return validation;
  }

  validate(): void {
    this.validation = null;
    this.onValidate.emit(this);
  }

  /** Runs the animations and places all nodes, for a canvas of this size in pixels. */
  update(width: number, height: number): void {
    this.time.update();
    this.devicePixelRatio = getDevicePixelRatio();
    this.activeLayers = this.rootNode.updateAll(
      ImmutableAffineTransform.identity,
      this.time,
      width,
      height,
    );
  }

  /** Draws the nodes where the latest update placed them. Returns whether the picture is final. */
  draw(context: AnyCanvasContext2D): boolean {
    // First, so that changes made while drawing ask for another frame.
    this.validate();
    this.rootNode.validate();

    let finished = true;
    let layers = this.activeLayers & this.visibleLayers;
    while (layers !== 0) {
      const lowest = layers & -layers;
      if (!this.rootNode.drawAll(context, this.imageCache, this.time, lowest)) finished = false;
      layers ^= lowest;
    }
    this.groupBuffers.trim();
    if (finished) this.imageCache.clear();
    return finished;
  }

  /**
   * Completes when all resources are there for a drawing of this size. A failure is raised only
   * after the others have arrived. Without a size the nodes are not updated.
   */
  async preload(width = 0, height = 0): Promise<void> {
    const isSized = width !== 0 && height !== 0;
    if (isSized) this.update(width, height);
    const promises: Promise<unknown>[] = [];
    this.rootNode.preloadAll(this.imageCache, promises);
    const results = await Promise.allSettled(promises);
    if (isSized) this.update(width, height);

    const failure = results.find((result) => result.status === "rejected");
    if (failure) throw failure.reason;
  }

  /** The nodes at a scene point from the topmost down; the root node is always the last. */
  getNodesAt(x: number, y: number): SceneNode[] {
    return this.rootNode.getChildrenAt(x, y, [this.rootNode]);
  }

  /** The node at a scene point on the highest layer, or else the root node. */
  getNodeAt(x: number, y: number): SceneNode {
    return this.rootNode.getChildAt(x, y) ?? this.rootNode;
  }
}
