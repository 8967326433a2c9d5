import type { CancelToken } from "./async";
import { IllegalArgumentError, UnsupportedOperationError } from "./errors";
import { hasBlob } from "./file";
import { clamp } from "./math";
import { Dimension } from "./math/Dimension";
import { Rectangle } from "./math/Rectangle";

export type AnyCanvas = HTMLCanvasElement | OffscreenCanvas;
export type AnyCanvasContext2D = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;
/** What a 2D context draws. */
export type ImageSource = Exclude<CanvasImageSource, VideoFrame>;
/** A decoded image: a bitmap, or an element where the platform has no bitmaps. */
export type ImageBitmapLike = ImageBitmap | HTMLImageElement;

/** How an image is made from another: cropped first, then resized, then encoded. */
export interface ImageOptions {
  /** The crop rectangle in source pixels; by default it reaches to the source's edges. */
  readonly cropX?: number;
  readonly cropY?: number;
  /** May be negative, to the left of `cropX`. */
  readonly cropWidth?: number;
  readonly cropHeight?: number;
  /** The box for the cropped source; a side below 1 is no bound. */
  readonly resizeWidth?: number;
  readonly resizeHeight?: number;
  /** The most pixels of the result, whatever the mode. */
  readonly resizeArea?: number;
  /** "max" (the default) fits inside the box and never enlarges; "min" covers it and never shrinks. */
  readonly resizeMode?: "max" | "min" | "exact";
  readonly resizeQuality?: "pixelated" | ImageSmoothingQuality;
  /** Prefer offscreen canvases. */
  readonly offscreen?: boolean;
  /** A media type, or "image/webp+png" or "image/webp+jpeg" for WebP where it can be encoded. */
  readonly encoderType?: string;
  /** From 0 to 1. */
  readonly encoderOptions?: number;
  readonly crossOrigin?: string;
  readonly cancelToken?: CancelToken | null;
  /** The source's own size, when it is known before the source is decoded. */
  readonly width?: number;
  readonly height?: number;
}

export type ImageType = new () => HTMLImageElement;
export type CanvasType = new () => HTMLCanvasElement;
export type CanvasContext2DType = new () => CanvasRenderingContext2D;
export interface ImageDataType {
  new (width: number, height: number): ImageData;
  new (data: ImageDataArray, width: number, height?: number): ImageData;
}

// Hosts without a document bring image and canvas types of their own.
let customImageType: ImageType | null = null;
let imagePreprocessor: ((image: HTMLImageElement) => void) | null = null;
let imageFactory: (() => HTMLImageElement) | null = null;
let customCanvasType: CanvasType | null = null;
let customContext2DType: CanvasContext2DType | null = null;
let customImageDataType: ImageDataType | null = null;

/** The preprocessor is applied to every new image. */
export function setCustomImageType(
  imageType: ImageType | null,
  preprocessor: ((image: HTMLImageElement) => void) | null = null,
): void {
  customImageType = imageType;
  imagePreprocessor = imageType && preprocessor;
}

export function resetCustomImageType(): void {
  setCustomImageType(null);
}

/** Takes the class of the factory's images as the image type. */
export function setImageFactory(factory: (() => HTMLImageElement) | null): void {
  const type = factory && (factory().constructor as ImageType);
  imageFactory = factory;
  setCustomImageType(type);
}

export function resetImageFactory(): void {
  setImageFactory(null);
}

export function setCustomCanvasTypes(
  canvasType: CanvasType | null,
  context2DType: CanvasContext2DType | null,
  imageDataType: ImageDataType | null,
): void {
  customCanvasType = canvasType;
  customContext2DType = context2DType;
  customImageDataType = imageDataType;
}

export function resetCustomCanvasTypes(): void {
  setCustomCanvasTypes(null, null, null);
}

/** Takes the classes of the factory's canvas, of its 2D context and of its image data. */
export function setCanvasFactory(factory: (() => HTMLCanvasElement) | null): void {
  if (factory === null) {
    resetCustomCanvasTypes();
    return;
  }
  const canvas = factory();
  canvas.width = 8;
  canvas.height = 8;
  const context = canvas.getContext("2d")!;
  setCustomCanvasTypes(
    canvas.constructor as CanvasType,
    context.constructor as CanvasContext2DType,
    context.getImageData(0, 0, 1, 1).constructor as ImageDataType,
  );
}

export function resetCanvasFactory(): void {
  setCanvasFactory(null);
}

export function getImageType(): ImageType {
  return demand(customImageType ?? globalThis.HTMLImageElement, "image");
}

