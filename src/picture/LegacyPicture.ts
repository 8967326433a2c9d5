import type { CachedImage } from "@/imagecache/CachedImage";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { type CompressProgress, DEFAULT_ATTEMPTS } from "@/imaging/compress/compressJPEG";
import type { OptimizeOptions } from "@/imaging/workerFunctions";
import { CancelToken } from "@/zirca/async";
import { Config } from "@/zirca/Config";
import { resolveResizeOptions } from "@/zirca/graphics";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { toCancelablePromise } from "./cancelablePromises";
import { getSource, HybridPicture } from "./HybridPicture";
import { LegacyFileSystem } from "./LegacyFileSystem";
import { LocalPicture } from "./LocalPicture";
import { isUploadablePicture, type Picture, type PictureJSON } from "./Picture";
import { PictureImageLoader } from "./PictureImageLoader";
import { PictureUploadError } from "./PictureUploadError";
import { QemPicture } from "./QemPicture";

/** Bytes of one file. */
export interface UploadProgress {
  readonly uploaded: number;
  readonly total: number;
}

/** What the upload limits count as a megapixel. */
const MEGAPIXEL = 1024 * 1024;

const config = new Config("picture");

/** A picture as the older platform library knows pictures, so that it can reserve and upload it. */
export class LegacyPicture extends nuvel.Object implements nuvel.io.Picture {
  private readonly orientation: ExifOrientation;
  private readonly changed = new nuvel.ListenerList<unknown>();
  private readonly progress = new nuvel.ListenerList<number>();
  /** The smaller copy that the next upload sends. */
  private optimizedPicture: LocalPicture | null = null;
  /** Gives size and images, and what goes up. */
  private readonly source: Picture;

  constructor(private readonly picture: Picture) {
    super();
    this.source = getSource(picture);
    this.orientation = ExifOrientation.fromTransform(this.source.getTransform());
  }

  /** Triggered by the upload manager, with the bytes that are sent. */
  onProgress(): nuvel.ListenerList<number> {
    return this.progress;
  }

  getId(): string {
    return this.picture.getId();
  }

  getName(): string {
    return this.picture.getName();
  }

  /** In milliseconds. */
  getLastModified(): number {
    return this.picture.getCreationDate().getTime();
  }

  /** In bytes. */
  getSize(): number {
    return this.picture.getFileSize();
  }

  /** True until there is a copy on the server. */
  isLocal(): boolean {
    return isUploadablePicture(this.picture);
  }

  isOnDevice(): boolean {
    return isUploadablePicture(this.source);
  }

  /** False while the server has a copy that is large enough for a place of `length` pixels on the longer side. */
  isUploadNeeded(length: number): boolean {
    if (this.isLocal() || !this.isOnDevice()) return this.isLocal();
    // No upload has more pixels than its limits allow.
    const next = resolveResizeOptions(getOptimizeOptions(length), getStoredSize(this.source));
    const copySize = getStoredSize(this.picture);
    return qem.io.isCopyTooSmall(toOlderDimension(copySize), next.max());
  }

  isPicture(): boolean {
    return true;
  }

  getFileSystem(): LegacyFileSystem {
    return LegacyFileSystem.getInstance();
  }

  override onChanged(): nuvel.ListenerList<unknown> {
    return this.changed;
  }

  /** As stored, before the orientation. */
  getDimension(): nuvel.Dimension {
    return toOlderDimension(getStoredSize(this.source));
  }

  getOrientation(): number {
    return this.orientation;
  }

  /** In milliseconds. */
  getExifDate(): number {
    return this.getLastModified();
  }

  getMimeType(): string {
    return this.picture.getMimeType();
  }

  getExifThumbnail(): null {
    return null;
  }

  toObject(): PictureJSON {
    return this.picture.toJSON();
  }

  /** As stored, before the orientation. */
  loadImage(size: number, _prioritized?: unknown): nuvel.CancelablePromise<HTMLImageElement> {
    const { token, cancel } = CancelToken.source();
    const loading = this.picture.loadImage(size, { untransformed: true, cancelToken: token });
    return toCancelablePromise(loading, token, cancel);
  }

