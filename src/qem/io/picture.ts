import { IllegalArgumentError, IllegalStateError } from "@/nuvel/core/errors";
import { Dimension } from "@/nuvel/core/geometry";
import { loadImage } from "@/nuvel/core/html";
import { type ThumbnailRecord, Thumbnails } from "@/nuvel/core/images/thumbnails";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import { Picture as AnyPicture, type FileSystem } from "@/nuvel/io/files";
import { deproxifyUrl, getBaseUrl, getThumbnailSize, proxifyUrl } from "../core/urls";
import { PictureLocation, type ServerPictureRecord } from "../records/pictures";
import { PictureTransformations } from "./transformations";

export type PictureRecord = Omit<ServerPictureRecord, "lastModified" | "thumbnails"> & {
  readonly lastModified?: number;
  readonly thumbnails?: readonly ThumbnailRecord[] | null;
};

const CLASS_NAME = "qem.io.Picture";

interface PictureJson extends Omit<PictureRecord, "logicalSize" | "transformations"> {
  readonly jsonClassName: typeof CLASS_NAME;
  readonly physicalSize: PictureRecord["logicalSize"];
  readonly width: number;
  readonly height: number;
  readonly transformations: PictureRecord["transformations"] | null;
}

/** A picture on the platform server, or at the URL of another online store. */
export class Picture extends NuvelObject implements AnyPicture {
  static {
    register(this, CLASS_NAME);
    AnyPicture.kinds.push({
      accepts: (record) => "location" in record && "url" in record,
      fromObject: (record) => Picture.fromObject(record as PictureRecord),
    });
  }

  static readonly LOCATION_SERVER = PictureLocation.SERVER;
  static readonly LOCATION_REMOTE = PictureLocation.REMOTE;

  private readonly id: string;
  private readonly fileSize: number;
  private readonly lastModified: number | undefined;
  private readonly url: string;
  private readonly exifDate: number | undefined;
  private readonly orientation: number;
  private readonly transformations: PictureTransformations;
  private readonly groupId: string | undefined;
  private readonly recommended: true | undefined;

  constructor(
    id: string | number,
    private readonly location: ServerPictureRecord["location"],
    private readonly title: string,
    fileSize: number,
    lastModified: number | null | undefined,
    logicalSize: Dimension,
    private readonly mimeType: string,
    url: string,
    exifDate?: number | null,
    orientation?: number | null,
    transformations?: PictureTransformations | null,
    groupId?: string | null,
    recommended?: boolean | null,
    private readonly thumbnails: Thumbnails | null = null,
    private readonly fileSystem: FileSystem | null = null,
  ) {
    super();
    requireValue("id", id === "" ? null : id);
    requireValue("location", location);
    requireValue("title", title);
    requireValue("logicalSize", logicalSize);
    requireValue("url", url);
    requireValue("mimeType", mimeType);
    this.id = String(id);
    this.fileSize = Number(fileSize);
    this.lastModified = Number(lastModified) || undefined;
    this.url = location === PictureLocation.SERVER ? toCurrentServer(url) : url;
    this.exifDate = Number(exifDate) || undefined;
    this.orientation = orientation || 0;
    this.groupId = groupId ?? undefined;
    this.recommended = recommended || undefined;
    this.transformations = transformations ?? new PictureTransformations("", logicalSize);
    this.transformations.onChanged().add(this.change, this);
  }

  getId(): string {
    return this.id;
  }

  getLocation(): ServerPictureRecord["location"] {
    return this.location;
  }

  getName(): string {
    return this.title;
  }

  getUrl(): string {
    return this.url;
  }

  /** Stored pixels after the server's operations; the orientation turns them further. */
  getLogicalSize(): Dimension {
    return this.transformations.getLogicalSize();
  }

  getDimension(): Dimension {
    return this.getLogicalSize();
  }

  getSize(): number {
    return this.fileSize;
  }

  getMimeType(): string {
    return this.mimeType;
  }

  getLastModified(): number {
    return this.lastModified ?? 0;
  }

  getExifDate(): number | null {
    return this.exifDate ?? null;
  }

  getOrientation(): number {
    return this.orientation;
  }

  getTransformations(): PictureTransformations {
    return this.transformations;
  }

  getThumbnails(): Thumbnails | null {
    return this.thumbnails;
  }

