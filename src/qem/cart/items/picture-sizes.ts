import { config } from "@/nuvel/core/config";
import type { CachedImage } from "@/nuvel/core/images/cached-image";
import type { Picture } from "@/nuvel/io/files";
import type { CartItem, PictureSize } from "./cart-item";

/** What an order has to upload of one picture. */
export interface PictureUpload extends PictureSize {
  /** The preview that is shown meanwhile; filled when the picture's turn comes. */
  cachedImg: CachedImage | null;
}

/** Makes all items use one object for each picture of the device. */
export function eliminatePictureDuplicates(items: readonly CartItem[]): void {
  const known = new Map<string, Picture>();
  for (const item of items) item.sharePictures(known);
}

/** The pictures to upload, each once and at the largest size that any of the products needs, with the reserves. */
export function getLocalIdealPictureSizes(
  items: readonly CartItem[],
  constantIncrease = getPercentage("qem.upload.picture.resize.absoluteIncrease", 0),
): PictureUpload[] {
  eliminatePictureDuplicates(items);
  const relativeIncrease = getPercentage("qem.upload.picture.resize.relativeIncrease", 40);
  const largest = new Map<string, PictureSize>();
  for (const item of items) {
    for (const entry of item.getResizeBeforeUploadSizes(constantIncrease, relativeIncrease)) {
      const id = entry.picture.getId();
      const known = largest.get(id);
      if (!known) largest.set(id, entry);
      else if (entry.size.getWidth() > known.size.getWidth()) {
        largest.set(id, { picture: known.picture, size: entry.size });
      }
    }
  }
  // An object's keys: ids that are whole numbers come first, in ascending order.
  return Object.values(Object.fromEntries(largest)).map(({ picture, size }) => ({
    picture,
    size,
    cachedImg: null,
  }));
}

function getPercentage(key: string, defaultValue: number): number {
  return Math.max(0, config.getFloat(key, defaultValue)) / 100;
}
