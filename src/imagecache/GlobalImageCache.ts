import { expose } from "@/zirca/expose";
import { LimitedImageCache } from "./LimitedImageCache";

const MAX_SIZE = 256 * 1024 * 1024;

/** The one cache that holds the images of the whole application. */
@expose("imagecache.GlobalImageCache")
export class GlobalImageCache extends LimitedImageCache {
  private static instance: GlobalImageCache | undefined;

  private constructor() {
    super(MAX_SIZE);
  }

  static getInstance(): GlobalImageCache {
    if (GlobalImageCache.instance === undefined) {
      GlobalImageCache.instance = new GlobalImageCache();
      expose("imagecache.globalImageCache", GlobalImageCache.instance);
    }
    return GlobalImageCache.instance;
  }
}
