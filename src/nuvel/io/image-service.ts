import { CancelablePromise } from "../core/async/cancelable-promise";
import { Queue } from "../core/async/queue";
import { config } from "../core/config";
import { IllegalStateError, IOError } from "../core/errors";
import { Dimension } from "../core/geometry";
import { register } from "../core/registry";
import { toArrayBuffer, toImage } from "./blob";
import { ImageSignature } from "./damage-checks";
import { BlackImageError, DamagedPictureError, InconsistentCanvasError } from "./damage-errors";
import { getNumerator } from "./decode-jpeg";
import { FileNotFoundException } from "./errors";
import { decodeScanlines, isJpegDecoderAvailable } from "./jpeg-decoder";
import { removeExifOrientation } from "./metadata/exif-orientation";
import type { ImageMetaData } from "./metadata/image-metadata";
import { copyJpegMetadata, JpegMetaDataReader } from "./metadata/jpeg";
import { PngMetaDataReader, withoutPngExif } from "./metadata/png";
import { isDecodableSize } from "./pixel-limit";
import { reportDamagedFile } from "./refused-files";
import { createCanvas, readScanlines } from "./scanline-reader";

/** Up to here, encoding holds the page up for no more than a few milliseconds. */
const THUMBNAIL_PIXELS = 512 * 512;

export interface MetaDataReader {
  supports(mediaType: string): boolean;
  read(file: Blob): CancelablePromise<ImageMetaData>;
}

/** Turns picture files into images for the screen and into smaller files for the upload. */
export class ImageService {
  static {
    register(this, "nuvel.io.ImageService");
  }

  static readonly readers: MetaDataReader[] = [new JpegMetaDataReader(), new PngMetaDataReader()];
  static readonly removeExifOrientation = removeExifOrientation;

  private readonly queues = new Map<string, Queue>();
  /** One picture at a time: each takes its full size in memory. */
  private readonly decoderQueue = new Queue(1);

  /** As stored, whatever orientation the file tells: the application turns pictures itself. */
  static async loadImageFromBlobWithoutExifOrientation(blob: Blob): Promise<HTMLImageElement> {
    const buffer = await toArrayBuffer(blob).catch((cause) => {
      throw new IOError("Unable to load image from HTML5 file", cause);
    });
    const bytes = new Uint8Array(buffer);
    const changed = removeExifOrientation(bytes) ? [bytes] : withoutPngExif(bytes);
    return toImage(changed ? new Blob(changed, { type: blob.type }) : blob);
  }

  readMetaData(file: Blob, priority = 0): CancelablePromise<ImageMetaData> {
    return this.getQueue("readMetadata", 10).add(() => {
      const { readers } = ImageService;
      const reader = readers.find((candidate) => candidate.supports(file.type));
      if (!reader) {
        throw new IllegalStateError(
          `No reader implementation found for picture type: ${file.type}`,
        );
      }
      return reader.read(file).catch((error) => {
        // Many a PNG file is called .jpg, and the other way round.
        const other = readers.find((candidate) => candidate !== reader)!;
        return other.read(file).catch(() => Promise.reject(error));
      });
    }, priority);
  }

  /** The picture for the screen, at the given length of its longer side or as it is. */
  createImage(
    file: File,
    size?: number | null,
    quality?: number | null,
    priority = 0,
  ): CancelablePromise<HTMLImageElement> {
    return this.getQueue("createImage", 1).add(async () => {
      await this.checkSize(file);
      if (!size) {
        return ImageService.loadImageFromBlobWithoutExifOrientation(file);
      }
      if (isJpeg(file) && (await isJpegDecoderAvailable())) {
        const thumbnail = await this.createThumbnail(file, size, quality);
        if (thumbnail) {
          return thumbnail;
        }
      }
      const image = await ImageService.loadImageFromBlobWithoutExifOrientation(file);
      const full = new Dimension(image.naturalWidth, image.naturalHeight);
      const scaled = full.scale(Math.min(1, size / full.getMaximum())).round();
      const keepsPng =
        file.type === "image/png" && config.getBoolean("qem.pngSupport.enable", false);
      const type = keepsPng ? "image/png" : "image/jpeg";
      return this.resizeImage(image, Dimension.max(scaled, new Dimension(1, 1)), type, quality);
    }, priority);
  }

  /** A file whose header can't be read here is left to the decoders. */
  private async checkSize(file: File): Promise<void> {
    // Ahead of the headers of a large selection that is still coming in.
    const size = (await this.readMetaData(file, 1).catch(() => null))?.getDimension();
    if (size && !isDecodableSize(size.getWidth(), size.getHeight())) {
      const pixels = `${size.getWidth()} x ${size.getHeight()} pixels`;
      throw new IOError(`The picture '${file.name}' can't be used with ${pixels}`);
    }
  }