  getFileSystem(): FileSystem {
    if (!this.fileSystem) {
      throw new IllegalStateError(`The picture ${this.id} belongs to no file system`);
    }
    return this.fileSystem;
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

  /** Where the picture lies at that size; a size left out stays a place to fill in. */
  getAbsoluteUrl(width?: number | null, height: number | null | undefined = width): string {
    const thumbnail = width && height && this.thumbnails?.getUrl(width, height);
    if (thumbnail) return thumbnail;
    if (this.location === PictureLocation.REMOTE) return this.url;

    // The server expects each character above 255 as "%u" and its code, as this old function writes it.
    const operations = escape(this.transformations.getImageOperation());
    const size = `${toSizeText(width, "%WIDTH%")}x${toSizeText(height, "%HEIGHT%")}`;
    if (this.url.includes("/qem/picture/")) {
      return `${this.url}?size=${size}${operations && `&transformations=${operations}`}`;
    }
    return `${this.url}/${size}${operations && `@${operations}`}`;
  }

  async loadImage(size: number): Promise<HTMLImageElement> {
    const url = this.getAbsoluteUrl(getThumbnailSize(size));
    const image = new Image();
    // A canvas with a picture of another origin can't be read without it.
    image.crossOrigin = this.location === PictureLocation.SERVER ? "use-credentials" : "anonymous";
    try {
      return await loadImage(image, url);
    } catch (error) {
      if (this.location === PictureLocation.SERVER) throw error;
      // Not every store lets others read its pictures; all of them show them.
      return loadImage(new Image(), url);
    }
  }

  /** Titles, orientations and thumbnails don't count. */
  equals(other: unknown): boolean {
    return (
      other instanceof Picture &&
      this.id === other.id &&
      this.location === other.location &&
      this.getLogicalSize().equals(other.getLogicalSize()) &&
      this.fileSize === other.fileSize &&
      this.lastModified === other.lastModified &&
      this.url === other.url &&
      this.mimeType === other.mimeType &&
      this.exifDate === other.exifDate &&
      this.groupId === other.groupId &&
      this.recommended === other.recommended &&
      this.transformations.equals(other.transformations)
    );
  }

  /** Modified now, so that caches on the way don't take the copy for the original. */
  clone(): Picture {
    const now = Date.now();
    const ending = `/${this.lastModified}`;
    const hasEnding = this.location === PictureLocation.SERVER && this.url.endsWith(ending);
    return new Picture(
      this.id,
      this.location,
      this.title,
      this.fileSize,
      now,
      this.getLogicalSize(),
      this.mimeType,
      hasEnding ? `${this.url.slice(0, -ending.length)}/${now}` : this.url,
      this.exifDate,
      this.orientation,
      this.transformations.clone(),
      this.groupId,
      this.recommended,
      this.thumbnails,
    );
  }

  toObject(): PictureRecord {
    const { id, location, title, fileSize, lastModified, mimeType, exifDate, orientation } = this;
    return {
      id,
      location,
      title,
      fileSize,
      lastModified,
      logicalSize: this.getLogicalSize().toObject(),
      mimeType,
      url: deproxifyUrl(this.url),
      exifDate,
      transformations: this.transformations.toObject(),
      groupId: this.groupId,
      recommended: this.recommended,
      thumbnails: this.thumbnails?.toObject() ?? null,
      ...(orientation > 0 && { orientation }),
    };
  }

  static fromObject(record: PictureRecord): Picture {
    if (record.location == null) {
      throw new IllegalArgumentError("Data does not describe a valid QEM picture");
    }
    const { transformations, thumbnails } = record;
    return new Picture(
      record.id,
      record.location,
      record.title,
      record.fileSize,
      record.lastModified,
      Dimension.fromObject(record.logicalSize),
      record.mimeType,
      proxifyUrl(record.url),
      record.exifDate,
      record.orientation,
      transformations && PictureTransformations.fromObject(transformations),
      record.groupId,
      record.recommended,
      thumbnails && Thumbnails.fromObject(thumbnails),
    );
  }

  toJSON(): PictureJson {
    const { id, location, title, fileSize, lastModified, mimeType, url, exifDate } = this;
    return {
      jsonClassName: CLASS_NAME,
      id,
      location,
      title,
      fileSize,
      lastModified,
      physicalSize: this.transformations.getPhysicalSize().toObject(),
      ...this.getLogicalSize().toObject(),
      mimeType,
      url,
      exifDate,
      transformations: this.transformations.toJSON(),
      groupId: this.groupId,
      recommended: this.recommended,
      thumbnails: this.thumbnails?.toObject() ?? null,
    };
  }

  static fromJSON(json: PictureJson): Picture {
    const { transformations, thumbnails } = json;
    return new Picture(
      json.id,
      json.location,
      json.title,
      json.fileSize,
      json.lastModified,
      new Dimension(json.width, json.height),
      json.mimeType,
      json.url,
      json.exifDate,
      json.orientation,
      transformations && PictureTransformations.fromJSON(transformations),
      json.groupId,
      json.recommended,
      thumbnails && Thumbnails.fromObject(thumbnails),
    );
  }
}

function requireValue(name: string, value: unknown): void {
  if (value === null || value === undefined) {
    throw new IllegalArgumentError(`${name} must be set`);
  }
}

/** Stored pictures may name a server under an earlier URL, with a release or an interface version in it. */
function toCurrentServer(url: string): string {
  const baseUrl = getBaseUrl();
  const directBaseUrl = deproxifyUrl(baseUrl);
  const directUrl = deproxifyUrl(url);
  const host = /^https?:\/\/[^/]+\//.exec(directUrl)?.[0];
  // A server may lie below a path, which then belongs to its URL.
  const root = directBaseUrl && directUrl.startsWith(directBaseUrl) ? directBaseUrl : host;
  if (!root) return proxifyUrl(directUrl);
  const path = directUrl.slice(root.length).replace(/^(\d{8}\/)?(v\d+\/)?/, "");
  return proxifyUrl(baseUrl + path);
}

function toSizeText(size: number | null | undefined, placeholder: string): string {
  return size ? String(Math.round(size)) : placeholder;
}
