/*
 * Renders a frame preview in three steps: getImageId() names it for the cache, createPage() sets
 * up a small page with the framed copy or sample, and loadFinalImage() draws that page through a
 * ViewRendering, in the order preload, draw, toImage, destroy. The drawings of all instances pass
 * through one module-level queue. Requests with equal ids share an image, so a new option that
 * changes the drawing belongs in the id too.
 */
import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { type CancelToken, Queue } from "@/zirca/async";
import { IllegalStateError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import type { Frame } from "../../composition/frame/Frame";
import { SlicedFrame } from "../../composition/frame/SlicedFrame";
import { Page } from "../../composition/Page";
import { PageGroup } from "../../composition/PageGroup";
import { PictureElement } from "../../composition/PictureElement";
import { createPageView } from "./createPageView";
import { createImagePlaceholderPicture } from "./placeholderPicture";
import {
  forgetFailure,
  type Rendered,
  RenderingLoader,
  type RenderingOptions,
} from "./RenderingLoader";
import { ViewRendering } from "./ViewRendering";

export interface FramePreviewOptions extends RenderingOptions {
  /** Show the element's own picture in place of the grey one. */
  readonly keepContents?: boolean;
}

export interface FramePreviewSource {
  readonly frame: Frame;
  readonly element: PictureElement | null;
}

const queue = new Queue(1);

/** Draws a frame around a copy of a picture element, or around a sample. */
@expose("composer.FramePreviewImageLoader")
export class FramePreviewImageLoader extends RenderingLoader<
  FramePreviewSource,
  FramePreviewOptions
> {
  /**
   * The const type parameter keeps a literal `noImageBitmap: true` as the type true rather than
   * boolean; only then does Rendered resolve to HTMLImageElement.
   */
  static loadImage<const Options extends FramePreviewOptions>(
    frame: Frame,
    element: PictureElement | null = null,
    options?: Options,
  ): Promise<Rendered<Options>> {
    const cachedImage = new FramePreviewImageLoader(options).loadImage({ frame, element });
    return cachedImage.getPromise() as Promise<Rendered<Options>>;
  }

  getImageId({ frame, element }: FramePreviewSource): string {
    const { noImageBitmap, type, keepContents, encoderOptions } = this.options;
    // Unset options join as empty strings and so keep their places: a frame with the id f1 and no
    // options gives "frame-preview-f1----".
    const parts = [
      "frame-preview",
      frame.getId(),
      noImageBitmap,
      type,
      keepContents,
      encoderOptions,
    ];
    if (!element) return parts.join("-");
    // With contents, each visible change of the element leads to a new id. Without them a
    // placeholder replaces the picture, and elements of one size can share the preview.
    if (keepContents) parts.push(element.getId(), element.getLastVisiblyModified());
    else parts.push(element.getSize().toString());
    // The page's size scales a sliced frame.
    if (element.isOnPage()) parts.push(element.getPage().getSize().toString());
    return parts.join("-");
  }

  /**
   * With null the base class doesn't tie the image to a part of the design, so edits don't remove
   * it from the cache.
   */
  protected getDrawnPart({ element }: FramePreviewSource): PictureElement | null {
    return this.options.keepContents ? element : null;
  }

  loadFinalImage(
    source: FramePreviewSource,
    size: number,
    cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    const { noImageBitmap, type: encoderType = "image/webp+png", encoderOptions } = this.options;
    // Built outside the queued task, so the copy dates from this call and not from the moment when
    // its turn comes.
    const page = this.createPage(source);
    return queue.add(async (token) => {
      const view = createPageView(page, new PageGroup().addPage(page));
      const rendering = new ViewRendering(view, size, cache, false);
      try {
        // A failed preload rejects here, unlike in the inherited render(), which draws what it has
        // and marks the image as flawed.
        await rendering.preload();
        if (!rendering.draw()) {
          throw new IllegalStateError(
            "Generated frame preview image is not final. Maybe some resources where not preloaded?",
          );
        }
        const options = { encoderType, encoderOptions, cancelToken: token };
        // The await is needed: without it, the finally block would set the canvas width to 0 while
        // the image is still being made.
        return await rendering.toImage(noImageBitmap === true, options);
      } catch (error) {
        forgetFailure(cachedImage, cache);
        throw error;
      } finally {
        rendering.destroy();
      }
    }, cancelToken);
  }

  /** A page that the framed element fills. */
  private createPage({ frame, element }: FramePreviewSource): Page {
    const preview =
      element?.clone(true) ?? new PictureElement({ width: 150, height: 120, x: 75, y: 60 });
    // The page below takes the element's plain width and height, which an element at an angle
    // would not fill.
    preview.setRotation(0);
    if (preview.isEmpty() || !this.options.keepContents) {
      preview.setPicture(createImagePlaceholderPicture());
    }
    preview.setFrame(frame);
    if (frame instanceof SlicedFrame) preview.setFrameScale(getFrameScale(frame, element));
    const [width, height] = [preview.getWidth(), preview.getHeight()];
    const page = new Page(width, height).addElement(preview);
    preview.setPosition(width / 2, height / 2).setSize(width, height);
    return page;
  }
}

/**
 * The element's shorter side over its page's longer one: 60 by 40 on a page of 200 by 100 gives 40
 * / 200 = 0.2, on one of 400 by 100 only 0.1. It is measured on the original, because the
 * preview's own page is just as large as the element.
 */
function getFrameScale(frame: SlicedFrame, element: PictureElement | null): number {
  // Without a page there is nothing to measure against, so the frame's initial scale decides: 0.5
  // gives 2 / 0.5 = 4.
  if (!element?.isOnPage()) return 2 / frame.getInitialScale();
  const page = element.getPage();
  return (
    Math.min(element.getWidth(), element.getHeight()) / Math.max(page.getWidth(), page.getHeight())
  );
}
