import { Scene } from "@/duvane/scene/Scene";
import type { DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { createCanvasContext2D, createImageBitmapLike, loadImage } from "@/zirca/graphics";
import type { ImageOptions } from "@/zirca/graphics/imageOptions";
import type { View2D } from "../../model/View2D";
import { ViewNode } from "../view/ViewNode";

/** How often loading starts over for a view that is being edited. */
const MAX_PRELOADS = 4;

/** One drawing of a view on a canvas of its own, by the same nodes that editors show. */
export class ViewRendering {
  private readonly context: CanvasRenderingContext2D;
  private readonly scene: Scene;

  /** `size` is the longer side in pixels. */
  constructor(
    private readonly view: View2D,
    size: number,
    cache: ImageCache,
    isOnWhite: boolean,
  ) {
    const fitted = view.getSize().contain(size, size);
    const width = Math.max(1, Math.round(fitted.getWidth()));
    const height = Math.max(1, Math.round(fitted.getHeight()));
    const context = createCanvasContext2D(width, height);
    if (isOnWhite) {
      context.fillStyle = "#fff";
      context.fillRect(0, 0, width, height);
    }
    context.imageSmoothingEnabled = true;
    context.imageSmoothingQuality = "high";
    this.context = context;

    this.scene = new Scene(cache);
    const root = this.scene.getRootNode();
    root.scale(width / view.getWidth(), height / view.getHeight());
    root.appendChild(new ViewNode(view));
  }

  /** Completes when all images and fonts are there, also those that an edit has added meanwhile. */
  async preload(): Promise<void> {
    const { width, height } = this.context.canvas;
    for (let count = 0; count < MAX_PRELOADS; count++) {
      const modified = this.view.getLastVisiblyModified();
      await this.scene.preload(width, height);
      if (modified === this.view.getLastVisiblyModified()) return;
    }
  }

  /** Returns whether the drawing is final. */
  draw(): boolean {
    const { width, height } = this.context.canvas;
    this.scene.update(width, height);
    return this.scene.draw(this.context);
  }

  toImage(isElement: boolean, options: ImageOptions): Promise<DrawableImage> {
    const { canvas } = this.context;
    return isElement ? loadImage(canvas, options) : createImageBitmapLike(canvas, options);
  }

  /** Lets go of the design, and of the pixels: phones allow canvases only so much memory. */
  destroy(): void {
    this.scene.getRootNode().clear();
    this.context.canvas.width = 0;
  }
}
