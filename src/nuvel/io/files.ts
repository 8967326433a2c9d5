import { IllegalArgumentError, UnsupportedOperationError } from "../core/errors";
import { Dimension, type DimensionRecord } from "../core/geometry";
import { loadImage } from "../core/html";
import { type ListenerList, listOf } from "../core/listener-list";
import { NuvelObject } from "../core/object";
import { register } from "../core/registry";
import { naturalSort } from "../core/text/string";
import { PictureOrientation } from "./metadata/image-metadata";
import { type UploadManager, uploadManager } from "./upload-manager";

/** Bytes of one file. */
export interface FileProgress {
  readonly uploaded: number;
  readonly total: number;
}

export type UploadParameters = Readonly<Record<string, string>>;

/** Uploads the files that it handed out. */
export interface FileSystem {
  upload(
    file: NuvelFile,
    parameters: UploadParameters,
    onProgress: (progress: FileProgress) => void,
    url?: string,
  ): PromiseLike<unknown>;
}

/** What every file that the user selected offers, wherever it lies. */
export interface NuvelFile {
  getId(): string;
  getName(): string;
  /** Bytes. */
  getSize(): number;
  /** Milliseconds. */
  getLastModified(): number;
  getFileSystem(): FileSystem;
  isPicture(): boolean;
  /** Triggered with the number of bytes uploaded. */
  onProgress(): ListenerList<number>;
}

export interface Picture extends NuvelFile {
  /** The stored pixels, before the orientation turns them. */
  getDimension(): Dimension;
  getOrientation(): number;
  /** Milliseconds. */
  getExifDate(): number | null;
  getMimeType(): string;
  /** Whether the picture is still on the device. */
  isLocal(): boolean;
  /** At the given length of the longer side, or larger. */
  loadImage(size: number, priority?: number): PromiseLike<HTMLImageElement>;
  toObject(): object;
}

/** Orders and uploads files of any kind. Published as `nuvel.io.File`. */
export const NuvelFile = {
  /** One upload after another through the manager that all screens share. */
  upload: (...args: Parameters<UploadManager["upload"]>) => uploadManager.upload(...args),

  compareNaturalName: (a: NuvelFile, b: NuvelFile) => naturalSort(a.getName(), b.getName()),
  compareLastModified: (a: NuvelFile, b: NuvelFile) => a.getLastModified() - b.getLastModified(),
  compareSize: (a: NuvelFile, b: NuvelFile) => a.getSize() - b.getSize(),
};

/** Reads the stored form of one class of pictures. */
export interface PictureKind {
  accepts(record: object): boolean;
  fromObject(record: object): Picture;
}

export const Picture = {
  /** Every class of pictures adds itself. */
  kinds: [] as PictureKind[],

  fromObject(record: object): Picture {
    const kind = Picture.kinds.find((candidate) => candidate.accepts(record));
    if (!kind) {
      throw new IllegalArgumentError(`Not the record of a picture: ${JSON.stringify(record)}`);
    }
    return kind.fromObject(record);
  },

  /** Pictures without a date come first. */
  compareExifDate: (a: Picture, b: Picture) => (a.getExifDate() ?? 0) - (b.getExifDate() ?? 0),
  compareDimension: (a: Picture, b: Picture) =>
    a.getDimension().getArea() - b.getDimension().getArea(),
};

interface UrlPictureRecord {
  readonly className: typeof URL_PICTURE;
  readonly url: string;
  readonly dimension: DimensionRecord;
  readonly mimeType: string;
}

const URL_PICTURE = "nuvel.io.URLPicture";

/** A picture that is shown from a URL and never uploaded. */
export class URLPicture extends NuvelObject implements Picture {
  static {
    register(this, URL_PICTURE);
    Picture.kinds.push({
      accepts: (record) => (record as UrlPictureRecord).className === URL_PICTURE,
      fromObject(record) {
        const { url, dimension, mimeType } = record as UrlPictureRecord;
        return new URLPicture(url, Dimension.fromObject(dimension), mimeType);
      },
    });
  }

  constructor(
    private readonly url: string,
    private readonly dimension: Dimension,
    private readonly mimeType = "image/jpeg",
  ) {
    super();
  }

  getUrl(): string {
    return this.url;
  }

  getId(): string {
    return this.url;
  }

  getName(): string {
    return this.url.slice(this.url.lastIndexOf("/") + 1);
  }

  getSize(): number {
    return 0;
  }

  getLastModified(): number {
    return 0;
  }

  getFileSystem(): never {
    throw new UnsupportedOperationError("A picture from an address has no file system");
  }

  isPicture(): boolean {
    return true;
  }

  isLocal(): boolean {
    return false;
  }

  onProgress(): ListenerList<number> {
    return listOf(this, "onProgress");
  }

  getDimension(): Dimension {
    return this.dimension;
  }

  getOrientation(): number {
    return PictureOrientation.UNDEFINED;
  }

  getExifDate(): null {
    return null;
  }

  getMimeType(): string {
    return this.mimeType;
  }

  loadImage(): Promise<HTMLImageElement> {
    return loadImage(new Image(), this.url);
  }

  toObject(): UrlPictureRecord {
    const { url, mimeType } = this;
    return { className: URL_PICTURE, url, dimension: this.dimension.toObject(), mimeType };
  }
}
