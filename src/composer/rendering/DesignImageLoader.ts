import type { CachedImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { ImageLoader } from "@/imagecache/ImageLoader";
import type { CancelToken } from "@/zirca/async";
import type { DesignImage } from "../composition/design/DesignImage";
import type { FrameImage } from "../composition/frame/FrameImage";

/** Loads the images of the design content: a preview that is large enough, or the original. */
export abstract class DesignImageLoader<
  Source extends DesignImage | FrameImage,
> extends ImageLoader<Source> {
  /** The one size under which the original is cached. */
  protected abstract getOriginalSize(source: Source): number;

  getImageId(source: Source): string {
    return source.getId();
  }

  getSizes(source: Source): readonly number[] {
    return source.isOriginalUsed() ? [this.getOriginalSize(source)] : source.getPreviewSizes();
  }

  loadFinalImage(
    source: Source,
    size: number,
    _cachedImage: CachedImage,
    _cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<HTMLImageElement> {
    return source.loadImage(size, cancelToken);
  }
}
