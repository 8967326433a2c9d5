import { CancelablePromise } from "../async/cancelable-promise";
import { CachedImageError } from "../errors";
import { type ListenerList, listOf } from "../listener-list";
import { register } from "../registry";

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
