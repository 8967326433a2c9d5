import { expose } from "@/zirca/expose";
import { type Signal, signal } from "@/zirca/Signal";
import type { CachedImageChange } from "./CachedImage";
import { LimitedImageCache } from "./LimitedImageCache";

const MAX_SIZE = 256 * 1024 * 1024;

/** The one cache that holds the images of the whole application. */
@expose("imagecache.GlobalImageCache")
export class GlobalImageCache extends LimitedImageCache {
  private static instance: GlobalImageCache | undefined;

  /** An image has failed. The application then calls `retry` as soon as the connection may be back. */
  @signal readonly onFailure!: Signal;
  /** Failed images are forgotten, and whoever shows one asks for it again. */
  @signal readonly onRetry!: Signal;

  private constructor() {
    super(MAX_SIZE);
  }

  static getInstance(): GlobalImageCache {
    if (GlobalImageCache.instance === undefined) {
      GlobalImageCache.instance = new GlobalImageCache();
      expose("imagecache.globalImageCache", GlobalImageCache.instance);
    }
    return GlobalImageCache.instance;
  }

  protected override update(change: CachedImageChange): void {
    super.update(change);
    const { cachedImage } = change;
    if (cachedImage.isError() && !cachedImage.isCanceled()) this.noteFailure();
  }

  /** For images that the cache doesn't hold, whoever shows them calls this when they fail. */
  noteFailure(): void {
    this.onFailure.emit();
  }

  retry(): void {
    this.removeErrors();
    this.onRetry.emit();
  }
}
