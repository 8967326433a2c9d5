/*
 * Supplies the image cache with pictures of laid-out texts. The layout's cache ID names the image,
 * and the layout draws itself in the size it is given, with a fixed limit on the height. One
 * instance, made on first use, serves all callers of getInstance.
 */
import type { CachedImage, DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { ImageLoader } from "@/imagecache/ImageLoader";
import type { CancelToken } from "@/zirca/async";
import type { DocumentLayout } from "./DocumentLayout";

/**
 * A request takes the next size up, so 65 is drawn in 128, while 9000 stops at 2048.
 */
const IMAGE_SIZES = [64, 128, 256, 512, 1024, 2048];
const MAX_HEIGHT = 2048;

/** Draws texts into images, so that a frame costs one image a text and not all its letters. */
export class TextImageLoader extends ImageLoader<DocumentLayout> {
  private static instance: TextImageLoader | null = null;

  static getInstance(): TextImageLoader {
    TextImageLoader.instance ??= new TextImageLoader();
    return TextImageLoader.instance;
  }

  getImageId(layout: DocumentLayout): string {
    return layout.getCacheId();
  }

  getSizes(): readonly number[] {
    return IMAGE_SIZES;
  }

  loadFinalImage(
    layout: DocumentLayout,
    size: number,
    _cachedImage: CachedImage,
    _cache: ImageCache,
    cancelToken: CancelToken,
  ): Promise<DrawableImage> {
    return layout.toImage(size, MAX_HEIGHT, cancelToken);
  }
}
