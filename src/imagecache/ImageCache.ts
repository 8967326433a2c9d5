import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { CachedImage } from "./CachedImage";

/**
 * Images by source and size. A cache finds the images of its parents as well, and creates new ones
 * through them, so that all caches above the same root share their images. A cache that forgets an
 * image never stops its loading.
 */
@expose("imagecache.ImageCache")
export class ImageCache {
  /** By key, in the order of adding. */
  private readonly index = new Map<string, CachedImage>();
  private enabled = true;

  constructor(private readonly parent: ImageCache | null = null) {}

  getParent(): ImageCache {
    if (this.parent === null) throw new IllegalStateError("Cache has no parent");
    return this.parent;
  }

  hasParent(): boolean {
    return this.parent !== null;
  }

  /** Finding an image counts as a use. */
  get(id: string, size: number): CachedImage | null {
    const cachedImage = this.index.get(CachedImage.getKey(id, size));
    if (cachedImage !== undefined) {
      if (!cachedImage.isCanceled()) return cachedImage.use();
      this.forget(cachedImage);
    }
    const inherited = this.parent?.get(id, size) ?? null;
    if (inherited !== null) this.add(inherited);
    return inherited;
  }

  create(id: string, size: number): CachedImage {
    this.checkAbsence(CachedImage.getKey(id, size));
    const cachedImage = this.parent?.create(id, size) ?? new CachedImage(id, size);
    this.add(cachedImage);
    return cachedImage;
  }

  add(cachedImage: CachedImage): void {
    if (!this.enabled) return;
    const key = cachedImage.getKey();
    this.checkAbsence(key);
    this.index.set(key, cachedImage);
  }

  protected checkAbsence(key: string): void {
    if (this.index.has(key)) throw new IllegalArgumentError("Cached image already present");
  }

  /** The images in their order. */
  protected getImages(): Iterable<CachedImage> {
    return this.index.values();
  }

  protected holds(cachedImage: CachedImage): boolean {
    return this.index.get(cachedImage.getKey()) === cachedImage;
  }

  protected forget(cachedImage: CachedImage): void {
    this.index.delete(cachedImage.getKey());
  }

  /** Forgets an image, if this cache holds it. Its parents keep theirs. */
  delete(cachedImage: CachedImage): void {
    if (this.holds(cachedImage)) this.forget(cachedImage);
  }

  /** Removes the image at a position of the list. */
  remove(position: number): CachedImage {
    const cachedImage = [...this.getImages()][position];
    if (cachedImage === undefined) {
      throw new IllegalArgumentError(`No cached image at position ${position}`);
    }
    this.forget(cachedImage);
    return cachedImage;
  }

  clear(): void {
    this.index.clear();
  }

  /** Forgets the images that failed, also in its parents, so that they are loaded again. */
  removeErrors(): void {
    for (const cachedImage of this.getImages()) {
      if (cachedImage.isError()) this.forget(cachedImage);
    }
    this.parent?.removeErrors();
  }

  /** In bytes. */
  getSize(): number {
    let size = 0;
    for (const cachedImage of this.index.values()) size += cachedImage.getByteSize();
    return size;
  }

  protected getCount(): number {
    return this.index.size;
  }

  isEmpty(): boolean {
    return this.index.size === 0;
  }

  /** A disabled cache takes no more images. */
  setEnabled(enabled: boolean): this {
    this.enabled = enabled;
    return this;
  }

  isEnabled(): boolean {
    return this.enabled;
  }

  toString(): string {
    return `Estimated memory usage: ${this.getSize()}, number of images: ${this.getCount()}`;
  }
}
