import type { NativeFileSystem } from "./file-system";

export type OnUploadProgress = (progress: nuvel.io.FileProgress) => void;

/** How a device picture stands in a saved project. */
export interface NativePictureRecord {
  readonly className: string;
  readonly id: string;
  readonly name: string;
  readonly mimeType: string;
  readonly size: number;
  readonly dimension: { readonly width: number; readonly height: number };
  readonly exifDate: number | null;
  readonly orientation: number;
  readonly lastModified: number;
}

type PictureClass = new (...args: ConstructorParameters<typeof NativePicture>) => NativePicture;

/** A picture that the container keeps and knows by its id. */
export abstract class NativePicture extends nuvel.Object implements nuvel.io.Picture {
  static {
    nuvel.register(this, "qem.native.NativePicture");
  }

  loaded = false;
  private readonly progress = new nuvel.ListenerList<number>(this, "onProgress");
  private readonly exifDate: number | null;
  private orientation: number;

  constructor(
    private readonly fileSystem: NativeFileSystem,
    private readonly id: string,
    private name: string,
    private readonly mimeType: string,
    private readonly size: number,
    private readonly dimension: nuvel.Dimension,
    exifDate: number | null | undefined,
    orientation: number | null | undefined,
    private readonly lastModified: number,
    protected readonly thumbnailUri: string | null = null,
  ) {
    super();
    this.exifDate = exifDate ?? null;
    this.orientation = orientation ?? nuvel.io.PictureOrientation.UNDEFINED;
  }

  /** Lets saved projects be read with pictures of this class. */
  static addKind(Kind: PictureClass, className: string, fileSystem: NativeFileSystem): void {
    nuvel.register(Kind, className);
    nuvel.io.Picture.kinds.push({
      accepts: (record) => (record as NativePictureRecord).className === className,
      fromObject(record) {
        const { id, name, mimeType, size, ...rest } = record as NativePictureRecord;
        const { exifDate, orientation, lastModified } = rest;
        const pixels = nuvel.Dimension.fromObject(rest.dimension);
        return new Kind(
          fileSystem,
          id,
          name,
          mimeType,
          size,
          pixels,
          exifDate,
          orientation,
          lastModified,
        );
      },
    });
  }

  protected abstract getClassName(): string;
  /** The URL of the pixels as they are stored, at that length of the longer side. */
  protected abstract getImageUrl(size: number): Promise<string>;
  /** Has the next upload send a copy with that length of the longer side. */
  protected abstract shrinkForUpload(size: number): Promise<unknown>;

  abstract upload(
    fields: nuvel.io.UploadParameters | null,
    onProgress: OnUploadProgress,
    unused?: unknown,
    url?: string | null,
  ): nuvel.CancelablePromise<unknown>;

  async loadImage(size: number): Promise<HTMLImageElement> {
    const image = new Image();
    image.crossOrigin = "anonymous";
    return nuvel.html.loadImage(image, await this.getImageUrl(size));
  }

  /** A photo may be gone, or lie only in the device's cloud. The container doesn't say which one it was. */
  prepareForUpload(size: number, onDone: () => void, onFailure: (error: unknown) => void): void {
    this.shrinkForUpload(size).then(
      () => onDone(),
      (cause) => {
        const text = nuvel.message("qem.native.unreadablePicture", this.name);
        onFailure(new nuvel.io.FileNotFoundException(text, cause));
      },
    );
  }

  /** A download knows neither the name nor, always, the orientation of its picture. */
  standFor(original: nuvel.io.Picture): this {
    this.name = original.getName();
    this.orientation = original.getOrientation();
    return this;
  }

  /** As the application gets it: ready to be paired with its copy on the server. */
  toHybrid(): qem.io.HybridPicture {
    this.loaded = true;
    return new qem.io.HybridPicture(this);
  }

  onProgress(): nuvel.ListenerList<number> {
    return this.progress;
  }

  isLocal(): boolean {
    return true;
  }

  isPicture(): boolean {
    return true;
  }

  getExifThumbnail(): null {
    return null;
  }

  getFileSystem(): NativeFileSystem {
    return this.fileSystem;
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getMimeType(): string {
    return this.mimeType;
  }

  getSize(): number {
    return this.size;
  }

  getDimension(): nuvel.Dimension {
    return this.dimension;
  }

  getExifDate(): number | null {
    return this.exifDate;
  }

  getOrientation(): number {
    return this.orientation;
  }

  getLastModified(): number {
    return this.lastModified;
  }

  equals(other: unknown): boolean {
    return (
      other instanceof NativePicture &&
      this.id === other.id &&
      this.name === other.name &&
      this.mimeType === other.mimeType &&
      this.size === other.size &&
      this.dimension.equals(other.dimension) &&
      this.exifDate === other.exifDate &&
      this.orientation === other.orientation &&
      this.lastModified === other.lastModified &&
      this.thumbnailUri === other.thumbnailUri
    );
  }

  toObject(): NativePictureRecord {
    const { id, name, mimeType, size, exifDate, orientation, lastModified } = this;
    const [className, dimension] = [this.getClassName(), this.dimension.toObject()];
    return { className, id, name, mimeType, size, dimension, exifDate, orientation, lastModified };
  }
}
