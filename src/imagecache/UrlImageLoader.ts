import type { CancelToken } from "@/zirca/async";
import { Config } from "@/zirca/Config";
import { loadImage } from "@/zirca/graphics";
import type { CachedImage, DrawableImage } from "./CachedImage";
import type { ImageCache } from "./ImageCache";
import { ImageLoader } from "./ImageLoader";

/** An image at a URL, with smaller versions at others. */
export interface UrlImage {
  getUrl(): string;
  /** By their size in pixels. */
  getThumbUrls(): Readonly<Record<string, string>>;
  getWidth(): number;
  getHeight(): number;
}

const DEFAULT_MAX_IMAGE_SIZE = 2048;

const config = new Config("imagecache");
const sizesOf = new WeakMap<UrlImage, readonly number[]>();

/** Loads the smallest version of an image that is large enough. */
export class UrlImageLoader<Source extends UrlImage = UrlImage> extends ImageLoader<Source> {
  constructor(private readonly crossOrigin = "anonymous") {
    super();
  }

  getImageId(source: Source): string {
    return source.getUrl();
  }

  getSizes(source: Source): readonly number[] {
    let sizes = sizesOf.get(source);
    if (sizes === undefined) {
      const all = new Set(Object.keys(source.getThumbUrls()).map(Number));
      if (this.isOriginalImageUsed(source)) all.add(getOriginalSize(source));
      sizes = [...all].sort((a, b) => a - b);
      sizesOf.set(source, sizes);
    }
    return sizes;
  }

  /** Whether the original is small enough to be loaded like its smaller versions. */
  isOriginalImageUsed(source: Source): boolean {
    const maxSize = config.getInt("maxImageSize", DEFAULT_MAX_IMAGE_SIZE);
    return maxSize === 0 || getOriginalSize(source) <= maxSize;
  }

  getBestImageUrl(source: Source, size: number): string {
    if (this.getSizes(source).length === 0) return source.getUrl();
    const bestSize = this.normalizeSize(size, source);
    return this.isOriginalImageUsed(source) && bestSize === getOriginalSize(source)
      ? source.getUrl()
      : source.getThumbUrls()[bestSize];
  }

  loadFinalImage(
    source: Source,
    size: number,
    _cachedImage: CachedImage,
    _cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    const { crossOrigin } = this;
    return loadImage(this.getBestImageUrl(source, size), { cancelToken, crossOrigin });
  }
}

function getOriginalSize(source: UrlImage): number {
  return Math.max(source.getWidth(), source.getHeight());
}
