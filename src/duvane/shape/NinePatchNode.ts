import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { type UrlImage, UrlImageLoader } from "@/imagecache/UrlImageLoader";
import { type AnyCanvasContext2D, createCanvasContext2D, isImage } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { InsetsLike } from "@/zirca/math/InsetsLike";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { Bounds2 } from "../geometry/Bounds2";
import { Polygon2 } from "../geometry/Polygon2";
import { SizedNode } from "../scene/SizedNode";

/** An image whose borders keep their width when it is stretched. */
export interface NinePatchLike extends UrlImage {
  /** The widths of the borders, in the units of the image's width and height. */
  getSplitting(): InsetsLike;
}

// Used again in every frame.
const polygon = new Polygon2();
const canvasPolygon = new Polygon2();
const bounds = new Bounds2();
const toCanvas = new MutableAffineTransform();

/** Draws a nine-patch image in the node's size. */
export class NinePatchNode extends SizedNode {
  private readonly imageLoader = new UrlImageLoader<NinePatchLike>();
  /** Holds the visible part, stretched at the canvas's resolution. */
  private frameBuffer: CanvasRenderingContext2D | null = null;

  constructor(
    width: number,
    height: number,
    private source: NinePatchLike | null = null,
  ) {
    super(width, height);
  }

  getSource(): NinePatchLike | null {
    return this.source;
  }

  setSource(source: NinePatchLike | null): void {
    if (source === this.source) return;
    this.source = source;
    this.invalidate();
  }

  override draw(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    imageCache: ImageCache,
  ): boolean {
    const { source } = this;
    // Without an area there is nothing to see, and no way back from the canvas to the node.
    if (source === null || this.isEmpty() || transform.getDeterminant() === 0) return true;

    const scale = this.getPixelScale(transform);
    const cachedImage = this.loadImage(source, scale, imageCache);
    context.save();
    try {
      if (cachedImage.isError()) {
        transform.apply(context);
        this.drawError(context, cachedImage.getError());
      } else if (cachedImage.isReady()) {
        const visible = this.getVisiblePart(context, transform).scale(scale);
        transform.apply(context);
        this.drawImage(context, source, cachedImage.getImage(), visible, scale);
      }
    } finally {
      context.restore();
    }
    return !cachedImage.isLoading();
  }

  override preload(
    transform: AffineTransform,
    imageCache: ImageCache,
    promises: Promise<unknown>[],
  ): void {
    if (this.source === null || this.isEmpty()) return;
    const scale = this.getPixelScale(transform);
    promises.push(this.loadImage(this.source, scale, imageCache).getPromise());
  }

  private isEmpty(): boolean {
    return !(this.getWidth() > 0 && this.getHeight() > 0);
  }

  /** In the size in which the borders come out at the canvas's resolution. */
  private loadImage(source: NinePatchLike, scale: number, imageCache: ImageCache): CachedImage {
    const size = Math.max(source.getWidth(), source.getHeight());
    return this.imageLoader.loadImage(source, size * scale, imageCache);
  }

  /** The bounds, in the node's units, of what lies on the canvas. */
  private getVisiblePart(context: AnyCanvasContext2D, transform: AffineTransform): Bounds2 {
    const { width, height } = context.canvas;
    const { a, b, c, d, e, f } = context.getTransform();
    toCanvas.set(a, b, c, d, e, f).transform(transform);

    this.getBoundsPolygon(polygon).transform(toCanvas).getBounds(bounds);
    const isWhole =
      bounds.left >= 0 && bounds.top >= 0 && bounds.right <= width && bounds.bottom <= height;
    if (isWhole) return this.getBoundsPolygon(polygon).getBounds(bounds);

    polygon.clip(canvasPolygon.setRectangle(0, 0, width, height));
    return polygon.transform(toCanvas.invert()).getBounds(bounds);
  }

  /** `visible` is in pixels from the node's centre, as is everything on the frame buffer. */
  private drawImage(
    context: AnyCanvasContext2D,
    source: NinePatchLike,
    image: DrawableImage,
    visible: Bounds2,
    scale: number,
  ): void {
    if (visible.isEmpty()) return;
    const visibleWidth = floor(visible.getWidth());
    const visibleHeight = floor(visible.getHeight());
    if (visibleWidth <= 0 || visibleHeight <= 0) return;

    const width = floor(this.getWidth() * scale);
    const height = floor(this.getHeight() * scale);
    const buffer = this.openFrameBuffer(visibleWidth, visibleHeight);
    buffer.save();
    buffer.translate(Math.floor(-width / 2 - visible.left), Math.floor(-height / 2 - visible.top));
    this.drawPieces(buffer, source, image, width, height);
    buffer.restore();

    context.scale(1 / scale, 1 / scale);
    context.drawImage(buffer.canvas, visible.left, visible.top);
  }

