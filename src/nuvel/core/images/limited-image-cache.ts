/*
 * Bounds an image cache in two ways: by bytes, when an image is added or the limit changes, and by
 * idle time. Adding first drops what has expired, then the least recently used images until the
 * new one fits, and schedules a check that renews itself while images are left. Both ways rely on
 * the base class keeping its images in order of last use.
 */
import { queueFor } from "../defer";
import { register } from "../registry";
import { formatter } from "../text/format";
import type { CachedImage } from "./cached-image";
import { ImageCache } from "./image-cache";

/** An image cache that keeps to a number of bytes and forgets what nobody uses. */
export class LimitedImageCache extends ImageCache {
  static {
    register(this, "nuvel.LimitedImageCache");
  }

  /** Milliseconds between two looks for expired images. */
  static readonly EXPIRE_CHECK_INTERVAL = 60_000;

  private readonly freed = { count: 0, bytes: 0 };
  private readonly expired = { count: 0, bytes: 0 };

  constructor(
    private maxSize: number,
    /** Milliseconds that an image stays without being used. */
    private readonly expiry = 900_000,
    /** The same for failed images, which then get another chance. */
    private readonly errorExpiry = 30_000,
    parent: ImageCache | null = null,
  ) {
    super(parent);
  }

  getMaxSize(): number {
    return this.maxSize;
  }

  setMaxSize(bytes: number): void {
    this.maxSize = bytes;
    this.makeRoom(0);
  }

  protected override add(image: CachedImage): void {
    // Expired images go first, so they aren't counted as freed and fewer useful ones have to make
    // room.
    this.removeExpired();
    this.makeRoom(image.getByteSize());
    super.add(image);
    this.scheduleCheck();
  }

  /**
   * Drops from the least recently used end until the given bytes fit. An image larger than the
   * limit empties the cache and is still added, so the size can exceed the limit.
   */
  private makeRoom(bytes: number): void {
    let size = this.getSize();
    for (const image of this.getImages()) {
      if (size + bytes <= this.maxSize) {
        return;
      }
      size -= image.getByteSize();
      this.drop(image, this.freed);
    }
  }

  private expire(): void {
    this.removeExpired();
    if (!this.isEmpty()) {
      this.scheduleCheck();
    }
  }

  private scheduleCheck(): void {
    queueFor(LimitedImageCache.EXPIRE_CHECK_INTERVAL, this.expire, this);
  }

  private removeExpired(): void {
    const now = Date.now();
    const threshold = now - this.expiry;
    const errorThreshold = now - this.errorExpiry;
    for (const image of this.getImages()) {
      const lastUsed = image.getLastUsed();
      // The images after this one were used later still, so they can stay too. With the default
      // times, one idle for 40 seconds doesn't end the loop: it goes if it failed and stays
      // otherwise.
      if (lastUsed >= threshold && lastUsed >= errorThreshold) {
        return;
      }
      if (lastUsed < threshold || (image.isError() && lastUsed < errorThreshold)) {
        this.drop(image, this.expired);
      }
    }
  }

  private drop(image: CachedImage, statistics: { count: number; bytes: number }): void {
    statistics.count++;
    statistics.bytes += image.getByteSize();
    this.removeImage(image);
  }

  override toString(): string {
    const size = this.getSize();
    const usage = ((100 * size) / this.maxSize).toFixed(2);
    const memory = `${formatter.formatByteSize(size)} / ${formatter.formatByteSize(this.maxSize)}`;
    return [
      `Estimated memory usage: ${memory} (${usage} %)`,
      `Number of images: ${this.getImages().length}`,
      `Freed images: ${this.freed.count} (${this.freed.bytes})`,
      `Expired images: ${this.expired.count} (${this.expired.bytes})`,
    ].join("\n");
  }
}
