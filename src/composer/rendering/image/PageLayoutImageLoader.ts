/*
 * Renders a layout preview for a page or a view. loadImage() hands the pair to the inherited cache
 * logic, which uses getImageId() as the name; loadFinalImage() has a trial view built from copies
 * and draws it with a ViewRendering. Pages and views take different ways through the code: they
 * differ in their ids, in the function that builds the trial view, in the backdrop and in the
 * default media type.
 */
import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import type { CancelToken } from "@/zirca/async";
import { expose } from "@/zirca/expose";
import { getObjectId } from "@/zirca/object";
import type { Page } from "../../composition/Page";
import { View2D } from "../../model/View2D";
import { createFakeLayoutViewForPage, createLayoutView, type LayoutTrial } from "./layoutViews";
import {
  forgetFailure,
  type Rendered,
  RenderingLoader,
  type RenderingOptions,
} from "./RenderingLoader";
import { ViewRendering } from "./ViewRendering";

export interface PageLayoutImageOptions extends RenderingOptions, Omit<LayoutTrial, "layout"> {
  /** Stands for `noImageBitmap` where that is absent. */
  readonly htmlImage?: boolean;
}

export interface PageLayoutImageSource {
  readonly layout: LayoutTrial["layout"];
  readonly pageOrView: Page | View2D;
}

/** Draws what a page or a view would look like with a layout. The design stays as it is. */
@expose("composer.PageLayoutImageLoader")
export class PageLayoutImageLoader extends RenderingLoader<
  PageLayoutImageSource,
  PageLayoutImageOptions
> {
  static loadImage<const Options extends PageLayoutImageOptions>(
    layout: LayoutTrial["layout"],
    pageOrView: Page | View2D,
    options?: Options,
  ): Promise<Rendered<Options>> {
    const cachedImage = new PageLayoutImageLoader(options).loadImage({ layout, pageOrView });
    return cachedImage.getPromise() as Promise<Rendered<Options>>;
  }

  /** Without their contents, pages of one size share a preview. */
  getImageId({ layout, pageOrView }: PageLayoutImageSource): string {
    // A view is named by its object id, a page by its size alone, so empty pages of 200 by 100
    // share one image per layout and set of options.
    const { noImageBitmap, htmlImage, type, keepContents, encoderOptions, text } = this.options;
    const isView = pageOrView instanceof View2D;
    const parts = [
      "page-layout",
      layout.getId(),
      noImageBitmap ?? htmlImage,
      type,
      keepContents,
      encoderOptions,
      text,
      isView ? getObjectId(pageOrView) : pageOrView.getSize().toString(),
    ];
    // The page's own elements show now, so its size no longer suffices: its id and the stamp of
    // its last visible change keep pages, and states of one page, apart.
    if (keepContents) {
      if (!isView) parts.push(pageOrView.getId());
      parts.push(pageOrView.getLastVisiblyModified());
    }
    return parts.join("-");
  }

  /**
   * Only an image that shows contents can go out of date through an edit. The others are not tied
   * to the design and stay cached when it changes.
   */
  protected getDrawnPart({ pageOrView }: PageLayoutImageSource): Page | View2D | null {
    return this.options.keepContents ? pageOrView : null;
  }

  async loadFinalImage(
    { layout, pageOrView }: PageLayoutImageSource,
    size: number,
    cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    const { noImageBitmap, htmlImage, type, keepContents, encoderOptions, text } = this.options;
    const trial = { layout, keepContents, text };
    const isView = pageOrView instanceof View2D;
    // Both builders are awaited because they may have to set placeholder text, which is
    // asynchronous.
    const view = isView
      ? await createLayoutView(pageOrView, trial)
      : await createFakeLayoutViewForPage(pageOrView, trial);

    // Pages are drawn on white, views on a transparent canvas. The default types below match this:
    // JPEG, which has no transparency, is a choice for pages only, while views fall back to PNG.
    const rendering = new ViewRendering(view, size, cache, !isView);
    try {
      await rendering.preload();
      rendering.draw();
      const encoderType = type ?? (isView ? "image/webp+png" : "image/webp+jpeg");
      const options = { encoderType, encoderOptions, cancelToken };
      // Awaited inside the try, so that a failed encoding reaches the catch block and the canvas
      // is kept until the image is done.
      return await rendering.toImage(noImageBitmap ?? htmlImage ?? false, options);
    } catch (error) {
      forgetFailure(cachedImage, cache);
      throw error;
    } finally {
      rendering.destroy();
    }
  }
}
