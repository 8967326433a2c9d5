import type { Dimension } from "@/nuvel/core/geometry";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import type { Picture as AnyPicture, FileSystem } from "@/nuvel/io/files";
import type { Picture } from "./picture";

/** Pixels that rounding may have taken from a photo on its way to the server. */
const ROUNDING = 2;

/** Whether a file of that length, in pixels of the longer side, would be larger than the copy on the server. */
export function isCopyTooSmall(copySize: Dimension, length: number): boolean {
  return copySize.getMaximum() < length - ROUNDING;
}

/** What pictures of the device offer beside showing themselves. */
export interface UploadablePicture extends AnyPicture {
  /** False while the server has a copy that is large enough for a place of `length` pixels on the longer side. */
  isUploadNeeded(length: number): boolean;
  /** Makes the smaller file, of that length in pixels, that the next upload sends. Some tell how far they are, up to 1. */
  prepareForUpload(
    size: number,
    onDone: () => void,
    onFailure: (error: unknown) => void,
    onProgress?: (share: number) => void,
  ): void;
}

/**
 * The copies on the server, by what they were made of. They outlive the picture objects: a folder that is
 * opened again brings new ones, whose files need not be sent a second time.
 */
let uploadedPictures = new Map<string, Picture>();

/**
 * A picture of the device together with its copy on the server, once it is uploaded. It stays the same object,
 * with the same id, from the selection to the order.
 */
export class HybridPicture extends NuvelObject implements UploadablePicture {
  static {
    register(this, "qem.io.HybridPicture");
  }

  /** Set by the file system that makes these pictures. */
  static fileSystem: FileSystem;

  /** A file that was edited on the device is another one. */
  private readonly key: string;

  constructor(private readonly initialPicture: AnyPicture) {
    super();
    this.key = [
      initialPicture.getId(),
      initialPicture.getLastModified(),
      initialPicture.getSize(),
    ].join(" ");
  }

  /** Pictures that lie on the device become hybrid ones, all others stay. */
  static wrap(picture: AnyPicture): AnyPicture {
    return picture instanceof HybridPicture || !picture.isLocal()
      ? picture
      : new HybridPicture(picture);
  }

  /** The picture as it was chosen: the copy that an order needs may be smaller. */
  static getInitialOf(picture: AnyPicture): AnyPicture {
    return picture instanceof HybridPicture ? picture.initialPicture : picture;
  }

  /** All pictures will be uploaded again. */
  static clearUploadedPicturesCache(): void {
    uploadedPictures.clear();
  }

  /**
   * Runs a synchronous action as if nothing had been uploaded. What is stored on the device must not refer to
   * the copies: they are out of reach offline, and the server drops them in time.
   */
  static withoutUploadedPictures<T>(action: () => T): T {
    const known = uploadedPictures;
    uploadedPictures = new Map();
    try {
      return action();
    } finally {
      uploadedPictures = known;
    }
  }

  getInitialPicture(): AnyPicture {
    return this.initialPicture;
  }

  getUploadedPicture(): Picture | null {
    return uploadedPictures.get(this.key) ?? null;
  }

  setUploadedPicture(picture: Picture): void {
    uploadedPictures.set(this.key, picture);
    this.change();
  }

  /** The picture will be uploaded again. */
  resetUploadedPicture(): void {
    uploadedPictures.delete(this.key);
    this.change();
  }

  isUploadNeeded(length: number): boolean {
    const copy = this.getUploadedPicture();
    if (!copy) return this.isLocal();
    return this.initialPicture.isLocal() && isCopyTooSmall(copy.getDimension(), length);
  }

  /** The copy on the server when there is one, else the picture of the device. */
  getWrappedFile(): AnyPicture {
    return this.getUploadedPicture() ?? this.initialPicture;
  }

  /** True until there is a copy on the server. */
  isLocal(): boolean {
    return this.getWrappedFile().isLocal();
  }

  isPicture(): boolean {
    return true;
  }

  getFileSystem(): FileSystem {
    return HybridPicture.fileSystem;
  }

  getId(): string {
    return this.initialPicture.getId();
  }

  getName(): string {
    return this.initialPicture.getName();
  }

  getLastModified(): number {
    return this.initialPicture.getLastModified();
  }

  getExifDate(): number | null {
    return this.initialPicture.getExifDate();
  }

  getOrientation(): number {
    return this.initialPicture.getOrientation();
  }

  /** Of the file that was chosen. The copy on the server may be smaller. */
  getSize(): number {
    return this.initialPicture.getSize();
  }

  getMimeType(): string {
    return this.getWrappedFile().getMimeType();
  }

  /** As it was taken. The copy on the server may be smaller. */
  getDimension(): Dimension {
    return this.initialPicture.getDimension();
  }

  onProgress(): ListenerList<number> {
    return listOf(this, "onProgress");
  }

  /** From the device, which is quicker and needs no connection. */
  loadImage(size: number, priority?: number): PromiseLike<HTMLImageElement> {
    return this.initialPicture.loadImage(size, priority);
  }

  prepareForUpload(...task: Parameters<UploadablePicture["prepareForUpload"]>): void {
    (this.initialPicture as UploadablePicture).prepareForUpload(...task);
  }

  /** A stored copy tells the size of its file, by which the photo is known when it is chosen again. */
  toObject(): object {
    const copy = this.getUploadedPicture();
    if (!copy) return this.initialPicture.toObject();
    return { ...copy.toObject(), fileSize: this.getSize() };
  }
}

/** Of the copy on the server, once there is one. */
export function getCopyId(picture: AnyPicture): string {
  return (picture instanceof HybridPicture ? picture.getWrappedFile() : picture).getId();
}
