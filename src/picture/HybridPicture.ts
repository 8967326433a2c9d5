import type { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import {
  findPictureById,
  getWrappedPicture,
  type Picture,
  type PictureImageOptions,
  type PictureJSON,
  type PictureWrapper,
} from "./Picture";

/**
 * An uploaded picture whose file is still at hand: it is the server's copy to all who store or order
 * it, and draws from the device. When one side is lost, the other takes its place.
 */
export class HybridPicture implements PictureWrapper {
  @signal readonly onChange!: Signal<Picture>;
  @signal readonly onDelete!: Signal<Picture>;
  @signal readonly onReplace!: Signal<Picture>;

  constructor(
    private readonly localPicture: Picture,
    private readonly remotePicture: Picture,
  ) {
    localPicture.onDelete.connect(this.replaceByRemote, this);
    localPicture.onChange.connect(this.replaceByLocal, this);
    remotePicture.onDelete.connect(this.replaceByLocal, this);
    remotePicture.onChange.connect(this.replaceByLocal, this);
  }

  getLocalPicture(): Picture {
    return this.localPicture;
  }

  getRemotePicture(): Picture {
    return this.remotePicture;
  }

  getId(): string {
    return this.remotePicture.getId();
  }

  getLocalId(): string {
    return this.localPicture.getId();
  }

  getName(): string {
    return this.remotePicture.getName();
  }

  getCreationDate(): Date {
    return this.remotePicture.getCreationDate();
  }

  getMimeType(): string {
    return this.remotePicture.getMimeType();
  }

  getFileSize(): number {
    return this.remotePicture.getFileSize();
  }

  getWidth(untransformed?: boolean): number {
    return this.remotePicture.getWidth(untransformed);
  }

  getHeight(untransformed?: boolean): number {
    return this.remotePicture.getHeight(untransformed);
  }

  getTransform(): ImmutableAffineTransform {
    return this.remotePicture.getTransform();
  }

  toJSON(): PictureJSON {
    return this.remotePicture.toJSON();
  }

  getThumbnailSizes(): readonly number[] {
    return this.localPicture.getThumbnailSizes();
  }

  getCacheId(untransformed?: boolean): string {
    return this.localPicture.getCacheId(untransformed);
  }

  loadImage(size: number, options?: PictureImageOptions): Promise<HTMLImageElement> {
    return this.localPicture.loadImage(size, options);
  }

  async loadPreviewImage(): Promise<HTMLImageElement | null> {
    return null;
  }

  async update(): Promise<boolean> {
    const isLocalChanged = await this.localPicture.update();
    const isRemoteChanged = await this.remotePicture.update();
    return isLocalChanged || isRemoteChanged;
  }

  replace(picture: Picture): void {
    this.onReplace.emit(picture);
  }

  getPictureById(id: string): Picture | null {
    for (const side of [this.localPicture, this.remotePicture]) {
      const found = findPictureById(side, id);
      if (found) return found;
    }
    return null;
  }

  getWrappedPicture(): Picture {
    return getWrappedPicture(this.remotePicture);
  }

  clone(deep = false): HybridPicture {
    return deep
      ? new HybridPicture(this.localPicture.clone(true), this.remotePicture.clone(true))
      : new HybridPicture(this.localPicture, this.remotePicture);
  }

  private replaceByRemote(): void {
    this.replace(this.remotePicture);
  }

  private replaceByLocal(): void {
    this.replace(this.localPicture);
  }
}

/** What a picture's images are made from: its file where that is at hand. The copy on the server may be smaller. */
export function getSource(picture: Picture): Picture {
  return picture instanceof HybridPicture ? picture.getLocalPicture() : picture;
}
