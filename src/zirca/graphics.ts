import { Cancel, type CancelToken } from "./async";
import { decodeBase64, encodeBase64 } from "./base64";
import { IllegalArgumentError, UnsupportedOperationError } from "./errors";
import { removeExifOrientation } from "./exifOrientationRemoval";
import { exifOrientationTestImage } from "./exifOrientationTestImage";
import { readFileAsArrayBuffer, readFileAsDataURL } from "./file";
import {
  type AnyCanvas,
  type AnyCanvasContext2D,
  constructCanvas,
  constructImage,
  getImageDataType,
  getImageSize,
  hasBlob,
  hasImageBitmap,
  hasOffscreenCanvas,
  type ImageBitmapLike,
  type ImageOptions,
  type ImageSource,
  isAnyCanvas,
  isAnyCanvasContext2D,
  isBlob,
  isCanvas,
  isCanvasImageSource,
  isImage,
  isImageBitmap,
  isImageData,
  isOffscreenCanvas,
  resolveCropOptions,
  resolveImageMimeType,
  resolveResizeOptions,
} from "./graphicsDetection";
import { Dimension } from "./math/Dimension";
import type { Rectangle } from "./math/Rectangle";
import { isSameOrigin, URI } from "./URI";

export * from "./graphicsDetection";

/** An encoded image: a view of its bytes, a raw buffer or a list of byte values. */
export type EncodedBytes = ArrayBufferView | ArrayBuffer | readonly number[];

type DocumentOptions = ImageOptions & { readonly offscreen?: false };

const DEFAULT_WIDTH = 300;
const DEFAULT_HEIGHT = 150;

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
    return loadImageFromURI(encodeToURL(source, options), options);
  }
  throw new UnsupportedOperationError(
    "Unexpected and unhandled source type for loadImage function",
  );
}

/** Loads an address, with the user's credentials when it is of another origin. */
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

/** Completes with the image once it has loaded. An SVG image may be without a size of its own. */
export function waitForImage(
  image: HTMLImageElement,
  cancelToken?: CancelToken | null,
): Promise<HTMLImageElement> {
  const isUsable = () =>
    (image.naturalWidth > 0 && image.naturalHeight > 0) || /\.svg$/i.test(image.src);

  return new Promise((resolve, reject) => {
    if (image.complete && image.src) {
      if (isUsable()) resolve(image);
      else reject(new Error("Image is complete but has empty size"));
      return;
    }
    const finish = () => {
      image.removeEventListener("load", handleLoad);
      image.removeEventListener("error", handleError);
    };
    const handleLoad = () => {
      finish();
      if (isUsable()) resolve(image);
      else reject(new Error(`Image '${image.src}' has finished loading but has empty size`));
    };
    const handleError = () => {
      finish();
      reject(new Error(`Unable to load image '${image.src}'`));
    };
    image.addEventListener("load", handleLoad);
    image.addEventListener("error", handleError);
    void cancelToken?.promise.then((reason) => {
      finish();
      reject(reason);
    });
  });
}

/** A new canvas of a size, or with a copy of an image. */
export function createCanvas(): HTMLCanvasElement;
export function createCanvas(
  width: number,
  height: number,
  options?: DocumentOptions,
): HTMLCanvasElement;
export function createCanvas(width: number, height: number, options?: ImageOptions): AnyCanvas;
export function createCanvas(
  source: ImageSource | ImageData,
  options?: DocumentOptions,
): HTMLCanvasElement;
export function createCanvas(source: ImageSource | ImageData, options?: ImageOptions): AnyCanvas;
export function createCanvas(
  source?: unknown,
  second?: unknown,
  options?: ImageOptions,
): AnyCanvas {
  if (source === undefined || source === null) return createEmptyCanvas();
  if (typeof source === "number") return createEmptyCanvas(source, checkNumber(second), options);
  return copyToContext(source, checkOptions(second), "createCanvas").canvas;
}

