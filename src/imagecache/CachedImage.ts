import type { CancelToken } from "@/zirca/async";
import { IllegalStateError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { type AnyCanvas, isImage } from "@/zirca/graphics";
import { type Signal, signal } from "@/zirca/Signal";
import { CachedImageError } from "./CachedImageError";

export type DrawableImage = HTMLImageElement | AnyCanvas | ImageBitmap;

export interface CachedImageChange {
  readonly cachedImage: CachedImage;
  readonly addedBytes: number;
}

const BYTES_PER_PIXEL = 4;

/**
 * The image of a source in one size. Its loader shows a stand-by image first and the final one when
 * it is there; everyone who asked for the image shares this entry.
 */
@expose("imagecache.CachedImage")
export class CachedImage {
  /** An image has arrived, or the load has failed. */
  @signal readonly onUpdate!: Signal<CachedImage>;
  @signal readonly onUse!: Signal<CachedImage>;
  /** For caches, whose watching must not keep a load from being canceled as `onUpdate` does. */
  @signal readonly onChange!: Signal<CachedImageChange>;

  private image: DrawableImage | null = null;
  private finalized = false;
  private canceled = false;
  /** Empty means no failure. */
  private error = "";
  private loadingCancel: (() => void) | null = null;
  private priority = 0;
  private lastUsed = Date.now();
  private byteSize: number;

  constructor(
    private readonly id: string,
    /** The longest side wanted, in pixels. */
    private readonly size: number,
  ) {
    this.byteSize = this.estimateByteSize();
  }

  static getKey(id: string, size: number): string {
    return `${id}@${size}`;
  }

  getId(): string {
    return this.id;
  }

  getSize(): number {
    return this.size;
  }

  getKey(): string {
    return CachedImage.getKey(this.id, this.size);
  }

  getError(): string {
    return this.error;
  }

  /** In milliseconds since 1970. */
  getLastUsed(): number {
    return this.lastUsed;
  }

  getByteSize(): number {
    return this.byteSize;
  }

  getPriority(): number {
    return this.priority;
  }

  setPriority(priority: number): this {
    this.priority = priority;
    return this;
  }

  /** The stand-by image, or the final one. */
  getImage(): DrawableImage {
    if (this.image === null) throw new IllegalStateError("No image loaded yet");
    return this.image;
  }

  /** Whether there is something to draw. */
  isReady(): boolean {
    return this.image !== null;
  }

  isFinal(): boolean {
    return this.finalized;
  }

  isError(): boolean {
    return this.error !== "";
  }

  isCanceled(): boolean {
    return this.canceled;
  }

  isLoading(): boolean {
    return !this.isError() && !this.finalized && !this.canceled;
  }

  /** Shows a stand-by image. */
  ready(image: DrawableImage): this {
    if (this.finalized) throw new IllegalStateError("Can't mark finalized image as ready");
    if (this.isError()) throw new IllegalStateError("Can't mark aborted image as ready");
    this.image = image;
    this.update();
    return this;
  }

  /** Shows the final image. */
  finalize(image: DrawableImage): this {
    if (this.finalized) throw new IllegalStateError("Can't finalize already finalized image");
    if (this.isError()) throw new IllegalStateError("Can't finalize aborted image");
    this.image = image;
    this.finalized = true;
    this.end();
    return this;
  }

  /** Gives the load up with a message, which must not be empty. A stand-by image stays. */
  abort(message: string): this {
    if (this.isError()) throw new IllegalStateError("Can't abort already aborted image");
    if (this.finalized) throw new IllegalStateError("Can't abort finalized image");
    this.error = message;
    this.end();
    return this;
  }

  private end(): void {
    this.loadingCancel = null;
    this.update();
    this.onUpdate.clear();
  }

  private update(): void {
    const byteSize = this.estimateByteSize();
    const addedBytes = byteSize - this.byteSize;
    this.byteSize = byteSize;
    this.onChange.emit({ cachedImage: this, addedBytes });
    this.onUpdate.emit(this);
  }

  /** Cancels the load, unless it is over or someone waits for it. */
  cancel(): this {
    if (!this.isLoading() || !this.onUpdate.isEmpty()) return this;
    this.canceled = true;
    const cancel = this.loadingCancel;
    this.loadingCancel = null;
    cancel?.();
    return this;
  }

  setLoadingCancel(cancel: () => void): this {
    this.loadingCancel = cancel;
    return this;
  }

  /** Keeps the image in its caches for longer. */
  use(): this {
    if (!this.isError()) {
      this.lastUsed = Date.now();
      this.onUse.emit(this);
    }
    return this;
  }

  /**
   * Completes with the final image. A token that fires before it is there cancels the load, when
   * nobody else waits for it.
   */
  getPromise(cancelToken: CancelToken | null = null): Promise<DrawableImage> {
    return new Promise((resolve, reject) => {
      const settle = () => {
        if (this.finalized) resolve(this.getImage());
        else if (this.isError()) reject(new CachedImageError(this.error));
        else return false;
        return true;
      };
      if (settle()) return;

      const handleUpdate = () => {
        if (settle()) this.onUpdate.disconnect(handleUpdate);
      };
      this.onUpdate.connect(handleUpdate);
      void cancelToken?.promise.then((reason) => {
        this.onUpdate.disconnect(handleUpdate);
        this.cancel();
        reject(reason);
      });
    });
  }

  /** Until the final image is there, at least the room that it is expected to take. */
  private estimateByteSize(): number {
    const byteSize = this.image === null ? 0 : measureImage(this.image);
    return this.finalized ? byteSize : Math.max(byteSize, this.size * this.size * BYTES_PER_PIXEL);
  }
}

function measureImage(image: DrawableImage): number {
  // An element may hold its file as a long text.
  return isImage(image)
    ? image.naturalWidth * image.naturalHeight * BYTES_PER_PIXEL + image.src.length
    : image.width * image.height * BYTES_PER_PIXEL;
}