  /** Null when the decoder cannot read the file at all; the browser may know its kind of JPEG. */
  private async createThumbnail(
    file: File,
    size: number,
    quality?: number | null,
  ): Promise<HTMLImageElement | null> {
    for (const checks of [true, false]) {
      try {
        const blob = await this.resizeImageWithJpegDecoder(file, size, quality, checks, true);
        return await ImageService.loadImageFromBlobWithoutExifOrientation(blob);
      } catch (error) {
        if (error instanceof FileNotFoundException) {
          throw error;
        }
        if (!checks || !(error instanceof DamagedPictureError)) {
          console.warn("Creating thumbnail failed, leave it to the browser", error);
          break;
        }
        console.warn("Creating thumbnail failed, load without checks and proceed", error);
        this.showThumbnailLoadingWarningMessage(file);
      }
    }
    return null;
  }

  resizeImage(
    image: CanvasImageSource,
    size: Dimension,
    mediaType?: string | null,
    quality?: number | null,
    priority = 0,
  ): CancelablePromise<HTMLImageElement> {
    return this.getQueue("resizeImage", 1).add(async () => {
      const context = createCanvas(size.getWidth(), size.getHeight());
      if (mediaType === "image/jpeg") {
        context.fillStyle = "#fff";
        context.fillRect(0, 0, size.getWidth(), size.getHeight());
      }
      context.drawImage(image, 0, 0, size.getWidth(), size.getHeight());
      return toImage(await encode(context.canvas, mediaType, quality));
    }, priority);
  }

  /**
   * The file to upload: a smaller one where that is possible without touching the limit of pixels that
   * may be decoded, else the file itself.
   */
  resizeImageBlob(
    file: File,
    size: number,
    quality?: number | null,
    pixelLimit = Number.POSITIVE_INFINITY,
  ): CancelablePromise<Blob> {
    if (!isJpeg(file)) {
      return CancelablePromise.resolve<Blob>(file);
    }
    return this.readMetaData(file).then((metaData): Blob | CancelablePromise<Blob> => {
      const dimension = metaData.getDimension() ?? Dimension.EMPTY;
      const numerator = getNumerator(dimension.getMaximum(), size);
      const pixels = dimension
        .scale(numerator / 8)
        .floor()
        .getArea();
      if (numerator === 8 || pixels >= pixelLimit) {
        return file;
      }
      return this.resizeImageWithJpegDecoder(file, size, quality, true, false).catch((error) => {
        if (error === CancelablePromise.PROMISE_CANCELED) {
          throw error;
        }
        console.warn("Resizing failed, the file is used unchanged", error);
        return file;
      });
    });
  }

  /** A JPEG of the scaled picture with the metadata of the file. */
  resizeImageWithJpegDecoder(
    file: File,
    size: number,
    quality: number | null | undefined,
    checks: boolean,
    thumbnail: boolean,
  ): CancelablePromise<Blob> {
    return this.readImageWithJpegDecoder(file, size, quality, checks, thumbnail).then(
      async (decoded) => {
        const canvas = await this.scale(decoded, file, size, checks, thumbnail);
        const copy = thumbnail ? encode : encodeAtOnce;
        return copyJpegMetadata(file, await copy(canvas, "image/jpeg", quality));
      },
    );
  }

  private async scale(
    decoded: HTMLCanvasElement,
    file: File,
    size: number,
    checks: boolean,
    thumbnail: boolean,
  ): Promise<HTMLCanvasElement> {
    const target = new Dimension(decoded.width, decoded.height)
      .contain(size, size)
      .getSize()
      .ceil();
    const [width, height] = [target.getWidth(), target.getHeight()];
    const isLarger = decoded.width > width && decoded.height > height;
    const skips =
      !thumbnail && config.getBoolean("qem.upload.picture.resize.skipSecondResize", false);
    if (!isLarger || skips) {
      return decoded;
    }
    const context = createCanvas(width, height);
    // A canvas in Firefox leaves out pixels of what it draws smaller: texts would seem damaged.
    const options = { resizeWidth: width, resizeHeight: height, resizeQuality: "high" } as const;
    const source = thumbnail ? await createImageBitmap(decoded, options) : decoded;
    context.drawImage(source, 0, 0, width, height);
    if (source instanceof ImageBitmap) source.close();
    if (checks) {
      const after = new ImageSignature(context.getImageData(0, 0, width, height));
      if (after.isBlack()) {
        console.error("Image black after canvas resizing, skipping this step");
        throw logDamage(new BlackImageError(file.name), thumbnail);
      }
      const before = new ImageSignature(
        decoded.getContext("2d")!.getImageData(0, 0, decoded.width, decoded.height),
      );
      if (after.isDifferentFrom(before)) {
        console.error("Resized image different from original image, skipping this step");
        throw logDamage(new InconsistentCanvasError(file.name), thumbnail);
      }
    }
    return context.canvas;
  }