/** The 2D context of a new canvas of a size, or with a copy of an image. */
export function createCanvasContext2D(
  width?: number,
  height?: number,
  options?: DocumentOptions,
): CanvasRenderingContext2D;
export function createCanvasContext2D(
  width: number,
  height: number,
  options?: ImageOptions,
): AnyCanvasContext2D;
export function createCanvasContext2D(
  source: ImageSource | ImageData,
  options?: DocumentOptions,
): CanvasRenderingContext2D;
export function createCanvasContext2D(
  source: ImageSource | ImageData,
  options?: ImageOptions,
): AnyCanvasContext2D;
export function createCanvasContext2D(
  source: unknown = DEFAULT_WIDTH,
  second?: unknown,
  options?: ImageOptions,
): AnyCanvasContext2D {
  if (typeof source === "number") {
    return createEmptyContext(source, checkNumber(second ?? DEFAULT_HEIGHT), options);
  }
  return copyToContext(source, checkOptions(second), "createCanvasContext2D");
}

export function getCanvas(canvasOrContext: AnyCanvas | AnyCanvasContext2D): AnyCanvas {
  return isAnyCanvas(canvasOrContext) ? canvasOrContext : canvasOrContext.canvas;
}

export function getCanvasContext2D(
  canvasOrContext: HTMLCanvasElement | CanvasRenderingContext2D,
): CanvasRenderingContext2D;
export function getCanvasContext2D(
  canvasOrContext: AnyCanvas | AnyCanvasContext2D,
): AnyCanvasContext2D;
export function getCanvasContext2D(
  canvasOrContext: AnyCanvas | AnyCanvasContext2D,
): AnyCanvasContext2D {
  const context = isAnyCanvas(canvasOrContext) ? get2D(canvasOrContext) : canvasOrContext;
  if (!context) throw new UnsupportedOperationError("Canvas doesn't support 2D context");
  return context;
}

/** Blank pixels, pixels over the given bytes (RGBA, row by row), or the pixels of an image. */
export function createImageData(width: number, height: number): ImageData;
export function createImageData(
  bytes: Uint8ClampedArray<ArrayBuffer>,
  width: number,
  height?: number,
): ImageData;
export function createImageData(
  source: ImageSource | AnyCanvasContext2D,
  options?: ImageOptions,
): ImageData;
export function createImageData(source: unknown, second?: unknown, height?: number): ImageData {
  if (typeof source === "number") return new (getImageDataType())(source, checkNumber(second));
  if (source instanceof Uint8ClampedArray && typeof second === "number") {
    const bytes = source as Uint8ClampedArray<ArrayBuffer>;
    return new (getImageDataType())(bytes, second, height ?? Math.floor(bytes.length / 4 / second));
  }
  const options = checkOptions(second);
  const image = isAnyCanvasContext2D(source) ? source.canvas : source;
  if (!isCanvasImageSource(image)) {
    throw new UnsupportedOperationError(
      "Unexpected and unhandled source type for createImageData function",
    );
  }
  const context = getCanvasContext2D(copyUnlessSame(image, options, true));
  return context.getImageData(0, 0, context.canvas.width, context.canvas.height);
}

