import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { type CancelToken, Queue } from "@/zirca/async";
import { expose } from "@/zirca/expose";
import { getObjectId } from "@/zirca/object";
import type { Page } from "../../composition/Page";
import { PageGroup } from "../../composition/PageGroup";
import { createPageView } from "./createPageView";
import { type Rendered, RenderingLoader, type RenderingOptions } from "./RenderingLoader";
import { ViewRendering } from "./ViewRendering";

/** Apart from that of the views, so that a book's pages don't hold up its preview. */
const queue = new Queue(1);

/** Draws a page on white, as it was when the image was asked for. */
@expose("composer.PageImageLoader")
export class PageImageLoader extends RenderingLoader<Page> {
  static loadImage<const Options extends RenderingOptions>(
    page: Page,
    options?: Options,
  ): Promise<Rendered<Options>> {
    return new PageImageLoader(options).loadImage(page).getPromise() as Promise<Rendered<Options>>;
  }

  getImageId(page: Page): string {
    const modified = this.getDrawnPart(page).getLastVisiblyModified();
    return `page-${getObjectId(page)}-${modified}-${this.getOptionsId()}`;
  }

  /** The elements of the facing page may reach into a merged one. */
  protected getDrawnPart(page: Page): Page | PageGroup {
    return page.isMerged() && page.isInPageGroup() ? page.getPageGroup() : page;
  }

  /** The page is a copy. */
  loadFinalImage(
    page: Page,
    size: number,
    cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    return queue.add((token) => {
      if (!page.isInPageGroup()) new PageGroup().addPage(page);
      const view = createPageView(page, page.getPageGroup());
      const rendering = new ViewRendering(view, size, cache, true);
      return this.render(rendering, "page", "image/webp+jpeg", cachedImage, cache, token);
    }, cancelToken);
  }
}
