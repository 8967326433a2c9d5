/*
 * Shows one image stretched over the area of a node. Drawing and preloading make the same request,
 * for the image at the size that the current zoom needs, and the image cache is passed in with
 * each call. A draw then copies the state of the cached image into the loading flag and the error,
 * whose setters emit a signal on a real change. The caller learns from the result of a draw
 * whether it has to draw again once loading has ended.
 */
import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import type { ImageLoader } from "@/imagecache/ImageLoader";
import { type AnyCanvasContext2D, isImage } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import { SizedNode } from "../scene/SizedNode";

/** Draws the image of a source, loaded as large as the zoom needs it. */
export class ImageNode<Source = unknown> extends SizedNode {
  @signal readonly onLoading!: Signal<boolean>;
  /** Why the image could not be loaded; null once it could. */
  @signal readonly onError!: Signal<string | null>;

  private loading: boolean;
  private error: string | null = null;
  private resizeImage = false;

  constructor(
    width: number,
    height: number,
    private readonly imageLoader: ImageLoader<Source>,
    private source: Source | null = null,
  ) {
    super(width, height);
    // A node made with a source counts as loading before its first draw. No signal is emitted for
    // this, as nobody can have connected yet.
    this.loading = source !== null;
  }

  getImageLoader(): ImageLoader<Source> {
    return this.imageLoader;
  }

  getSource(): Source | null {
    return this.source;
  }

  setSource(source: Source | null): void {
    if (source === this.source) return;
    this.source = source;
    this.invalidate();
  }

  isResizeImage(): boolean {
    return this.resizeImage;
  }

  /** Whether an image element gets the size that it is drawn at, which keeps vector images sharp. */
  setResizeImage(resizeImage: boolean): this {
    if (resizeImage !== this.resizeImage) {
      this.resizeImage = resizeImage;
      this.invalidate();
    }
    return this;
  }

  isLoading(): boolean {
    return this.loading;
  }

  setLoading(loading: boolean): void {
    if (loading === this.loading) return;
    this.loading = loading;
    this.onLoading.emit(loading);
  }

  getError(): string | null {
    return this.error;
  }

  setError(error: string | null): void {
    if (error === this.error) return;
    this.error = error;
    this.onError.emit(error);
  }

  override draw(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    imageCache: ImageCache,
  ): boolean {
    const cachedImage = this.loadImage(transform, imageCache);
    // Without a source or an area there is nothing to wait for, so the drawing counts as finished.
    if (cachedImage === null) return true;

    context.save();
    try {
      transform.apply(context);
      // The node's origin is its centre. A node of 300 by 150 is moved by -150 and -75, so that
      // the helpers below can draw from 0, 0 at the top left.
      context.translate(-this.getWidth() / 2, -this.getHeight() / 2);
      if (cachedImage.isError()) this.drawError(context, transform);
      else if (cachedImage.isReady()) this.drawImage(context, transform, cachedImage.getImage());
    } finally {
      context.restore();
    }
    // Signals go out after the restore, so that their handlers find the context without this
    // node's transform.
    this.setLoading(cachedImage.isLoading());
    this.setError(cachedImage.isError() ? cachedImage.getError() : null);
    return !cachedImage.isLoading();
  }

  override preload(
    transform: AffineTransform,
    imageCache: ImageCache,
    promises: Promise<unknown>[],
  ): void {
    const cachedImage = this.loadImage(transform, imageCache);
    if (cachedImage === null) return;
    // The handler records the message and throws again, so that whoever awaits the list still
    // learns of the failure.
    promises.push(
      cachedImage.getPromise().catch((error: unknown) => {
        this.setError(error instanceof Error ? error.message : String(error));
        throw error;
      }),
    );
  }

  /** Null when there is nothing to show. */
  private loadImage(transform: AffineTransform, imageCache: ImageCache): CachedImage | null {
    // The larger side decides: a node of 300 by 150 at a pixel scale of 2 asks for 600.
    const size = Math.max(this.getWidth(), this.getHeight());
    if (this.source === null || !this.getWidth() || !this.getHeight()) return null;
    return this.imageLoader.loadImage(
      this.source,
      size * this.getPixelScale(transform),
      imageCache,
    );
  }

  private drawImage(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    image: DrawableImage,
  ): void {
    const width = this.getWidth();
    const height = this.getHeight();
    this.getEffectiveShadow()?.apply(context, transform);
    // On an image element, width and height are a display size that can be set freely. On a
    // canvas, setting them would wipe its pixels.
    if (!this.resizeImage || !isImage(image)) {
      context.drawImage(image, 0, 0, width, height);
      return;
    }
    const scale = this.getPixelScale(transform);
    // The element belongs to a cached image that other nodes may draw too, so its size is put back
    // after the drawing.
    const { width: widthBefore, height: heightBefore } = image;
    image.width = width * scale;
    image.height = height * scale;
    context.drawImage(image, 0, 0, width, height);
    image.width = widthBefore;
    image.height = heightBefore;
  }

  /** A box with a cross. */
  private drawError(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const width = this.getWidth();
    const height = this.getHeight();
    context.fillStyle = "#ffcccc";
    context.fillRect(0, 0, width, height);
    context.strokeStyle = "red";
    // Dividing by the scale undoes the transform: at a scale of 4 the width is 0.25, which comes
    // out as 1 again.
    context.lineWidth = 1 / transform.getScaleX();
    context.beginPath();
    context.moveTo(0, 0);
    context.lineTo(width, height);
    context.moveTo(width, 0);
    context.lineTo(0, height);
    context.stroke();
  }
}