/** Completes with the image encoded as the options say. */
export async function createImageBlob(source: ImageSource, options?: ImageOptions): Promise<Blob> {
  const canvas = copyUnlessSame(source, options, true);
  const type = resolveImageMimeType(options?.encoderType);
  const quality = options?.encoderOptions;
  if (isOffscreenCanvas(canvas)) return canvas.convertToBlob({ type, quality });

  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  if (!blob) throw new Error("Unable to create blob from canvas");
  return blob;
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

function getDecoderOptions(options: ImageOptions = {}): ImageBitmapOptions {
  const { width, height, resizeQuality = "high" } = options;
  if (!width || !height) return { resizeQuality };
  const size = resolveResizeOptions(options, new Dimension(width, height));
  return { resizeQuality, resizeWidth: size.getWidth(), resizeHeight: size.getHeight() };
}

/** Whether image elements are shown turned by their EXIF orientation. */
export const hasImageExifOrientationCorrection = probe(async () =>
  isTurned(await loadImageFromURI(exifOrientationTestImage)),
);

/** Whether bitmaps are decoded turned by their EXIF orientation. */
export const hasImageBitmapExifOrientationCorrection = probe(
  async () => hasImageBitmap() && isTurned(await createImageBitmap(getTestBlob())),
);

/** Whether bitmaps are resized while they are decoded. */
export const hasImageBitmapOptionsParam = probe(async () => {
  if (!hasImageBitmap()) return false;
  try {
    const bitmap = await createImageBitmap(getTestBlob(), {
      resizeWidth: 16,
      resizeHeight: 32,
      resizeQuality: "high",
    });
    await createImageBitmap(bitmap);
    return true;
  } catch {
    return false;
  }
});

/** Asks once. A question that failed gave no answer, and is asked again. */
function probe(ask: () => Promise<boolean>): () => Promise<boolean> {
  let answer: Promise<boolean> | null = null;
  return () => {
    answer ??= ask().catch((error) => {
      answer = null;
      throw error;
    });
    return answer;
  };
}

function getTestBlob(): Blob {
  const start = exifOrientationTestImage.indexOf(",") + 1;
  return new Blob([decodeBase64(exifOrientationTestImage, start)]);
}

function isTurned(testImage: ImageSource): boolean {
  const [red, green, blue] = createImageData(testImage).data;
  return Math.min(red, green, blue) > 128;
}

/** The bytes with a normal EXIF orientation, changed in place; null when there was none to change. */
function withoutExifOrientation(bytes: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> | null {
  try {
    return removeExifOrientation(bytes) ? bytes : null;
  } catch (error) {
    // Damaged EXIF data need not keep the picture from being shown.
    console.warn(`Removing Exif orientation failed, continuing with original image: ${error}`);
    return null;
  }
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

function loadImageFromURI(uri: string | URI, options?: ImageOptions): Promise<HTMLImageElement> {
  const image = createEmptyImage(options);
  const loading = waitForImage(image, options?.cancelToken);
  image.src = String(uri);
  return loading.catch((reason) => {
    // Stops the download.
    if (reason instanceof Cancel) image.src = "";
    throw reason;
  });
}

function startImage(uri: string | URI, options?: ImageOptions): HTMLImageElement {
  const image = createEmptyImage(options);
  image.src = String(uri);
  return image;
}

function createEmptyImage(options?: ImageOptions): HTMLImageElement {
  const image = constructImage();
  if (!image.addEventListener || !image.removeEventListener) addListenerRegistry(image);
  if (options?.crossOrigin) image.crossOrigin = options.crossOrigin;
  return image;
}

/** For images of a host without a document, which know one handler an event. */
function addListenerRegistry(image: HTMLImageElement): void {
  type Listener = (event: unknown) => void;
  const registry = new Map<string, Set<Listener>>();
  const callAll = (type: string) => (event: unknown) => {
    for (const listener of registry.get(type) ?? []) listener(event);
  };
  Object.assign(image, {
    addEventListener(type: string, listener: Listener): void {
      registry.set(type, (registry.get(type) ?? new Set()).add(listener));
    },
    removeEventListener(type: string, listener: Listener): void {
      registry.get(type)?.delete(listener);
    },
    onload: callAll("load"),
    onerror: callAll("error"),
  });
}

function createEmptyCanvas(
  width = DEFAULT_WIDTH,
  height = DEFAULT_HEIGHT,
  options?: ImageOptions,
): AnyCanvas {
  return options?.offscreen && hasOffscreenCanvas()
    ? new OffscreenCanvas(width, height)
    : constructCanvas(width, height);
}

function createEmptyContext(
  width: number,
  height: number,
  options?: ImageOptions,
): AnyCanvasContext2D {
  // Some platforms have offscreen canvases, but no 2D contexts for them.
  const context =
    get2D(createEmptyCanvas(width, height, options)) ??
    (options?.offscreen && hasOffscreenCanvas() ? get2D(constructCanvas(width, height)) : null);
  if (!context) {
    throw new UnsupportedOperationError("Canvas implementation doesn't support 2D context");
  }
  return context;
}

function get2D(canvas: AnyCanvas): AnyCanvasContext2D | null {
  return canvas.getContext("2d") as AnyCanvasContext2D | null;
}

function copyToContext(
  source: unknown,
  options: ImageOptions = {},
  caller: string,
): AnyCanvasContext2D {
  if (isCanvasImageSource(source)) return copyImage(source, options);
  if (isImageData(source)) return copyImageData(source, options);
  throw new IllegalArgumentError(`Unexpected and unhandled source for ${caller}`);
}

/** Draws the crop of the source over a new canvas of the wanted size. */
function copyImage(source: ImageSource, options: ImageOptions): AnyCanvasContext2D {
  const sourceSize = getImageSize(source);
  const crop = resolveCropOptions(options, sourceSize);
  const size = resolveResizeOptions(options, crop.getSize());
  const width = size.getWidth();
  const height = size.getHeight();

  const context = createEmptyContext(width, height, options);
  const { resizeQuality } = options;
  if (resizeQuality) {
    context.imageSmoothingEnabled = resizeQuality !== "pixelated";
    if (resizeQuality !== "pixelated") context.imageSmoothingQuality = resizeQuality;
  }
  if (isWhole(crop, sourceSize)) {
    context.drawImage(source, 0, 0, width, height);
  } else {
    const { x, y, width: cropWidth, height: cropHeight } = crop.toJSON();
    context.drawImage(source, x, y, cropWidth, cropHeight, 0, 0, width, height);
  }
  return context;
}

/** Pixels are cropped, but never resized. */
function copyImageData(imageData: ImageData, options: ImageOptions): AnyCanvasContext2D {
  const crop = resolveCropOptions(options, getImageSize(imageData));
  const { x, y, width, height } = crop.toJSON();
  const context = createEmptyContext(width, height, options);
  context.putImageData(imageData, -x, -y, x, y, width, height);
  return context;
}

/** The canvas itself when the options change nothing, else a copy of the source. */
function copyUnlessSame(
  source: ImageSource,
  options: ImageOptions | undefined,
  offscreen: boolean,
): AnyCanvas {
  if (isCanvas(source) && (!options || !changesImage(source, options))) return source;
  return copyImage(source, { ...options, offscreen }).canvas;
}

function changesImage(canvas: HTMLCanvasElement, options: ImageOptions): boolean {
  const size = getImageSize(canvas);
  const crop = resolveCropOptions(options, size);
  return !isWhole(crop, size) || !resolveResizeOptions(options, crop.getSize()).equals(size);
}

function isWhole(crop: Rectangle, size: Dimension): boolean {
  return crop.getX() === 0 && crop.getY() === 0 && crop.getSize().equals(size);
}

function encodeToURL(source: ImageData | ImageSource, options?: ImageOptions): string {
  // Offscreen canvases can't give a data URL.
  const canvas = isImageData(source)
    ? copyImageData(source, { ...options, offscreen: false }).canvas
    : copyUnlessSame(source, options, false);
  return encodeCanvas(canvas as HTMLCanvasElement, options);
}

function encodeCanvas(canvas: HTMLCanvasElement, options?: ImageOptions): string {
  return canvas.toDataURL(resolveImageMimeType(options?.encoderType), options?.encoderOptions);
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

function checkNumber(value: unknown): number {
  if (typeof value === "number") return value;
  throw new IllegalArgumentError("Expected second parameter to be a number");
}

function checkOptions(value: unknown): ImageOptions | undefined {
  if (typeof value !== "number") return (value as ImageOptions | null) ?? undefined;
  throw new IllegalArgumentError("Expected second parameter to be an options object");
}