  private openFrameBuffer(width: number, height: number): CanvasRenderingContext2D {
    this.frameBuffer ??= createCanvasContext2D(width, height);
    const { canvas } = this.frameBuffer;
    if (canvas.width !== width) canvas.width = width;
    if (canvas.height !== height) canvas.height = height;
    this.frameBuffer.clearRect(0, 0, width, height);
    return this.frameBuffer;
  }

  /** Whole pixels everywhere, so that no seams show. */
  private drawPieces(
    context: CanvasRenderingContext2D,
    source: NinePatchLike,
    image: DrawableImage,
    width: number,
    height: number,
  ): void {
    const splitting = source.getSplitting();
    // Cuts through the image.
    const imageWidth = isImage(image) ? image.naturalWidth : image.width;
    const imageHeight = isImage(image) ? image.naturalHeight : image.height;
    const sx = imageWidth / source.getWidth();
    const sy = imageHeight / source.getHeight();
    const sl = floor(splitting.getLeft() * sx);
    const st = floor(splitting.getTop() * sy);
    const sr = floor(splitting.getRight() * sx);
    const sb = floor(splitting.getBottom() * sy);
    const sw = imageWidth - sl - sr;
    const sh = imageHeight - st - sb;
    // Cuts through the node.
    const tx = width / this.getWidth();
    const ty = height / this.getHeight();
    const tl = floor(splitting.getLeft() * tx);
    const tt = floor(splitting.getTop() * ty);
    const tr = floor(splitting.getRight() * tx);
    const tb = floor(splitting.getBottom() * ty);
    const tw = width - tl - tr;
    const th = height - tt - tb;

    const right = width - tr;
    const bottom = height - tb;
    const imageRight = imageWidth - sr;
    const imageBottom = imageHeight - sb;
    drawPiece(context, image, 0, 0, sl, st, 0, 0, tl, tt);
    drawPiece(context, image, imageRight, 0, sr, st, right, 0, tr, tt);
    drawPiece(context, image, imageRight, imageBottom, sr, sb, right, bottom, tr, tb);
    drawPiece(context, image, 0, imageBottom, sl, sb, 0, bottom, tl, tb);
    drawPiece(context, image, sl, 0, sw, st, tl, 0, tw, tt);
    drawPiece(context, image, sl, imageBottom, sw, sb, tl, bottom, tw, tb);
    drawPiece(context, image, imageRight, st, sr, sh, right, tt, tr, th);
    drawPiece(context, image, 0, st, sl, sh, 0, tt, tl, th);
    drawPiece(context, image, sl, st, sw, sh, tl, tt, tw, th);
  }

  private drawError(context: AnyCanvasContext2D, error: string): void {
    const width = this.getWidth();
    const height = this.getHeight();
    context.strokeStyle = "red";
    context.strokeRect(-width / 2, -height / 2, width, height);
    context.fillStyle = "black";
    context.font = "12px Arial";
    context.fillText(error, 2 - width / 2, 14 - height / 2, width);
  }
}

function drawPiece(
  context: CanvasRenderingContext2D,
  image: DrawableImage,
  sx: number,
  sy: number,
  sw: number,
  sh: number,
  tx: number,
  ty: number,
  tw: number,
  th: number,
): void {
  if (sw <= 0 || sh <= 0 || tw <= 0 || th <= 0) return;
  const dx = getInset(sw, tw);
  const dy = getInset(sh, th);
  context.drawImage(image, sx + dx, sy + dy, sw - 2 * dx, sh - 2 * dy, tx, ty, tw, th);
}

/**
 * When a canvas smooths a stretched piece, it mixes in the pixels beside it, and a border would blur
 * far into the middle. From the centres of its outermost pixels on, a piece keeps to itself.
 */
function getInset(sourceSize: number, targetSize: number): number {
  return targetSize > 2 * sourceSize ? Math.min(0.5, 0.49 * sourceSize) : 0;
}

/** A whole number of pixels, also when a rounding error leaves it a little short of that. */
function floor(pixels: number): number {
  return Math.floor(pixels + 1e-6);
}
