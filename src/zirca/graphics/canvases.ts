/*
 * Makes canvases, contexts, pixels, blobs and data URLs out of sizes or images. Public functions
 * sort their loosely typed arguments first; images are then drawn by copyImage and raw pixels
 * placed by copyImageData, both on a context from createEmptyContext. Reading and encoding go
 * through copyUnlessSame, which spares the copy when a canvas can be used as it is. Such a result
 * may thus be the caller's own canvas, which must not be changed or freed. Encoding comes last,
 * after cropping and resizing.
 */
import { IllegalArgumentError, UnsupportedOperationError } from "../errors";
import { readFileAsDataURL } from "../file";
import type { Dimension } from "../math/Dimension";
import type { Rectangle } from "../math/Rectangle";
import { resolveImageMimeType } from "./encoders";
import {
  type AnyCanvas,
  type AnyCanvasContext2D,
  getImageSize,
  hasOffscreenCanvas,
  type ImageSource,
  isAnyCanvas,
  isAnyCanvasContext2D,
  isCanvas,
  isCanvasImageSource,
  isImageData,
  isOffscreenCanvas,
} from "./graphicsDetection";
import { constructCanvas, getImageDataType } from "./hostTypes";
import { type ImageOptions, resolveCropOptions, resolveResizeOptions } from "./imageOptions";

/**
 * Options that rule out an offscreen canvas. The overloads use them to promise a document canvas,
 * whose type offers more, such as toDataURL.
 */
type DocumentOptions = ImageOptions & { readonly offscreen?: false };

/** The size that the platform gives a new canvas. */
const DEFAULT_WIDTH = 300;
const DEFAULT_HEIGHT = 150;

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
  // Null counts as no source, just as undefined does, and gives the default 300 x 150.
  if (source === undefined || source === null) return createEmptyCanvas();
  // A width needs a height here: createCanvas(50) throws, while createCanvasContext2D(50) takes
  // 150 for the height.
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
    // The default is filled in before the check, so null or nothing passes, but an options object
    // in this place still throws.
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
    // Without a height, the bytes decide: 40 bytes at a width of 5 are 40 / 4 / 5 = 2 rows.
    return new (getImageDataType())(bytes, second, height ?? Math.floor(bytes.length / 4 / second));
  }
  const options = checkOptions(second);
  // A context stands for its canvas, so its pixels are read from there, with the same crop and
  // resize as any other image.
  const image = isAnyCanvasContext2D(source) ? source.canvas : source;
  if (!isCanvasImageSource(image)) {
    throw new UnsupportedOperationError(
      "Unexpected and unhandled source type for createImageData function",
    );
  }
  const canvas = copyUnlessSame(image, options, true);
  const pixels = getCanvasContext2D(canvas).getImageData(0, 0, canvas.width, canvas.height);
  // Only a copy made here is freed. Without the check, the caller's own canvas would lose its size
  // and content. The pixels were read before, and don't depend on the canvas any longer.
  if (canvas !== image) freeCanvas(canvas);
  return pixels;
}

/** Safari counts the pixels of a canvas against its limit until the canvas is collected, or has no size. */
export function freeCanvas(canvas: AnyCanvas): void {
  // Setting a size also erases the content, so call this only for a canvas that nobody will read
  // again.
  canvas.width = canvas.height = 0;
}

/** Completes with the image encoded as the options say. */
export async function createImageBlob(source: ImageSource, options?: ImageOptions): Promise<Blob> {
  const canvas = copyUnlessSame(source, options, true);
  const type = resolveImageMimeType(options?.encoderType);
  const quality = options?.encoderOptions;
  // An offscreen copy was asked for, but may not be what came back: the source can be returned
  // itself, and createEmptyContext can fall back to a document canvas. The two kinds encode
  // through different methods.
  if (isOffscreenCanvas(canvas)) return canvas.convertToBlob({ type, quality });

  // toBlob reports failure by passing null to its callback, for example for a canvas without
  // pixels. That becomes an error below, so callers get a blob or a rejection.
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  if (!blob) throw new Error("Unable to create blob from canvas");
  return blob;
}

function createEmptyCanvas(
  width = DEFAULT_WIDTH,
  height = DEFAULT_HEIGHT,
  options?: ImageOptions,
): AnyCanvas {
  // `offscreen` is a wish: where the platform has no such canvases, a document canvas is made
  // instead.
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
  // Reached when neither the first canvas nor the fallback gave a context, so callers can draw
  // without a null check.
  if (!context) {
    throw new UnsupportedOperationError("Canvas implementation doesn't support 2D context");
  }
  return context;
}

function get2D(canvas: AnyCanvas): AnyCanvasContext2D | null {
  // Asking the same canvas again gives the same context. The answer is null if the canvas is
  // already in use with another kind of context.
  return canvas.getContext("2d") as AnyCanvasContext2D | null;
}

