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
    ctx: AnyCanvasContext2D,
    transform: AffineTransform,
    imageCache: ImageCache,
  ): boolean {
    const cachedImage = this.loadImage(transform, imageCache);
    if (cachedImage === null) return true;

    ctx.save();
    try {
      transform.apply(ctx);
      ctx.translate(-this.getWidth() / 2, -this.getHeight() / 2);
      if (cachedImage.isError()) this.drawError(ctx, transform);
      else if (cachedImage.isReady()) this.drawImage(ctx, transform, cachedImage.getImage());
    } finally {
      ctx.restore();
    }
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
    promises.push(
      cachedImage.getPromise().catch((error: unknown) => {
        this.setError(error instanceof Error ? error.message : String(error));
        throw error;
      }),
    );
  }

  /** Null when there is nothing to show. */
  private loadImage(transform: AffineTransform, imageCache: ImageCache): CachedImage | null {
    const size = Math.max(this.getWidth(), this.getHeight());
    if (this.source === null || !this.getWidth() || !this.getHeight()) return null;
    return this.imageLoader.loadImage(
      this.source,
      size * this.getPixelScale(transform),
      imageCache,
    );
  }

  private drawImage(
    ctx: AnyCanvasContext2D,
    transform: AffineTransform,
    image: DrawableImage,
  ): void {
    const width = this.getWidth();
    const height = this.getHeight();
    this.getEffectiveShadow()?.apply(ctx, transform);
    if (!this.resizeImage || !isImage(image)) {
      ctx.drawImage(image, 0, 0, width, height);
      return;
    }
    const scale = this.getPixelScale(transform);
    const { width: widthBefore, height: heightBefore } = image;
    image.width = width * scale;
    image.height = height * scale;
    ctx.drawImage(image, 0, 0, width, height);
    image.width = widthBefore;
    image.height = heightBefore;
  }

  /** A box with a cross. */
  private drawError(ctx: AnyCanvasContext2D, transform: AffineTransform): void {
    const width = this.getWidth();
    const height = this.getHeight();
    ctx.fillStyle = "#ffcccc";
    ctx.fillRect(0, 0, width, height);
    ctx.strokeStyle = "red";
    ctx.lineWidth = 1 / transform.getScaleX();
    ctx.beginPath();
    ctx.moveTo(0, 0);
    ctx.lineTo(width, height);
    ctx.moveTo(width, 0);
    ctx.lineTo(0, height);
    ctx.stroke();
  }
}
