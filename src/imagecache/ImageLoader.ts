import { CancelToken } from "@/zirca/async";
import { isCloneable } from "@/zirca/protocols";
import { type Signal, signal } from "@/zirca/Signal";
import type { CachedImage, DrawableImage } from "./CachedImage";
import type { ImageCache } from "./ImageCache";

/** The identity of the image last loaded for a source, which may since have got another one. */
const previousIds = new WeakMap<object, string>();

/**
 * Turns a source and a wanted size into a cached image, and fills it in stages: something to draw at
 * once, then the right image.
 */
export abstract class ImageLoader<Source> {
  /** Emitted for each image that could not be loaded. */
  @signal readonly onError!: Signal<CachedImage>;

  /** The identity of the source's image; it changes whenever the image would. */
  abstract getImageId(source: Source): string;

  /** The sizes in which the source's image comes, in pixels, from the smallest to the largest. */
  abstract getSizes(source: Source): readonly number[];

  abstract loadFinalImage(
    source: Source,
    size: number,
    cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage>;

  /** A preview that is there sooner than the final image. */
  async loadAlternateImage(
    _source: Source,
    _size: number,
    _cachedImage: CachedImage,
    _cache: ImageCache,
    _cancelToken: CancelToken,
  ): Promise<DrawableImage | null> {
    return null;
  }

  /** Returns at once; the image may already have something to show. */
  loadImage(source: Source, size: number, cache: ImageCache): CachedImage {
    const id = this.getImageId(source);
    const normalizedSize = this.normalizeSize(size, source);
    const cached = cache.get(id, normalizedSize);
    if (cached !== null) return cached;

    // The source may change while its image loads.
    const snapshot = isCloneable(source) ? (source.clone(true) as Source) : source;
    const cachedImage = cache.create(id, normalizedSize);
    void this.fill(cachedImage, source, snapshot, cache);
    return cachedImage;
  }

  /** The smallest size of the source that is large enough, else its largest. */
  normalizeSize(size: number, source: Source): number {
    const sizes = this.getSizes(source);
    return sizes.find((candidate) => candidate >= size) ?? sizes.at(-1) ?? size;
  }

  /** A final image of the source in any size. */
  findAlternative(source: Source, cache: ImageCache): CachedImage | null {
    return this.findFinalImage(this.getImageId(source), source, cache);
  }

  /** A final image that the source had before it changed. */
  findPreviousAlternative(source: Source, cache: ImageCache): CachedImage | null {
    const id = isObject(source) ? previousIds.get(source) : undefined;
    return id === undefined ? null : this.findFinalImage(id, source, cache);
  }

  /** The largest one. */
  private findFinalImage(id: string, source: Source, cache: ImageCache): CachedImage | null {
    for (const size of [...this.getSizes(source)].reverse()) {
      const cachedImage = cache.get(id, size);
      if (cachedImage?.isFinal()) return cachedImage;
    }
    return null;
  }

  /** Loads the snapshot; what was shown before is known by the source itself. */
  private async fill(
    cachedImage: CachedImage,
    source: Source,
    snapshot: Source,
    cache: ImageCache,
  ): Promise<void> {
    const { token, cancel } = CancelToken.source();
    cachedImage.setLoadingCancel(cancel);
    const size = cachedImage.getSize();
    try {
      const alternative = this.findAlternative(snapshot, cache);
      if (alternative !== null) {
        cachedImage.ready(alternative.getImage());
      } else {
        const previous = this.findPreviousAlternative(source, cache);
        if (previous !== null) cachedImage.ready(previous.getImage());
        const isShown = await this.showAlternateImage(cachedImage, snapshot, cache, token);
        if (isShown) rememberId(source, cachedImage);
      }

      cachedImage.finalize(await this.loadFinalImage(snapshot, size, cachedImage, cache, token));
      rememberId(source, cachedImage);
    } catch (error) {
      const message = error instanceof Error ? error.message : "";
      cachedImage.abort(message || "Unable to load image");
      this.onError.emit(cachedImage);
    }
  }

  /** Tells whether there was one. */
  private async showAlternateImage(
    cachedImage: CachedImage,
    source: Source,
    cache: ImageCache,
    token: CancelToken,
  ): Promise<boolean> {
    try {
      const size = cachedImage.getSize();
      const image = await this.loadAlternateImage(source, size, cachedImage, cache, token);
      if (image === null) return false;
      cachedImage.ready(image);
      return true;
    } catch (error) {
      const id = cachedImage.getId();
      console.warn(`Unable to load alternate image, continuing with final image: ${id}`, error);
      return false;
    }
  }
}

function isObject(source: unknown): source is object {
  return typeof source === "object" && source !== null;
}

function rememberId(source: unknown, cachedImage: CachedImage): void {
  if (isObject(source)) previousIds.set(source, cachedImage.getId());
}
