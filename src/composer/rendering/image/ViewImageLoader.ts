import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { type CancelToken, Queue } from "@/zirca/async";
import { getObjectId } from "@/zirca/object";
import type { View2D } from "../../model/View2D";
import { type Rendered, RenderingLoader, type RenderingOptions } from "./RenderingLoader";
import { ViewRendering } from "./ViewRendering";

/** One at a time, which bounds the memory of canvases and of the pictures being loaded. */
const queue = new Queue(1);

/** Draws a view as it is when its turn comes; on white for JPEG, else on nothing. */
export class ViewImageLoader extends RenderingLoader<View2D> {
  static loadImage<const Options extends RenderingOptions>(
    view: View2D,
    options?: Options,
  ): Promise<Rendered<Options>> {
    return new ViewImageLoader(options).loadImage(view).getPromise() as Promise<Rendered<Options>>;
  }

  getImageId(view: View2D): string {
    return `view-${getObjectId(view)}-${view.getLastVisiblyModified()}-${this.getOptionsId()}`;
  }

  protected getDrawnPart(view: View2D): View2D {
    return view;
  }

  loadFinalImage(
    view: View2D,
    size: number,
    cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    const { type } = this.options;
    const isOnWhite = type === "image/jpeg" || type === "image/webp+jpeg";
    return queue.add((token) => {
      const rendering = new ViewRendering(view, size, cache, isOnWhite);
      return this.render(rendering, "view", "image/webp+png", cachedImage, cache, token);
    }, cancelToken);
  }
}