export function getCanvasType(): CanvasType {
  return demand(customCanvasType ?? globalThis.HTMLCanvasElement, "canvas");
}

export function getCanvasContext2DType(): CanvasContext2DType {
  return demand(customContext2DType ?? globalThis.CanvasRenderingContext2D, "canvas 2D context");
}

export function getImageDataType(): ImageDataType {
  return demand(customImageDataType ?? globalThis.ImageData, "image data");
}

function demand<T>(type: T | undefined, name: string): T {
  if (type === undefined) throw new UnsupportedOperationError(`No ${name} implementation found`);
  return type;
}

/** A new image, made by whatever the host offers. */
export function constructImage(): HTMLImageElement {
  if (!hasImage()) throw new UnsupportedOperationError("No image implementation found");
  if (customImageType === null) return imageFactory ? imageFactory() : new Image();
  const image = new customImageType();
  imagePreprocessor?.(image);
  return image;
}

/** A new canvas of the document, or of the type that the host brought. */
export function constructCanvas(width: number, height: number): HTMLCanvasElement {
  if (!hasCanvas()) throw new UnsupportedOperationError("No canvas implementation found");
  const canvas = customCanvasType ? new customCanvasType() : document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

export function hasImage(): boolean {
  return (customImageType ?? globalThis.HTMLImageElement) !== undefined;
}

export function hasCanvas(): boolean {
  return (customCanvasType ?? globalThis.HTMLCanvasElement) !== undefined;
}

export function hasCanvasContext2D(): boolean {
  return (customContext2DType ?? globalThis.CanvasRenderingContext2D) !== undefined;
}

export function hasOffscreenCanvas(): boolean {
  return globalThis.OffscreenCanvas !== undefined;
}

export function hasOffscreenCanvasContext2D(): boolean {
  return globalThis.OffscreenCanvasRenderingContext2D !== undefined;
}

export function hasImageData(): boolean {
  return (customImageDataType ?? globalThis.ImageData) !== undefined;
}

export function hasImageBitmap(): boolean {
  return globalThis.ImageBitmap !== undefined;
}

export { hasBlob };

export function hasVideo(): boolean {
  return globalThis.HTMLVideoElement !== undefined;
}

export function hasSVGImage(): boolean {
  return globalThis.SVGImageElement !== undefined;
}

let canEncodeWebP: boolean | undefined;

export function hasWebPEncoder(): boolean {
  canEncodeWebP ??= hasCanvas() && tryWebPEncoder();
  return canEncodeWebP;
}

function tryWebPEncoder(): boolean {
  try {
    // A platform that can't encode WebP gives a PNG instead.
    return constructCanvas(8, 8).toDataURL("image/webp").startsWith("data:image/webp");
  } catch {
    return false;
  }
}

function isInstance(value: unknown, type: (abstract new (...args: never) => unknown) | undefined) {
  return type !== undefined && value instanceof type;
}

export function isImage(value: unknown): value is HTMLImageElement {
  return isInstance(value, customImageType ?? globalThis.HTMLImageElement);
}

export function isCanvas(value: unknown): value is HTMLCanvasElement {
  return isInstance(value, customCanvasType ?? globalThis.HTMLCanvasElement);
}

export function isOffscreenCanvas(value: unknown): value is OffscreenCanvas {
  return isInstance(value, globalThis.OffscreenCanvas);
}

export function isAnyCanvas(value: unknown): value is AnyCanvas {
  return isCanvas(value) || isOffscreenCanvas(value);
}

export function isCanvasContext2D(value: unknown): value is CanvasRenderingContext2D {
  return isInstance(value, customContext2DType ?? globalThis.CanvasRenderingContext2D);
}

export function isOffscreenCanvasContext2D(
  value: unknown,
): value is OffscreenCanvasRenderingContext2D {
  return isInstance(value, globalThis.OffscreenCanvasRenderingContext2D);
}

export function isAnyCanvasContext2D(value: unknown): value is AnyCanvasContext2D {
  return isCanvasContext2D(value) || isOffscreenCanvasContext2D(value);
}

export function isImageData(value: unknown): value is ImageData {
  return isInstance(value, customImageDataType ?? globalThis.ImageData);
}

export function isBlob(value: unknown): value is Blob {
  return isInstance(value, globalThis.Blob);
}

export function isImageBitmap(value: unknown): value is ImageBitmap {
  return isInstance(value, globalThis.ImageBitmap);
}

export function isImageBitmapLike(value: unknown): value is ImageBitmapLike {
  return isImage(value) || isImageBitmap(value);
}

export function isSVGImage(value: unknown): value is SVGImageElement {
  return isInstance(value, globalThis.SVGImageElement);
}

export function isVideo(value: unknown): value is HTMLVideoElement {
  return isInstance(value, globalThis.HTMLVideoElement);
}

export function isCanvasImageSource(value: unknown): value is ImageSource {
  return (
    isImage(value) ||
    isAnyCanvas(value) ||
    isImageBitmap(value) ||
    isSVGImage(value) ||
    isVideo(value)
  );
}

/** The size in pixels. The lengths of an SVG image are converted to pixels in place. */
export function getImageSize(source: ImageSource | ImageData): Dimension {
  if (isImage(source)) return new Dimension(source.naturalWidth, source.naturalHeight);
  if (isSVGImage(source)) {
    return new Dimension(toPixels(source.width.baseVal), toPixels(source.height.baseVal));
  }
  return new Dimension(source.width, source.height);
}

function toPixels(length: SVGLength): number {
  length.convertToSpecifiedUnits(length.SVG_LENGTHTYPE_PX);
  return length.value;
}

/** The media type to encode with; nothing leaves the choice to the platform, which is PNG. */
export function resolveImageMimeType(type?: string | null): string | undefined {
  switch (type) {
    case "image/webp+png":
      return hasWebPEncoder() ? "image/webp" : "image/png";
    case "image/webp+jpeg":
      return hasWebPEncoder() ? "image/webp" : "image/jpeg";
    default:
      return type || undefined;
  }
}

const EXTENSIONS: Readonly<Record<string, string | undefined>> = {
  "image/png": "png",
  "image/jpeg": "jpeg",
  "image/webp": "webp",
};

export function getImageExtension(type?: string | null): string {
  const extension = EXTENSIONS[resolveImageMimeType(type) ?? ""];
  if (!extension) {
    throw new IllegalArgumentError(`No extension known for image mime type '${type}'`);
  }
  return extension;
}

/** The part of the source that is used, inside the source and not rounded. */
export function resolveCropOptions(options: ImageOptions, sourceSize: Dimension): Rectangle {
  const width = sourceSize.getWidth();
  const height = sourceSize.getHeight();
  const { cropX = 0, cropY = 0, cropWidth, cropHeight } = options;
  const x = [cropX, cropWidth === undefined ? width : cropX + cropWidth];
  const y = [cropY, cropHeight === undefined ? height : cropY + cropHeight];
  const left = clamp(Math.min(...x), 0, width);
  const top = clamp(Math.min(...y), 0, height);
  return new Rectangle(
    left,
    top,
    clamp(Math.max(...x), 0, width) - left,
    clamp(Math.max(...y), 0, height) - top,
  );
}

/** The size to draw a source of `sourceSize` at. */
export function resolveResizeOptions(options: ImageOptions, sourceSize: Dimension): Dimension {
  const { resizeWidth = 0, resizeHeight = 0, resizeArea, resizeMode = "max" } = options;
  const hasWidth = resizeWidth >= 1;
  const hasHeight = resizeHeight >= 1;
  if (!hasWidth && !hasHeight && resizeArea === undefined) return sourceSize;

  // With an area, a missing side comes from the area and not from the other side.
  const byArea =
    resizeArea === undefined ? undefined : Math.sqrt(resizeArea / sourceSize.getArea());
  const ratio = sourceSize.getAspectRatio();
  let width = resizeWidth;
  if (!hasWidth)
    width = byArea !== undefined ? sourceSize.getWidth() * byArea : resizeHeight * ratio;
  let height = resizeHeight;
  if (!hasHeight) height = byArea !== undefined ? sourceSize.getHeight() * byArea : width / ratio;

  const size = resizeByMode(sourceSize, width, height, resizeMode);
  const tooLarge = resizeArea !== undefined && size.getArea() > resizeArea;
  return (tooLarge ? size.scale(Math.sqrt(resizeArea / size.getArea())) : size).round();
}

function resizeByMode(source: Dimension, width: number, height: number, mode: string): Dimension {
  switch (mode) {
    case "max": {
      const isLarger = source.getWidth() > width || source.getHeight() > height;
      return isLarger ? source.contain(width, height).getSize() : source;
    }
    case "min": {
      const isSmaller = source.getWidth() < width || source.getHeight() < height;
      return isSmaller ? source.cover(width, height).getSize() : source;
    }
    default:
      return new Dimension(width, height);
  }
}
