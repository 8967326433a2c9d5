import { expose } from "@/zirca/expose";
import { type Signal, signal } from "@/zirca/Signal";
import type { CachedImageChange } from "./CachedImage";
import { LimitedImageCache } from "./LimitedImageCache";

const MAX_SIZE = 256 * 1024 * 1024;

/** In milliseconds. The delay doubles while images go on failing, to spare a server that is down. */
const [FIRST_RETRY, LAST_RETRY] = [3000, 60_000];

/** The one cache that holds the images of the whole application. */
@expose("imagecache.GlobalImageCache")
export class GlobalImageCache extends LimitedImageCache {
  private static instance: GlobalImageCache | undefined;

  /** The connection may be back: failed images are forgotten, and whoever shows one asks for it again. */
  @signal readonly onRetry!: Signal;

  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private retryDelay = FIRST_RETRY;
  private lastRetry = Number.NEGATIVE_INFINITY;

  private constructor() {
    super(MAX_SIZE);
    globalThis.addEventListener("online", () => {
      if (this.retryTimer === undefined) return;
      this.retry();
      this.retryDelay = FIRST_RETRY;
    });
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
    if (change.cachedImage.isError()) this.scheduleRetry();
  }

  /** For images that the cache doesn't hold, whoever shows them calls this when they fail. */
  scheduleRetry(): void {
    if (this.retryTimer !== undefined) return;
    const hasFailedAgain = Date.now() < this.lastRetry + this.retryDelay;
    this.retryDelay = hasFailedAgain ? Math.min(2 * this.retryDelay, LAST_RETRY) : FIRST_RETRY;
    this.retryTimer = setTimeout(() => this.retry(), this.retryDelay);
  }

  private retry(): void {
    clearTimeout(this.retryTimer);
    this.retryTimer = undefined;
    this.lastRetry = Date.now();
    this.removeErrors();
    this.onRetry.emit();
  }
}
