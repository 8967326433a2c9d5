import type { CachedImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";

/** A part of a design. No two of its looks have the same stamp, not even when a change is undone. */
export interface DrawnPart {
  getLastVisiblyModified(): number;
}

interface Drawings {
  modified: number;
  readonly images: Map<string, CachedReference>;
}

interface CachedReference {
  readonly image: WeakRef<CachedImage>;
  readonly cache: ImageCache;
}

const drawings = new WeakMap<DrawnPart, Drawings>();

const abandoned = new FinalizationRegistry(forgetAll);

/** Has the image forgotten once the part looks different or is gone: nobody can ask for it then. */
export function keepWhileCurrent(
  part: DrawnPart,
  cachedImage: CachedImage,
  cache: ImageCache,
): void {
  const modified = part.getLastVisiblyModified();
  let drawn = drawings.get(part);
  if (drawn === undefined) {
    drawn = { modified, images: new Map() };
    drawings.set(part, drawn);
    abandoned.register(part, drawn.images);
  }
  if (drawn.modified !== modified) {
    forgetAll(drawn.images);
    drawn.modified = modified;
  }
  drawn.images.set(cachedImage.getKey(), { image: new WeakRef(cachedImage), cache });
}

function forgetAll(images: Map<string, CachedReference>): void {
  for (const { image, cache } of images.values()) {
    const cachedImage = image.deref();
    if (cachedImage) forgetImage(cachedImage, cache);
  }
  images.clear();
}

/** Also in the parents of the cache. */
export function forgetImage(cachedImage: CachedImage, cache: ImageCache): void {
  cache.delete(cachedImage);
  if (cache.hasParent()) forgetImage(cachedImage, cache.getParent());
}
