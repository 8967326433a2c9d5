/*
 * Tells which graphics types the host offers, whether a value belongs to one of them, and how
 * large a source is. The checks for images, canvases, 2D contexts and image data look the type up
 * through hostTypes, where a custom type goes before the global one; the rest read the globals
 * directly. Nothing is cached here, so a type set or reset later counts from the next call. It
 * also re-exports the encoder, host type and option modules, so importers can take them all from
 * here.
 */
import { hasBlob } from "../file";
import { Dimension } from "../math/Dimension";
import {
  findCanvasContext2DType,
  findCanvasType,
  findImageDataType,
  findImageType,
} from "./hostTypes";

export * from "./encoders";
export * from "./hostTypes";
export * from "./imageOptions";

export type AnyCanvas = HTMLCanvasElement | OffscreenCanvas;
export type AnyCanvasContext2D = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;
/** What a 2D context draws. */
export type ImageSource = Exclude<CanvasImageSource, VideoFrame>;
/** A decoded image: a bitmap, or an element where the platform has no bitmaps. */
export type ImageBitmapLike = ImageBitmap | HTMLImageElement;

export function hasImage(): boolean {
  return findImageType() !== undefined;
}

export function hasCanvas(): boolean {
  return findCanvasType() !== undefined;
}

export function hasCanvasContext2D(): boolean {
  return findCanvasContext2DType() !== undefined;
}

export function hasOffscreenCanvas(): boolean {
  // Read as a property of globalThis, a missing type gives undefined, where the bare name would
  // throw a ReferenceError.
  return globalThis.OffscreenCanvas !== undefined;
}

export function hasOffscreenCanvasContext2D(): boolean {
  return globalThis.OffscreenCanvasRenderingContext2D !== undefined;
}

export function hasImageData(): boolean {
  return findImageDataType() !== undefined;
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

/**
 * The check for undefined must come first, since instanceof throws a TypeError when its right side
 * is undefined. A host without the type thus gets false for every value. The parameter type
 * `never` lets constructors with any arguments be passed.
 */
function isInstance(value: unknown, type: (abstract new (...args: never) => unknown) | undefined) {
  return type !== undefined && value instanceof type;
}

export function isImage(value: unknown): value is HTMLImageElement {
  return isInstance(value, findImageType());
}

/**
 * While a custom canvas type is set, elements of the document fail this test unless they are
 * instances of that type too.
 */
export function isCanvas(value: unknown): value is HTMLCanvasElement {
  return isInstance(value, findCanvasType());
}

export function isOffscreenCanvas(value: unknown): value is OffscreenCanvas {
  // Custom types play no part for offscreen canvases; setCanvasFactory does not affect this
  // answer.
  return isInstance(value, globalThis.OffscreenCanvas);
}

export function isAnyCanvas(value: unknown): value is AnyCanvas {
  return isCanvas(value) || isOffscreenCanvas(value);
}

export function isCanvasContext2D(value: unknown): value is CanvasRenderingContext2D {
  return isInstance(value, findCanvasContext2DType());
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
  return isInstance(value, findImageDataType());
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

/**
 * Image data is left out because a 2D context can't draw it with drawImage, although getImageSize
 * accepts it.
 */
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
  // The natural size is that of the picture itself, whatever width the element is given by
  // attributes or layout. It is 0 by 0 until the image has loaded.
  if (isImage(source)) return new Dimension(source.naturalWidth, source.naturalHeight);
  if (isSVGImage(source)) {
    return new Dimension(toPixels(source.width.baseVal), toPixels(source.height.baseVal));
  }
  return new Dimension(source.width, source.height);
}

function toPixels(length: SVGLength): number {
  // This rewrites the length on the element: a width of 1in becomes 96px there. Converting again
  // leaves the same value.
  length.convertToSpecifiedUnits(length.SVG_LENGTHTYPE_PX);
  return length.value;
}
