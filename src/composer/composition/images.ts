import type { DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { IllegalStateError } from "@/zirca/errors";
import type { PageLayout } from "./layout/PageLayout";
import type { PageLayoutGroup } from "./layout/PageLayoutGroup";
import type { Page } from "./Page";
import type { PageView } from "./views";

export interface ImageOptions {
  /** The longer side in pixels. */
  readonly size?: number;
  readonly imageCache?: ImageCache;
  /** Make an image element in place of a bitmap, which is sooner there but only good for drawing. */
  readonly noImageBitmap?: boolean;
  readonly type?: string;
}

export interface LayoutImageOptions extends ImageOptions {
  readonly htmlImage?: boolean;
  /** Show the page's own pictures and texts in the layout. */
  readonly keepContents?: boolean;
}

/** What draws a design. It stands above the design model, and so is handed in. */
export interface DesignImages {
  loadPage(page: Page, options: ImageOptions): Promise<DrawableImage>;
  loadView(view: PageView, options: ImageOptions): Promise<DrawableImage>;
  loadLayout(
    layout: PageLayout | PageLayoutGroup,
    pageOrView: Page | PageView,
    options?: LayoutImageOptions,
  ): Promise<DrawableImage>;
}

let images: DesignImages | null = null;

export function setDesignImages(designImages: DesignImages): void {
  images = designImages;
}

export function getDesignImages(): DesignImages {
  if (images === null) throw new IllegalStateError("Nothing that draws designs is loaded");
  return images;
}
