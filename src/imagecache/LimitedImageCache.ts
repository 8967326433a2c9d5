import { IllegalArgumentError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { LRUMap } from "@/zirca/LRUMap";
import type { CachedImage, CachedImageChange } from "./CachedImage";
import { ImageCache } from "./ImageCache";

const DEFAULT_EXPIRY = 15 * 60 * 1000;
const DEFAULT_ERROR_EXPIRY = 30 * 1000;
const EXPIRY_CHECK_INTERVAL = 60 * 1000;

/**
 * A cache that makes room for a new image by forgetting those that were not used for the longest
 * time, whatever their state, and all that nobody used for a while.
 */
@expose("imagecache.LimitedImageCache")
export class LimitedImageCache extends ImageCache {
  /** The least recently used first. */
  private readonly order = new LRUMap<string, CachedImage>(Number.POSITIVE_INFINITY);
  private readonly failed = new Set<CachedImage>();
  private size = 0;
  private expiry = DEFAULT_EXPIRY;
  private errorExpiry = DEFAULT_ERROR_EXPIRY;
  private expiryCheck: ReturnType<typeof setTimeout> | undefined;

  private freedBytes = 0;
  private freedImages = 0;
  private expiredBytes = 0;
  private expiredImages = 0;

  constructor(
    /** In bytes. */
    private maxSize: number,
    parent: ImageCache | null = null,
  ) {
    super(parent);
  }

  getMaxSize(): number {
    return this.maxSize;
  }

  /** Counts from the next image on. */
  setMaxSize(maxSize: number): this {
    this.maxSize = maxSize;
    return this;
  }

  /** Milliseconds without use after which an image is forgotten. */
  getExpiry(): number {
    return this.expiry;
  }

  setExpiry(expiry: number): this {
    this.expiry = expiry;
    return this;
  }

  /** The same for images that failed. */
  getErrorExpiry(): number {
    return this.errorExpiry;
  }

  setErrorExpiry(errorExpiry: number): this {
    this.errorExpiry = errorExpiry;
    return this;
  }

  override getSize(): number {
    return this.size;
  }

  getFreeSize(): number {
    return Math.max(this.maxSize - this.size, 0);
  }

  override add(cachedImage: CachedImage): void {
    if (!this.isEnabled()) return;
    const key = cachedImage.getKey();
    this.checkAbsence(key);
    this.free(cachedImage.getByteSize());
    super.add(cachedImage);
    this.order.set(key, cachedImage);
    this.size += cachedImage.getByteSize();
    if (cachedImage.isError()) this.failed.add(cachedImage);
    cachedImage.onUse.connect(this.use, this);
    cachedImage.onChange.connect(this.update, this);
    this.scheduleExpiryCheck();
  }

  protected override forget(cachedImage: CachedImage): void {
    super.forget(cachedImage);
    this.order.delete(cachedImage.getKey());
    this.failed.delete(cachedImage);
    this.size -= cachedImage.getByteSize();
    this.release(cachedImage);
  }

  private release(cachedImage: CachedImage): void {
    cachedImage.onUse.disconnect(this.use, this);
    cachedImage.onChange.disconnect(this.update, this);
  }

  override clear(): void {
    for (const cachedImage of this.getImages()) this.release(cachedImage);
    super.clear();
    this.order.clear();
    this.failed.clear();
    this.size = 0;
    this.cancelExpiryCheck();
  }

  protected override getImages(): Iterable<CachedImage> {
    return this.order.values();
  }

  /** Makes an image the most recently used one. */
  use(cachedImage: CachedImage): void {
    if (!this.holds(cachedImage)) {
      throw new IllegalArgumentError(
        "Can't move image to top of the list because image is not part of this cache",
      );
    }
    // Reading an entry counts as its use.
    this.order.get(cachedImage.getKey());
  }

  protected update({ cachedImage, addedBytes }: CachedImageChange): void {
    this.size += addedBytes;
    if (cachedImage.isError()) this.failed.add(cachedImage);
  }

  /** Forgets images until this many bytes are free, or none is left. */
  free(bytes: number): void {
    this.expire();
    for (const cachedImage of this.getImages()) {
      if (this.getFreeSize() >= bytes) break;
      this.forget(cachedImage);
      this.freedBytes += cachedImage.getByteSize();
      this.freedImages++;
    }
  }

  /** Forgets the images that nobody has used for too long. */
  expire(): void {
    const now = Date.now();
    for (const cachedImage of this.getImages()) {
      if (cachedImage.getLastUsed() >= now - this.expiry) break;
      this.forgetExpired(cachedImage);
    }
    for (const cachedImage of this.failed) {
      if (cachedImage.getLastUsed() < now - this.errorExpiry) this.forgetExpired(cachedImage);
    }
    if (this.isEmpty()) this.cancelExpiryCheck();
    else this.scheduleExpiryCheck();
  }

  private forgetExpired(cachedImage: CachedImage): void {
    this.forget(cachedImage);
    this.expiredBytes += cachedImage.getByteSize();
    this.expiredImages++;
  }

  private scheduleExpiryCheck(): void {
    this.expiryCheck ??= setTimeout(() => {
      this.expiryCheck = undefined;
      this.expire();
    }, EXPIRY_CHECK_INTERVAL);
  }

  private cancelExpiryCheck(): void {
    clearTimeout(this.expiryCheck);
    this.expiryCheck = undefined;
  }

  override toString(): string {
    const percentage = ((100 * this.size) / this.maxSize).toFixed(2);
    return [
      `Estimated memory usage: ${this.size} / ${this.maxSize} (${percentage} %)`,
      `Number of images: ${this.getCount()}`,
      `Freed images: ${this.freedImages} (${this.freedBytes})`,
      `Expired images: ${this.expiredImages} (${this.expiredBytes})`,
    ].join("\n");
  }
}
