import type { CancelToken } from "../async";
import { encodeBase64 } from "../base64";
import { UnsupportedOperationError } from "../errors";
import { readFileAsArrayBuffer, readFileAsDataURL } from "../file";
import { Dimension } from "../math/Dimension";
import { isSameOrigin, URI } from "../URI";
import { encodeCanvas, encodeToURL, encodeToURLAside } from "./canvases";
import {
  hasImageBitmapExifOrientationCorrection,
  hasImageBitmapOptionsParam,
  hasImageExifOrientationCorrection,
} from "./decoderProbes";
import { withoutExifOrientation } from "./exifOrientationRemoval";
import {
  hasBlob,
  hasImageBitmap,
  type ImageBitmapLike,
  type ImageSource,
  isBlob,
  isCanvas,
  isCanvasImageSource,
  isImage,
  isImageBitmap,
  isImageData,
} from "./graphicsDetection";
import { createEmptyImage, loadImageFromURI, startImage, waitForImage } from "./imageElements";
import { type ImageOptions, resolveResizeOptions } from "./imageOptions";

/** An encoded image: a view of its bytes, a raw buffer or a list of byte values. */
export type EncodedBytes = ArrayBufferView | ArrayBuffer | readonly number[];

/**
 * An image element whose loading has started, but is not awaited; encoded bytes are read first.
 * Without a source, an empty image.
 */
export function createImage(
  source: Blob | EncodedBytes,
  options?: ImageOptions,
): Promise<HTMLImageElement>;
export function createImage(
  source?: string | URI | ImageData | ImageSource | ImageOptions | null,
  options?: ImageOptions,
): HTMLImageElement;
export function createImage(
  source?: unknown,
  options?: ImageOptions,
): HTMLImageElement | Promise<HTMLImageElement> {
  if (!source) return createEmptyImage();
  if (typeof source === "string" || source instanceof URI) return startImage(source, options);
  if (isBlob(source)) return readFileAsDataURL(source, options).then((url) => startImage(url));
  if (isBytes(source)) {
    const encoded = wrapBytes(source);
    return isBlob(encoded) ? createImage(encoded, options) : Promise.resolve(startImage(encoded));
  }
  if (isImageData(source) || isCanvasImageSource(source)) {
    return startImage(encodeToURL(source, options));
  }
  return createEmptyImage(source as ImageOptions);
}

/**
 * Completes with a loaded image that is not empty. Encoded bytes are shown as they are stored,
 * whatever their EXIF orientation says.
 */
export function loadImage(
  source: string | URI | Blob | EncodedBytes | ImageData | ImageSource,
  options?: ImageOptions,
): Promise<HTMLImageElement> {
  if (typeof source === "string" || source instanceof URI) return loadImageFromURI(source, options);
  if (isBlob(source)) return loadImageFromBlob(source, options);
  if (isBytes(source)) return loadImageFromBlob(toBlob(source), options);
  if (isImageData(source) || isCanvasImageSource(source)) {
    return encodeToURLAside(source, options).then((url) => loadImageFromURI(url, options));
  }
  throw new UnsupportedOperationError(
    "Unexpected and unhandled source type for loadImage function",
  );
}

/** Loads a URL, with the user's credentials when it is of another origin. */
export function loadImageFromUrl(
  url: string,
  cancelToken?: CancelToken | null,
): Promise<HTMLImageElement> {
  const isForeign = url.startsWith("http") && !isSameOrigin(url);
  return loadImage(
    url,
    isForeign ? { cancelToken, crossOrigin: "use-credentials" } : { cancelToken },
  );
}

/**
 * Completes with a decoded image that can be drawn at once. Byte arrays come out as they are stored,
 * whatever their EXIF orientation says. With the source's `width` and `height` given, the decoder
 * resizes; the other options don't apply.
 */
export async function createImageBitmapLike(
  source: string | URI | Blob | Uint8Array | ImageData | ImageSource,
  options?: ImageOptions,
): Promise<ImageBitmapLike> {
  if (source instanceof Uint8Array) {
    const isCorrected = await hasImageBitmapExifOrientationCorrection();
    // A copy, since the bytes are the caller's.
    const bytes = isCorrected ? withoutExifOrientation(new Uint8Array(source)) : null;
    return createImageBitmapLike(wrapBytes(bytes ?? source), options);
  }
  if (typeof source === "string" || source instanceof URI) return loadImageFromURI(source, options);
  if (isImageBitmap(source)) return source;
  if (isImage(source)) return source.complete ? source : waitForImage(source, options?.cancelToken);

  if (!hasImageBitmap()) {
    return isCanvas(source)
      ? loadImageFromURI(encodeCanvas(source, options), options)
      : loadImage(source, options);
  }
  return (await hasImageBitmapOptionsParam())
    ? createImageBitmap(source, getDecoderOptions(options))
    : createImageBitmap(source);
}

/** Frees the pixels of a bitmap, which are too many to wait for the garbage collector. */
export function closeBitmap(image: unknown): void {
  if (isImageBitmap(image)) image.close();
}

function getDecoderOptions(options: ImageOptions = {}): ImageBitmapOptions {
  const { width, height, resizeQuality = "high" } = options;
  if (!width || !height) return { resizeQuality };
  const size = resolveResizeOptions(options, new Dimension(width, height));
  return { resizeQuality, resizeWidth: size.getWidth(), resizeHeight: size.getHeight() };
}

async function loadImageFromBlob(blob: Blob, options?: ImageOptions): Promise<HTMLImageElement> {
  let image = blob;
  if (await hasImageExifOrientationCorrection()) {
    const bytes = new Uint8Array(await readFileAsArrayBuffer(blob, options));
    const changed = withoutExifOrientation(bytes);
    if (changed) image = new Blob([changed], { type: blob.type });
  }
  return loadImageFromURI(await readFileAsDataURL(image, options), options);
}

function isBytes(value: unknown): value is EncodedBytes {
  return ArrayBuffer.isView(value) || value instanceof ArrayBuffer || Array.isArray(value);
}

/** A blob of the bytes, or a data URL where there are no blobs. */
function wrapBytes(bytes: EncodedBytes): Blob | string {
  return hasBlob() ? toBlob(bytes) : `data:;base64,${encodeBase64(toByteArray(bytes))}`;
}

function toBlob(bytes: EncodedBytes): Blob {
  return new Blob([toByteArray(bytes)]);
}

function toByteArray(bytes: EncodedBytes): Uint8Array<ArrayBuffer> {
  if (!ArrayBuffer.isView(bytes)) return new Uint8Array(bytes);
  return new Uint8Array(bytes.buffer as ArrayBuffer, bytes.byteOffset, bytes.byteLength);
}