function copyToContext(
  source: unknown,
  options: ImageOptions = {},
  caller: string,
): AnyCanvasContext2D {
  if (isCanvasImageSource(source)) return copyImage(source, options);
  // Raw pixels can't be passed to drawImage, so they take a path of their own.
  if (isImageData(source)) return copyImageData(source, options);
  throw new IllegalArgumentError(`Unexpected and unhandled source for ${caller}`);
}

/** Draws the crop of the source over a new canvas of the wanted size. */
function copyImage(source: ImageSource, options: ImageOptions): AnyCanvasContext2D {
  const sourceSize = getImageSize(source);
  // The crop is measured on the source, and the resize starts from the crop. For a 10 x 30 source
  // with cropY 10, cropHeight 20 and resizeWidth 5, the crop is 10 x 20 and the new canvas 5 x 10.
  const crop = resolveCropOptions(options, sourceSize);
  const size = resolveResizeOptions(options, crop.getSize());
  const width = size.getWidth();
  const height = size.getHeight();

  const context = createEmptyContext(width, height, options);
  const { resizeQuality } = options;
  // Without a quality the context keeps the platform's smoothing. "pixelated" is no smoothing
  // quality of a canvas, so it switches smoothing off; other values are passed on. This has to
  // happen before drawing.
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
  // The negative offset moves the crop's corner to 0, 0, and the last four arguments limit what is
  // written to the crop. With a crop at 2, 20, the pixel at 2, 20 lands at 2 - 2, 20 - 20.
  context.putImageData(imageData, -x, -y, x, y, width, height);
  return context;
}

/** The canvas itself when the options change nothing, else a copy of the source. */
function copyUnlessSame(
  source: ImageSource,
  options: ImageOptions | undefined,
  offscreen: boolean,
): AnyCanvas {
  // Encoder settings and smoothing quality don't count as changes, as they leave position and size
  // alone. Sources other than a document canvas are copied even without options.
  if (isCanvas(source) && (!options || !changesImage(source, options))) return source;
  // `offscreen` follows the spread, so it overrides the caller's own choice: encoding to a URL
  // needs a document canvas whatever the options say.
  return copyImage(source, { ...options, offscreen }).canvas;
}

function changesImage(canvas: HTMLCanvasElement, options: ImageOptions): boolean {
  const size = getImageSize(canvas);
  const crop = resolveCropOptions(options, size);
  // Both tests are needed. A 10 x 10 crop stretched back to 10 x 30 matches the canvas in size,
  // but not in content.
  return !isWhole(crop, size) || !resolveResizeOptions(options, crop.getSize()).equals(size);
}

function isWhole(crop: Rectangle, size: Dimension): boolean {
  // Equal size is not enough: a crop that starts elsewhere shows other pixels.
  return crop.getX() === 0 && crop.getY() === 0 && crop.getSize().equals(size);
}

export function encodeToURL(source: ImageData | ImageSource, options?: ImageOptions): string {
  return encodeCanvas(toCanvasElement(source, options), options);
}

export function encodeCanvas(canvas: HTMLCanvasElement, options?: ImageOptions): string {
  return canvas.toDataURL(resolveImageMimeType(options?.encoderType), options?.encoderOptions);
}

/** The same URL, but the page can be used meanwhile: browsers encode blobs beside the main thread. */
export async function encodeToURLAside(
  source: ImageData | ImageSource,
  options?: ImageOptions,
): Promise<string> {
  const canvas = toCanvasElement(source, options);
  const type = resolveImageMimeType(options?.encoderType);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, type, options?.encoderOptions),
  );
  // A canvas without pixels has no blob.
  return blob ? readFileAsDataURL(blob, options) : encodeCanvas(canvas, options);
}

/** Offscreen canvases can't give a data URL. */
function toCanvasElement(
  source: ImageData | ImageSource,
  options: ImageOptions | undefined,
): HTMLCanvasElement {
  const canvas = isImageData(source)
    ? copyImageData(source, { ...options, offscreen: false }).canvas
    : copyUnlessSame(source, options, false);
  // The cast holds because `offscreen` is false on both paths, which leads to constructCanvas, and
  // because copyUnlessSame returns a source itself only if isCanvas accepts it.
  return canvas as HTMLCanvasElement;
}

function checkNumber(value: unknown): number {
  if (typeof value === "number") return value;
  throw new IllegalArgumentError("Expected second parameter to be a number");
}

function checkOptions(value: unknown): ImageOptions | undefined {
  // Only a number is refused, as a sign of mixed-up arguments; other values are taken as options
  // unchecked. Null becomes undefined, so that default parameters such as the one in copyToContext
  // apply.
  if (typeof value !== "number") return (value as ImageOptions | null) ?? undefined;
  throw new IllegalArgumentError("Expected second parameter to be an options object");
}
