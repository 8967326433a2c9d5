import { UnsupportedOperationError } from "@/zirca/errors";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import { DEFAULT_MIME_TYPE } from "./AbstractPicture";
import { orientImage } from "./decoder/orientImage";
import { downloadFile } from "./downloadFile";
import { type Picture, type PictureImageOptions, type PictureJSON, picture } from "./Picture";
import { RemotePicture } from "./RemotePicture";
import { Thumbnails } from "./Thumbnails";

type ServerPicture = qem.io.Picture;

export interface QemPictureJSON extends PictureJSON {
  readonly picture: ReturnType<ServerPicture["toObject"]>;
  readonly localId?: string;
}

const DEFAULT_SIZES = [40, 80, 150, 640, 800, 1152];

/** A picture that was uploaded to the platform server. It never changes. */
@picture("qem")
export class QemPicture implements Picture {
  @signal readonly onChange!: Signal<Picture>;
  @signal readonly onDelete!: Signal<Picture>;
  @signal readonly onReplace!: Signal<Picture>;

  private readonly transform: ImmutableAffineTransform;

  constructor(
    private readonly picture: ServerPicture,
    private readonly localId = picture.getId(),
  ) {
    if (picture.isLocal()) {
      throw new UnsupportedOperationError("Local pictures are not supported");
    }
    const transform = ExifOrientation.toTransform(this.getOrientation(), picture.getDimension());
    this.transform = new ImmutableAffineTransform(transform);
  }

  static fromJSON({ picture, localId }: QemPictureJSON): QemPicture {
    return new QemPicture(qem.io.Picture.fromObject(picture), localId);
  }

  toJSON(): QemPictureJSON {
    return { type: "qem", picture: this.picture.toObject(), localId: this.localId };
  }

  getPicture(): ServerPicture {
    return this.picture;
  }

  getId(): string {
    return this.picture.getId();
  }

  getLocalId(): string {
    return this.localId;
  }

  getName(): string {
    return this.picture.getName();
  }

  getFileSize(): number {
    return this.picture.getSize();
  }

  getCreationDate(): Date {
    return new Date(this.picture.getExifDate() || this.picture.getLastModified());
  }

  getMimeType(): string {
    return this.picture.getMimeType() || DEFAULT_MIME_TYPE;
  }

  getWidth(untransformed = false): number {
    const size = this.picture.getDimension();
    return this.isSwapped(untransformed) ? size.getHeight() : size.getWidth();
  }

  getHeight(untransformed = false): number {
    const size = this.picture.getDimension();
    return this.isSwapped(untransformed) ? size.getWidth() : size.getHeight();
  }

  getTransform(): ImmutableAffineTransform {
    return this.transform;
  }

  getThumbnailSizes(): readonly number[] {
    const sizes = this.picture.getThumbnails()?.getSizes();
    return sizes?.length ? sizes : DEFAULT_SIZES;
  }

  getCacheId(untransformed = false): string {
    const id = `qem-picture:${this.getId()}`;
    return untransformed && !this.transform.isIdentity() ? `${id}:untransformed` : id;
  }

  async loadImage(
    size: number,
    { untransformed = false }: PictureImageOptions = {},
  ): Promise<HTMLImageElement> {
    const image = await this.picture.loadImage(size);
    return untransformed ? image : orientImage(image, this.getOrientation(), size);
  }

  async loadPreviewImage(): Promise<HTMLImageElement | null> {
    return null;
  }

  async update(): Promise<boolean> {
    return false;
  }

  replace(picture: Picture): void {
    this.onReplace.emit(picture);
  }

  /** The picture for those who know the server only by its URLs. */
  toRemotePicture(id: string, url: string, localId = this.localId): RemotePicture {
    const width = this.getWidth(true);
    const height = this.getHeight(true);
    const address = url || this.picture.getUrl();
    return new RemotePicture(
      id,
      this.getName(),
      address,
      width,
      height,
      this.getFileSize(),
      this.getCreationDate(),
      this.getMimeType(),
      new Thumbnails([{ size: Math.min(width, height), url: address }]),
      this.transform,
      localId,
    );
  }

  getFile(): Promise<File> {
    const url = this.picture.getUrl();
    return downloadFile(url, this.getName(), `from URL ${url}`);
  }

  getBlob(): Promise<File> {
    return this.getFile();
  }

  clone(deep = false): QemPicture {
    // The server picture's own copy would have a new URL, past the browser's cache.
    const copy = deep ? qem.io.Picture.fromObject(this.picture.toObject()) : this.picture;
    return new QemPicture(copy, this.localId);
  }

  private getOrientation(): ExifOrientation {
    return this.picture.getOrientation() || ExifOrientation.UNDEFINED;
  }

  private isSwapped(untransformed: boolean): boolean {
    return !untransformed && ExifOrientation.isSwap(this.getOrientation());
  }
}
