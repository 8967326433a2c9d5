import { register } from "../registry";
import { CachedImage } from "./cached-image";

/**
 * Images by id and size, the least recently used first. The images of a cache with a parent are the
 * parent's too: clearing the smaller cache leaves them there.
 */
export class ImageCache {
  static {
    register(this, "nuvel.ImageCache");
  }

  private readonly images = new Map<string, CachedImage>();

  constructor(private readonly parent: ImageCache | null = null) {}

  get(id: string, size: number): CachedImage | undefined {
    const key = toKey(id, size);
    const own = this.images.get(key);
    if (own?.isError()) {
      // Being asked for doesn't count as use: the image must expire to get another chance.
      return own;
    }
    if (own?.isCanceled()) {
      // Its image would never arrive.
      this.images.delete(key);
    } else if (own) {
      this.put(own);
      // The parent must know of the use, or it would drop the image as one that nobody needs.
      this.parent?.get(id, size);
      return own;
    }
    const inherited = this.parent?.get(id, size);
    if (inherited && !inherited.isError()) {
      this.add(inherited);
    }
    return inherited;
  }

  create(id: string, size: number): CachedImage {
    const image = this.parent?.create(id, size) ?? new CachedImage(id, size);
    this.add(image);
    return image;
  }

  /** The images of an id at all sizes. */
  getVersions(id: string): CachedImage[] {
    const own = [...this.images.values()].filter((image) => image.getId() === id);
    return [...new Set([...own, ...(this.parent?.getVersions(id) ?? [])])];
  }

  getImages(): CachedImage[] {
    return [...this.images.values()];
  }

  /** The estimated bytes of all images. */
  getSize(): number {
    return this.getImages().reduce((size, image) => size + image.getByteSize(), 0);
  }

  isEmpty(): boolean {
    return this.images.size === 0;
  }

  remove(index: number): void {
    const image = this.getImages()[index];
    if (image) {
      this.removeImage(image);
    }
  }

  clear(): void {
    this.images.clear();
  }

  /** Lets images that have failed be loaded again. */
  removeErrors(): void {
    for (const image of this.getImages()) {
      if (image.isError()) {
        this.removeImage(image);
      }
    }
  }

  protected add(image: CachedImage): void {
    this.put(image);
  }

  protected removeImage(image: CachedImage): void {
    this.images.delete(toKey(image.getId(), image.getRequestedSize()));
  }

  /** Moves the image to the end, where the latest used ones are. */
  private put(image: CachedImage): void {
    image.use();
    this.removeImage(image);
    this.images.set(toKey(image.getId(), image.getRequestedSize()), image);
  }
}

function toKey(id: string, size: number): string {
  return `${size} ${id}`;
}
