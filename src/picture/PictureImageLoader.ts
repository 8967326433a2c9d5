import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { ImageLoader } from "@/imagecache/ImageLoader";
import type { CancelToken } from "@/zirca/async";
import { Config } from "@/zirca/Config";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import type { Picture } from "./Picture";

const DEFAULT_MAX_IMAGE_SIZE = 2048;

const config = new Config("picture");
const sizesOf = new WeakMap<Picture, readonly number[]>();

/** Whether the upright picture has the stored height as its width. */
export const isSidesInverted = ExifOrientation.isSwap;

/** Loads the images of pictures: one instance the displayed ones, the other those that are stored. */
export class PictureImageLoader extends ImageLoader<Picture> {
  private static readonly displayed = new PictureImageLoader(false);
  private static readonly stored = new PictureImageLoader(true);

  private constructor(private readonly untransformed: boolean) {
    super();
  }

  static getInstance(untransformed = false): PictureImageLoader {
    return untransformed ? PictureImageLoader.stored : PictureImageLoader.displayed;
  }

  getImageId(picture: Picture): string {
    return picture.getCacheId(this.untransformed);
  }

  getSizes(picture: Picture): readonly number[] {
    let sizes = sizesOf.get(picture);
    if (sizes === undefined) {
      sizes = computeSizes(picture);
      sizesOf.set(picture, sizes);
    }
    return sizes;
  }

  override loadAlternateImage(
    picture: Picture,
    size: number,
    _cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage | null> {
    const { untransformed } = this;
    return picture.loadPreviewImage(size, { untransformed, cache, cancelToken });
  }

  async loadFinalImage(
    picture: Picture,
    size: number,
    _cachedImage: CachedImage,
    cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    const { untransformed } = this;
    try {
      return await picture.loadImage(size, { untransformed, cache, cancelToken });
    } catch (error) {
      // A file that was changed meanwhile tells more of the reason.
      await picture.update();
      throw error;
    }
  }
}

/** The original joins its thumbnails unless it is too large to be kept in memory. */
function computeSizes(picture: Picture): readonly number[] {
  const sizes = new Set(picture.getThumbnailSizes());
  const originalSize = Math.max(picture.getWidth(), picture.getHeight());
  const maxSize = config.getInt("maxImageSize", DEFAULT_MAX_IMAGE_SIZE);
  if (maxSize === 0 || originalSize <= maxSize) sizes.add(originalSize);
  return [...sizes].sort((a, b) => a - b);
}
