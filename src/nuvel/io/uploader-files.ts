import { CancelablePromise } from "../core/async/cancelable-promise";
import { config } from "../core/config";
import { CRC32 } from "../core/crc32";
import { IOError } from "../core/errors";
import { Dimension } from "../core/geometry";
import { type ListenerList, listOf } from "../core/listener-list";
import { clamp } from "../core/math";
import { NuvelObject } from "../core/object";
import { register } from "../core/registry";
import { UUID } from "../core/uuid";
import { lostFiles, toArrayBuffer } from "./blob";
import type { FileSystem, NuvelFile, Picture } from "./files";
import { imageService } from "./image-service";
import { type ImageMetaData, PictureOrientation } from "./metadata/image-metadata";

/** Bytes that are read and summed up before other work gets its turn. */
const SLICE = 1 << 20;

/** A file that the user selected in the browser. */
export class UploaderFile extends NuvelObject implements NuvelFile {
  static {
    register(this, "nuvel.io.UploaderFile");
  }

  private readonly id = UUID.randomUUID();

  constructor(
    protected file: File,
    private readonly fileSystem: FileSystem,
  ) {
    super();
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.file.name;
  }

  getSize(): number {
    return this.file.size;
  }

  getLastModified(): number {
    return this.file.lastModified;
  }

  getMimeType(): string {
    return this.file.type;
  }

  getFileSystem(): FileSystem {
    return this.fileSystem;
  }

  isPicture(): boolean {
    return false;
  }

  isLocal(): boolean {
    return true;
  }

  /** What is sent to the server. */
  getUploadData(): Blob {
    return this.file;
  }

  onProgress(): ListenerList<number> {
    return listOf(this, "onProgress");
  }

  /** The checksum of what is sent, in 8 hexadecimal digits. */
  getCRC32(data = this.getUploadData()): CancelablePromise<string> {
    return new CancelablePromise((resolve, reject) => {
      let confirmCancel: (() => void) | null = null;
      const read = async () => {
        const crc = new CRC32();
        for (let start = 0; start < data.size; start += SLICE) {
          crc.updateArrayBuffer(await toArrayBuffer(data, start, SLICE));
          if (confirmCancel) {
            confirmCancel();
            return;
          }
        }
        const checksum = crc.getChecksum().toString(16).padStart(8, "0");
        resolve(data.size > 0 ? checksum : "NOCHECK");
      };
      read().catch((cause) =>
        reject(new IOError(`Unable to read file checksum from file ${this.getName()}`, cause)),
      );
      return (confirm) => {
        confirmCancel = confirm;
      };
    });
  }

  /** Whether the file can still be read: the user may have moved or deleted it. */
  async exists(): Promise<boolean> {
    try {
      await toArrayBuffer(this.file, 0, 1);
      return true;
    } catch {
      return false;
    }
  }

  /** Reads the file from where the user has chosen it again. Returns whether it had been lost. */
  follow(chosenAgain: UploaderFile): boolean {
    const wasLost = lostFiles.has(this.file);
    this.file = chosenAgain.file;
    return wasLost;
  }
}

/** Such a file when it is a picture: it knows its metadata and can be shrunk before it is sent. */
export class UploaderPicture extends UploaderFile implements Picture {
  static {
    register(this, "nuvel.io.UploaderPicture");
  }

  private metaData: ImageMetaData | null = null;
  /** Only the latest preparation counts. */
  private preparationCount = 0;
  private resized: { readonly data: Blob; readonly size: number } | null = null;

  override isPicture(): boolean {
    return true;
  }

  override getUploadData(): Blob {
    return this.resized?.data ?? this.file;
  }

  isResized(): boolean {
    return this.resized !== null;
  }

  /** Another program may have turned the photo by its metadata alone. */
  override follow(chosenAgain: UploaderPicture): boolean {
    this.metaData = chosenAgain.metaData;
    return super.follow(chosenAgain);
  }

  /** Frees the smaller file: hundreds of them would fill the memory. */
  dropResized(): void {
    this.resized = null;
  }

  loadMetaData(): CancelablePromise<this> {
    if (this.metaData) {
      return CancelablePromise.resolve(this) as CancelablePromise<this>;
    }
    return imageService.readMetaData(this.file).then((metaData) => {
      this.metaData = metaData;
      return this;
    });
  }

  getDimension(): Dimension {
    return this.metaData?.getDimension() ?? Dimension.EMPTY;
  }

  getOrientation(): number {
    return this.metaData?.getOrientation() ?? PictureOrientation.UNDEFINED;
  }

  getExifDate(): number | null {
    return this.metaData?.getCreationDate() ?? null;
  }

  getExifThumbnail(): HTMLImageElement | null {
    return this.metaData?.getThumbnail() ?? null;
  }

  loadImage(size: number, priority = 0): CancelablePromise<HTMLImageElement> {
    const quality = config.getOptFloat("nuvel.io.jpegQuality");
    return imageService.createImage(this.file, size, quality, priority);
  }

  /** Makes the smaller file that is sent in place of this one. */
  prepareForUpload(size: number, onDone: () => void, onFailure: (error: unknown) => void): void {
    const preparation = ++this.preparationCount;
    this.resized = null;
    const quality = config.getFloat("qem.upload.picture.resize.jpegQuality", 95);
    const megapixels = config.getFloat("qem.upload.picture.resize.maxLoadPixels", 50);
    imageService
      .resizeImageBlob(
        this.file,
        size,
        clamp(quality, 0, 100) / 100,
        Math.max(0, megapixels) * 1_000_000,
      )
      .done((data) => {
        if (preparation === this.preparationCount) {
          this.resized = data === this.file ? null : { data, size };
        }
        onDone();
      }, onFailure);
  }

  toObject(): object {
    return {
      className: "nuvel.io.UploaderPicture",
      id: this.getId(),
      name: this.getName(),
      size: this.getSize(),
      mimeType: this.getMimeType(),
      dimension: this.getDimension().toObject(),
      orientation: this.getOrientation(),
    };
  }
}