  /** Damage may come from the device and not from the file, so the first one found leads to a second try. */
  readImageWithJpegDecoder(
    file: File,
    size: number,
    /** Counts only where the picture is written again; callers pass their settings as one row. */
    quality: number | null | undefined,
    checks: boolean,
    thumbnail: boolean,
    isRetry = false,
  ): CancelablePromise<HTMLCanvasElement> {
    const bytes = toArrayBuffer(file).catch((cause) => {
      const text = `Unable to open file '${file.name}'. Maybe it was deleted?`;
      throw new FileNotFoundException(text, cause);
    });
    return CancelablePromise.fromPromise(bytes)
      .then((buffer) =>
        this.decoderQueue.add(() => decode(buffer, file.name, size, checks, thumbnail)),
      )
      .catch((error) => {
        if (!(error instanceof DamagedPictureError)) {
          throw error;
        }
        if (isRetry) {
          console.warn(error);
          throw logDamage(error, thumbnail);
        }
        console.warn(`${error}. Retrying.`);
        logDamage(error, thumbnail, "_RETRY");
        return this.readImageWithJpegDecoder(file, size, quality, checks, thumbnail, true);
      });
  }

  private showThumbnailLoadingWarningMessage(file: File): void {
    reportDamagedFile(file.name);
  }

  /** The limits are settings, which may arrive after this service. */
  private getQueue(name: string, limit: number): Queue {
    let queue = this.queues.get(name);
    if (!queue) {
      queue = new Queue(config.getInt(`nuvel.io.imageService.${name}QueueSize`, limit));
      this.queues.set(name, queue);
    }
    return queue;
  }
}

function isJpeg(file: Blob): boolean {
  return ImageService.readers[0].supports(file.type);
}

function decode(
  bytes: ArrayBuffer,
  fileName: string,
  size: number,
  checks: boolean,
  thumbnail: boolean,
): CancelablePromise<HTMLCanvasElement> {
  const isLogging = config.getBoolean("jpegDecoder.logging", false);
  const linesPerTimeSlice = config.getInt("jpegDecoder.scanLinesPerTimeSlice", 10);
  return CancelablePromise.fromPromise(decodeScanlines(bytes, size)).then((lines) => {
    const options = { fileName, checks, thumbnail, linesPerTimeSlice };
    const reading = readScanlines(lines, options);
    if (isLogging) {
      reading.then(
        () => console.log("Read %s at %d/8", fileName, lines.numerator),
        (error) =>
          error === CancelablePromise.PROMISE_CANCELED
            ? console.log("Reading of %s has been canceled", fileName)
            : console.log("Reading of %s failed: %o", fileName, error),
      );
    }
    return reading;
  });
}

function logDamage<E extends DamagedPictureError>(error: E, thumbnail: boolean, suffix = ""): E {
  const code = `VRX_RESIZE_BEFORE_UPLOAD_${error.code}${suffix}`;
  console.warn("%s (%s, %s)", code, error.getFileName(), thumbnail ? "thumbnail" : "upload");
  return error;
}

/**
 * Browsers put `toBlob` off until the page is idle, which it is not while photos come in or scroll by. In a window that
 * nobody looks at, an upload would wait for seven seconds at each photo.
 */
function encodeAtOnce(
  canvas: HTMLCanvasElement,
  mediaType?: string | null,
  quality?: number | null,
): Blob {
  return fromDataUrl(canvas.toDataURL(mediaType ?? undefined, quality ?? undefined));
}

async function encode(
  canvas: HTMLCanvasElement,
  mediaType?: string | null,
  quality?: number | null,
): Promise<Blob> {
  if (canvas.width * canvas.height <= THUMBNAIL_PIXELS) {
    return encodeAtOnce(canvas, mediaType, quality);
  }
  return new Promise((resolve, reject) => {
    canvas.toBlob(
      (blob) => (blob ? resolve(blob) : reject(new IOError("The canvas cannot be encoded"))),
      mediaType ?? undefined,
      quality ?? undefined,
    );
  });
}

function fromDataUrl(url: string): Blob {
  const [, type, data] = url.split(/^data:|;base64,/);
  if (!data) {
    throw new IOError("The canvas cannot be encoded");
  }
  return new Blob([Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0))], { type });
}

export const imageService = new ImageService();
