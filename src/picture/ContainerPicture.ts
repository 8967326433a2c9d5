/*
 * Builds a picture's address from a fixed relative path and a replaceable base URL, and reads the
 * bytes from there through `getFile`, on which image loading, `getBlob` and optimizing rely.
 * Optimizing puts a smaller file in front of the download for this object alone: neither the
 * record nor a clone carries it over. `update` asks whether the file still exists and announces
 * its deletion.
 */
import type { OptimizeOptions } from "@/imaging/workerFunctions";
import { fetch } from "@/zirca/fetch";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { DEFAULT_MIME_TYPE, type StoredPictureJSON } from "./AbstractPicture";
import { downloadFile } from "./downloadFile";
import { getEncoderType, loadImageOfFile } from "./images";
import { LocalPicture } from "./LocalPicture";
import { optimizeFile } from "./optimizeFile";
import { type PictureImageOptions, picture } from "./Picture";

export interface ContainerPictureJSON extends StoredPictureJSON {
  readonly relativePath: string;
  readonly baseUrl: string;
}

/** A file in the storage of the native container, which serves it under a base URL. */
@picture("container")
export class ContainerPicture extends LocalPicture {
  private optimizedFile: File | null = null;

  constructor(
    id: string,
    name: string,
    width: number,
    height: number,
    size: number,
    date: Date,
    mimeType: string,
    private readonly relativePath: string,
    private baseUrl: string,
    transform?: AffineTransform,
    private readonly localId = id,
  ) {
    super(id, name, width, height, size, date, mimeType, transform);
  }

  static fromJSON(json: ContainerPictureJSON): ContainerPicture {
    return new ContainerPicture(
      json.id,
      json.name,
      json.width,
      json.height,
      json.size,
      new Date(json.date),
      json.mimeType || DEFAULT_MIME_TYPE,
      json.relativePath,
      json.baseUrl,
      json.transform && ImmutableAffineTransform.fromJSON(json.transform),
      json.localId,
    );
  }

  toJSON(): ContainerPictureJSON {
    const { relativePath, baseUrl } = this;
    return { type: "container", ...this.toStoredJSON(), relativePath, baseUrl };
  }

  override getLocalId(): string {
    return this.localId;
  }

  getUrl(): string {
    // By the rules of URL resolution "a/b.jpg" under a base ending in "/store/" gives
    // "/store/a/b.jpg". Without the closing slash "store" would be replaced, and a `relativePath`
    // that is a full URL wins over the base.
    return new URL(this.relativePath, this.baseUrl).href;
  }

  /** The container's URL can differ from run to run. */
  setBaseUrl(baseUrl: string): void {
    this.baseUrl = baseUrl;
  }

  async update(): Promise<boolean> {
    try {
      // HEAD asks for the status without the body. An error status has to arrive here as an answer
      // with `ok` false: if it were thrown, the catch below would treat the file as still there.
      const { ok } = await fetch(this.getUrl(), { method: "HEAD", resolveErrors: true });
      if (ok) return false;
    } catch (error) {
      // Only an answer tells that the file is gone: a container out of reach may come back.
      console.warn(`Unable to check picture ${this.getName()}: ${error}`);
      return false;
    }
    this.onDelete.emit(this);
    return true;
  }

  loadImage(size: number, options: PictureImageOptions = {}): Promise<HTMLImageElement> {
    return loadImageOfFile(this, () => this.getFile(), size, getEncoderType(this), options, false);
  }

  async getFile(): Promise<File> {
    return this.optimizedFile ?? downloadFile(this.getUrl(), this.getName(), this.getName());
  }

  getBlob(): Promise<File> {
    return this.getFile();
  }

  override async optimize(options: OptimizeOptions): Promise<void> {
    if (this.getMimeType() !== DEFAULT_MIME_TYPE) {
      console.log(`Not optimizing image type '${this.getMimeType()}'`);
      return;
    }
    // The source is `getFile`, so a second call works on the result of the first and not on the
    // stored file.
    const optimized = await optimizeFile(() => this.getFile(), options);
    // Without a result the present file stays in use and no change is announced.
    if (!optimized) return;
    this.optimizedFile = optimized;
    this.onChange.emit(this);
  }

  clone(): ContainerPicture {
    // The sides are passed as stored, because the constructor works out the swap again from the
    // transform. For 400 by 300 with a quarter turn, passing the displayed 300 by 400 would make
    // the copy report 400 by 300.
    return new ContainerPicture(
      this.getId(),
      this.getName(),
      this.getWidth(true),
      this.getHeight(true),
      this.getFileSize(),
      this.getCreationDate(),
      this.getMimeType(),
      this.relativePath,
      this.baseUrl,
      this.getTransform(),
      this.localId,
    );
  }
}
