import { CancelablePromise } from "../async/cancelable-promise";
import { loadRetry } from "../async/load-retry";
import { unsupportedOperation } from "../object";
import { register } from "../registry";
import type { CachedImage, DecodedImage } from "./cached-image";
import type { ImageCache } from "./image-cache";

/**
 * Gets the images of one kind of source. Whoever draws one asks with `loadImage` and gets the cached
 * image at once: it shows a stand-in as soon as there is one, and later the final image.
 */
export abstract class ImageLoader<S = unknown> {
  static {
    register(this, "nuvel.ImageLoader");
  }

  /** Changes whenever the source's image would. */
  protected abstract getImageId(source: S): string;

  /** Left out by loaders that define `startLoadFinalImage` themselves. */
  protected loadFinalImage(
    _source: S,
    _size: number,
    _priority: number,
  ): PromiseLike<DecodedImage> {
    return unsupportedOperation();
  }

  /** Few different sizes make for many hits in the cache. */
  protected normalizeSize(size: number): number {
    return size;
  }

  /** A quick stand-in, or none. */
  protected loadAlternateImage(
    _source: S,
    _size: number,
    _cache: ImageCache,
  ): PromiseLike<DecodedImage | null> | null {
    return null;
  }

  /** An image of the same id that can stand in: the largest one at another size. */
  protected findAlternative(id: string, cache: ImageCache): CachedImage | undefined {
    return cache
      .getVersions(id)
      .filter((image) => image.isFinal())
      .sort((a, b) => b.getRequestedSize() - a.getRequestedSize())[0];
  }

  loadImage(source: S, size: number, cache: ImageCache): CachedImage {
    const id = this.getImageId(source);
    const normalSize = this.normalizeSize(size);
    const existing = cache.get(id, normalSize);
    if (existing) {
      return existing;
    }
    const alternative = this.findAlternative(id, cache)?.getImage();
    const image = cache.create(id, normalSize);
    if (alternative) {
      image.setAlternateImage(alternative);
      // Not before the caller has set the priority.
      queueMicrotask(() => this.startLoadFinalImage(source, normalSize, image));
      return image;
    }
    const loading = run(() => this.loadAlternateImage(source, normalSize, cache));
    image.setLoadingPromise(loading);
    loading.done(
      (alternate) => {
        if (alternate) {
          image.setAlternateImage(alternate);
        }
        this.startLoadFinalImage(source, normalSize, image);
      },
      (error) => {
        if (image.isLoading()) {
          console.warn(
            `Unable to load alternate image, continuing with final image: ${image.getId()}`,
            error,
          );
          this.startLoadFinalImage(source, normalSize, image);
        }
      },
    );
    return image;
  }

  protected startLoadFinalImage(source: S, size: number, image: CachedImage): void {
    if (!image.isLoading()) {
      return;
    }
    const loading = run(() => this.loadFinalImage(source, size, image.getPriority()));
    image.setLoadingPromise(loading);
    loading.done(
      (final) => image.setFinalImage(final),
      (error) => {
        // Lists cancel loads whenever they are scrolled.
        if (image.isCanceled()) return;
        image.setError(error instanceof Error ? error.message : String(error));
        loadRetry.noteFailure();
      },
    );
  }
}

/** Also turns what a loader raises at once into a rejection. */
function run<T>(load: () => PromiseLike<T> | T): CancelablePromise<T> {
  return new CancelablePromise<T>((resolve) => resolve(load()));
}