  loadCachedImage(size: number): CachedImage {
    const cache = GlobalImageCache.getInstance();
    return PictureImageLoader.getInstance().loadImage(this.picture, size, cache);
  }

  /** The server's copy takes the picture's place in all designs; images still come from the device. */
  replace(serverPicture: qem.io.Picture): void {
    const { picture, source } = this;
    const uploaded = new QemPicture(serverPicture, source.getId());
    picture.replace(new HybridPicture(source, uploaded));
  }

  /** The file is gone: from now on the server's copy is shown, printed, and judged. */
  dropSource(): void {
    const { picture } = this;
    if (picture instanceof HybridPicture) picture.replace(picture.getRemotePicture());
  }

  /** Makes a copy that is as large as the picture's place in print needs it, `size` pixels long. */
  prepareForUpload(
    size: number,
    success: () => void,
    error: (reason: unknown) => void,
    onProgress?: (share: number) => void,
  ): void {
    this.optimizedPicture = null;
    const { source } = this;
    if (!config.getBoolean("upload.optimize", true) || !(source instanceof LocalPicture)) {
      success();
      return;
    }
    const copy = source.clone(true) as LocalPicture;
    this.optimizedPicture = copy;
    const options = {
      ...getOptimizeOptions(size),
      onProgress: ({ attemptsLeft }: CompressProgress) =>
        onProgress?.(1 - attemptsLeft / DEFAULT_ATTEMPTS),
    };
    copy.optimize(options).then(success, error);
  }

  upload(
    params: Readonly<Record<string, string>> = {},
    progress?: ((progress: UploadProgress) => void) | null,
    _reupload?: unknown,
    uploadUrl?: string | null,
  ): nuvel.CancelablePromise<void> {
    const { token, cancel } = CancelToken.source();
    return toCancelablePromise(this.send(params, progress, uploadUrl), token, cancel);
  }

  private async send(
    params: Readonly<Record<string, string>>,
    progress?: ((progress: UploadProgress) => void) | null,
    uploadUrl?: string | null,
  ): Promise<void> {
    const { optimizedPicture } = this;
    const picture: Picture = optimizedPicture ?? this.source;
    if (!isUploadablePicture(picture)) return;

    const url = uploadUrl || qem.getAbsoluteUrl("qem/upload");
    try {
      await picture.upload(url, params, (_, uploaded, total) => progress?.({ uploaded, total }));
    } catch (error) {
      throw explainFailure(picture.getName(), error);
    }
    // Not before: a failed upload is tried again, and must then send the same bytes.
    if (this.optimizedPicture === optimizedPicture) this.optimizedPicture = null;
  }
}

/** Turns a failed transfer into an error of the older library, whose screens tell the user what it means. */
function explainFailure(name: string, error: unknown): nuvel.Exception {
  if (!(error instanceof PictureUploadError)) {
    // Before the transfer, only reading the file can fail.
    return new nuvel.io.FileNotFoundException(nuvel.message("nuvel.io.missingFile", name), error);
  }
  return error.status === 0
    ? new nuvel.io.UploadError(error.message, error)
    : nuvel.io.UploadError.fromResponse(name, error.status, error.answer);
}

function getStoredSize(picture: Picture): Dimension {
  return new Dimension(picture.getWidth(true), picture.getHeight(true));
}

export function toOlderDimension(size: DimensionLike): nuvel.Dimension {
  return new nuvel.Dimension(size.getWidth(), size.getHeight());
}

function getOptimizeOptions(size: number): OptimizeOptions {
  const quality = config.getNumber("upload.optimize.compressionQuality", 0);
  return {
    resizeQuality: "high",
    resizeArea: config.getNumber("upload.optimize.maxMegapixels", 50) * MEGAPIXEL,
    ...(quality > 0 && { compressionQuality: quality / 100 }),
    ...(config.getBoolean("upload.optimize.resizeToPrintResolution", true) && {
      resizeWidth: size,
      resizeHeight: size,
    }),
  };
}
