import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import type { ImageCache } from "@/imagecache/ImageCache";
import { ImageLoader } from "@/imagecache/ImageLoader";
import type { CancelToken } from "@/zirca/async";
import { IllegalStateError } from "@/zirca/errors";
import { type DrawnPart, forgetImage, keepWhileCurrent } from "./currentImages";
import type { ViewRendering } from "./ViewRendering";

export interface RenderingOptions {
  /** The longer side in pixels; 256 by default. */
  readonly size?: number;
  /** For the result and for the images drawn in it; the global one by default. */
  readonly imageCache?: ImageCache;
  /** Make an image element with a data URL in place of a bitmap. */
  readonly noImageBitmap?: boolean;
  /** The media type to encode; "image/webp+png" and "image/webp+jpeg" prefer WebP. */
  readonly type?: string;
  /** The encoder's quality, from 0 to 1. */
  readonly encoderOptions?: number;
}

/** What a loader delivers for these options. */
export type Rendered<Options> = Options extends { readonly noImageBitmap: true }
  ? HTMLImageElement
  : DrawableImage;

const DEFAULT_SIZE = 256;

/** Those in which a picture is missing that may yet load. */
const flawedImages = new WeakSet<DrawableImage>();

/** Draws a part of a design into an image, which stays cached until the design looks different. */
export abstract class RenderingLoader<
  Source,
  Options extends RenderingOptions = RenderingOptions,
> extends ImageLoader<Source> {
  constructor(protected readonly options: Partial<Options> = {}) {
    super();
  }

  /** Whether the image marks a picture that has failed: the next request draws a new one. */
  static isFlawed(image: DrawableImage): boolean {
    return flawedImages.has(image);
  }

  /** What of the design the image shows, if any: its next change gives the image another id. */
  protected abstract getDrawnPart(source: Source): DrawnPart | null;

  override loadImage(source: Source, size?: number): CachedImage {
    const { options } = this;
    const cache = options.imageCache ?? GlobalImageCache.getInstance();
    const cachedImage = super.loadImage(source, size ?? options.size ?? DEFAULT_SIZE, cache);
    const part = this.getDrawnPart(source);
    if (part) keepWhileCurrent(part, cachedImage, cache);
    return cachedImage;
  }

  /** None: each size is drawn as it is asked for, and no other stands in for it. */
  getSizes(): readonly number[] {
    return [];
  }

  getOptionsId(): string {
    const { noImageBitmap, type, encoderOptions } = this.options;
    return [noImageBitmap ? "noImageBitmap" : undefined, type, encoderOptions]
      .map((part) => (part === undefined ? "" : `-${part}`))
      .join("");
  }

  /** Marks pictures that fail in the image, and ends the rendering. */
  protected async render(
    rendering: ViewRendering,
    subject: "view" | "page",
    defaultType: string,
    cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    const { noImageBitmap, type: encoderType = defaultType, encoderOptions } = this.options;
    let isFlawed = false;
    try {
      await rendering.preload().catch((error: unknown) => {
        isFlawed = true;
        console.warn(`Unable to load all that a ${subject} image shows:`, error);
      });
      if (!rendering.draw()) {
        throw new IllegalStateError(
          `Generated ${subject} image is not final. Maybe some resources where not preloaded?`,
        );
      }
      const options = { encoderType, encoderOptions, cancelToken };
      const image = await rendering.toImage(noImageBitmap === true, options);
      if (isFlawed) flawedImages.add(image);
      return image;
    } finally {
      rendering.destroy();
      if (isFlawed) forgetFailure(cachedImage, cache);
    }
  }
}

/** Lets the next request try again, though the design and so the image's id stay the same. */
export function forgetFailure(cachedImage: CachedImage, cache: ImageCache): void {
  forgetImage(cachedImage, cache);
  cache.removeErrors();
}
