import { CancelablePromise } from "./cancelable-promise";
import { queueFor } from "./defer";
import { CachedImageError } from "./errors";
import { formatter } from "./format";
import { type ListenerList, listOf } from "./listener-list";
import { register } from "./registry";

export type DecodedImage = HTMLImageElement | HTMLCanvasElement;

type State = "loading" | "final" | "error" | "canceled";

const BYTES_PER_PIXEL = 4;

/**
 * An image at one size, from the moment it is asked for. It may already show a stand-in while the
 * final image loads.
 */
export class CachedImage {
  static {
    register(this, "nuvel.CachedImage");
  }

  private image: DecodedImage | null = null;
  private state: State = "loading";
  private error = "";
  private priority = 0;
  private lastUsed = Date.now();
  private loading: CancelablePromise<unknown> | null = null;

  constructor(
    private readonly id: string,
    /** The longer side in pixels. */
    private readonly size: number,
  ) {}

  /** Triggered with the image at every change of its state. */
  onUpdate(): ListenerList<CachedImage> {
    return listOf(this, "onUpdate");
  }

  getId(): string {
    return this.id;
  }

  getRequestedSize(): number {
    return this.size;
  }

  getImage(): DecodedImage | null {
    return this.image;
  }

  /** Empty without an error. */
  getError(): string {
    return this.error;
  }

  /** Whether some version can be drawn. */
  isReady(): boolean {
    return this.image !== null;
  }

  isFinal(): boolean {
    return this.state === "final";
  }

  /** Whether a better version is still coming. */
  isLoading(): boolean {
    return this.state === "loading";
  }

  isError(): boolean {
    return this.state === "error";
  }

  isCanceled(): boolean {
    return this.state === "canceled";
  }

  getPriority(): number {
    return this.priority;
  }

  setPriority(priority: number): void {
    this.priority = priority;
  }

  getLastUsed(): number {
    return this.lastUsed;
  }

  /** Notes a use, which keeps the image in its cache. */
  use(): void {
    this.lastUsed = Date.now();
  }

  /** An estimate; until the final image is there, at least what it may take. */
  getByteSize(): number {
    const pixels = this.image ? this.image.width * this.image.height : 0;
    const expected = this.isFinal() ? 0 : this.size * this.size;
    return BYTES_PER_PIXEL * Math.max(pixels, expected);
  }

  /** Shows a stand-in until the final image arrives. */
  setAlternateImage(image: DecodedImage): void {
    if (this.isLoading()) {
      this.image = image;
      this.onUpdate().trigger(this);
    }
  }

  setFinalImage(image: DecodedImage): void {
    if (this.isLoading()) {
      this.image = image;
      this.settle("final");
    }
  }

  setError(error: string): void {
    if (this.isLoading()) {
      this.error = error;
      this.settle("error");
    }
  }

  setLoadingPromise(loading: CancelablePromise<unknown>): void {
    this.loading = loading;
  }

  /** Stops the loading, unless somebody still listens for the image. */
  cancel(): void {
    if (this.isLoading() && this.onUpdate().isEmpty()) {
      this.state = "canceled";
      void this.loading?.cancel();
      this.loading = null;
    }
  }

  /** The final image. Cancelling the promise also cancels this image's loading. */
  getPromise(): CancelablePromise<DecodedImage> {
    return new CancelablePromise<DecodedImage>((resolve, reject) => {
      const settle = () => {
        if (this.isFinal() && this.image) {
          resolve(this.image);
        } else if (this.isError()) {
          reject(new CachedImageError(this.error));
        } else {
          reject(CancelablePromise.PROMISE_CANCELED);
        }
      };
      if (!this.isLoading()) {
        settle();
        return;
      }
      const listener = () => {
        if (!this.isLoading()) {
          this.onUpdate().remove(listener);
          settle();
        }
      };
      this.onUpdate().add(listener);
      return (confirm) => {
        this.onUpdate().remove(listener);
        this.cancel();
        confirm();
      };
    });
  }

  private settle(state: State): void {
    this.state = state;
    this.loading = null;
    this.onUpdate().trigger(this).clear();
  }
}

/**
 * Images by id and size, the least recently used first. The images of a cache with a parent are the
 * parent's too: clearing the smaller cache leaves them there.
 */
export class ImageCache {
  static {
    register(this, "nuvel.ImageCache");
  }

  private readonly images = new Map<string, CachedImage>();

  constructor(private readonly parent: ImageCache | null = null) {}

  get(id: string, size: number): CachedImage | undefined {
    const key = toKey(id, size);
    const own = this.images.get(key);
    if (own?.isCanceled()) {
      // Its image would never arrive.
      this.images.delete(key);
    } else if (own) {
      this.put(own);
      // The parent must know of the use, or it would drop the image as one that nobody needs.
      this.parent?.get(id, size);
      return own;
    }
    const inherited = this.parent?.get(id, size);
    if (inherited) {
      this.add(inherited);
    }
    return inherited;
  }

  create(id: string, size: number): CachedImage {
    const image = this.parent?.create(id, size) ?? new CachedImage(id, size);
    this.add(image);
    return image;
  }

  /** The images of an id at all sizes. */
  getVersions(id: string): CachedImage[] {
    const own = [...this.images.values()].filter((image) => image.getId() === id);
    return [...new Set([...own, ...(this.parent?.getVersions(id) ?? [])])];
  }

  getImages(): CachedImage[] {
    return [...this.images.values()];
  }

  /** The estimated bytes of all images. */
  getSize(): number {
    return this.getImages().reduce((size, image) => size + image.getByteSize(), 0);
  }

  isEmpty(): boolean {
    return this.images.size === 0;
  }

  remove(index: number): void {
    const image = this.getImages()[index];
    if (image) {
      this.removeImage(image);
    }
  }

  clear(): void {
    this.images.clear();
  }

  protected add(image: CachedImage): void {
    this.put(image);
  }

  protected removeImage(image: CachedImage): void {
    this.images.delete(toKey(image.getId(), image.getRequestedSize()));
  }

  /** Moves the image to the end, where the latest used ones are. */
  private put(image: CachedImage): void {
    image.use();
    this.removeImage(image);
    this.images.set(toKey(image.getId(), image.getRequestedSize()), image);
  }
}

function toKey(id: string, size: number): string {
  return `${size} ${id}`;
}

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
    this.removeExpired();
    this.makeRoom(image.getByteSize());
    super.add(image);
    this.scheduleCheck();
  }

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
