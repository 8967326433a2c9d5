import {
  closeBitmap,
  createCanvas,
  createImageBitmapLike,
  createImageData,
  type ImageOptions,
} from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { isWorkerThread } from "@/zirca/worker/threads";
import { transfer } from "@/zirca/worker/transferable";
import type { Bytes } from "./Bytes";
import { type EncodeOptions, encodeCanvas } from "./encodeCanvas";
import { type GraphicsHost, isHeadless, registerHostTypes } from "./hostTypes";
import { isCropped, type OptimizeOptions, optimizeJPEG } from "./optimizeJPEG";

// All of this runs in the imaging worker or on the page, with values that a message can carry.

if (isHeadless()) registerHostTypes(globalThis as GraphicsHost);

export type EncodedSource = Parameters<typeof createImageBitmapLike>[0];

export interface DecodeOptions extends ImageOptions {
  /** Applied after cropping and resizing, which go by the stored image. */
  readonly orientation?: ExifOrientation;
}

/**
 * Lets a result leave the worker without a copy. On the page it stays with its owner: a mark would
 * move it away with the next call of the worker that it is given to.
 */
function release<Result>(result: Result): Result {
  return isWorkerThread() ? transfer(result) : result;
}

async function ping<Message>(message: Message): Promise<Message> {
  return message;
}

async function decodeImage(
  encoded: EncodedSource,
  options: DecodeOptions = {},
): Promise<ImageData> {
  const bitmap = await createImageBitmapLike(encoded, getDecoderOptions(options));
  const imageData = release(createImageData(bitmap, options));
  if (bitmap !== encoded) closeBitmap(bitmap);
  return orientImage(imageData, options.orientation ?? ExifOrientation.UNDEFINED);
}

/** The decoder resizes the whole image, so that a crop rectangle would no longer fit its result. */
function getDecoderOptions(options: DecodeOptions): ImageOptions {
  return isCropped(options) ? { ...options, width: undefined, height: undefined } : options;
}

async function encodeImage(decoded: ImageData, options: EncodeOptions = {}): Promise<Bytes> {
  return release(await encodeCanvas(createCanvas(decoded, { offscreen: true }), options));
}

async function orientImage(source: ImageData, orientation: ExifOrientation): Promise<ImageData> {
  if (orientation === ExifOrientation.NORMAL || orientation === ExifOrientation.UNDEFINED) {
    return source;
  }
  const isSwap = ExifOrientation.isSwap(orientation);
  const width = isSwap ? source.height : source.width;
  const height = isSwap ? source.width : source.height;
  const target = createImageData(width, height);

  const from = toWords(source);
  const to = toWords(target);
  const toIndex = createIndexFunction(orientation, width, height, source.width);
  for (let y = 0, i = 0; y < height; y++) {
    const step = toIndex(1, y) - toIndex(0, y);
    for (let x = 0, j = toIndex(0, y); x < width; x++, i++, j += step) to[i] = from[j];
  }
  return release(target);
}

/** One word a pixel. */
function toWords({ data }: ImageData): Uint32Array {
  return new Uint32Array(data.buffer, data.byteOffset, data.length / 4);
}

/** Tells for a column and row of the upright image where its pixel is stored. */
function createIndexFunction(
  orientation: ExifOrientation,
  width: number,
  height: number,
  stride: number,
): (x: number, y: number) => number {
  const [right, bottom] = [width - 1, height - 1];
  switch (orientation) {
    case ExifOrientation.FLIP_HORIZONTAL:
      return (x, y) => y * stride + right - x;
    case ExifOrientation.ROTATE_180:
      return (x, y) => (bottom - y) * stride + right - x;
    case ExifOrientation.FLIP_VERTICAL:
      return (x, y) => (bottom - y) * stride + x;
    case ExifOrientation.TRANSPOSE:
      return (x, y) => x * stride + y;
    case ExifOrientation.ROTATE_90:
      return (x, y) => (right - x) * stride + y;
    case ExifOrientation.TRANSVERSE:
      return (x, y) => (right - x) * stride + bottom - y;
    case ExifOrientation.ROTATE_270:
      return (x, y) => x * stride + bottom - y;
    default:
      return (x, y) => y * stride + x;
  }
}

async function resizeImage(
  encoded: EncodedSource,
  options: DecodeOptions & EncodeOptions = {},
): Promise<Bytes> {
  return encodeImage(await decodeImage(encoded, options), options);
}

export const workerFunctions = {
  ping,
  decodeImage,
  encodeImage,
  orientImage,
  resizeImage,
  optimizeJPEG: async (encoded: Bytes, options?: OptimizeOptions) =>
    release(await optimizeJPEG(encoded, options)),
};
