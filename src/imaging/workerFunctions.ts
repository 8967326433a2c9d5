import { decodeBase64 } from "@/zirca/base64";
import { IllegalStateError } from "@/zirca/errors";
import {
  type AnyCanvas,
  type AnyCanvasContext2D,
  closeBitmap,
  createCanvas,
  createCanvasContext2D,
  createImageBitmapLike,
  createImageData,
  freeCanvas,
  getImageSize,
  hasImageBitmap,
  type ImageBitmapLike,
  type ImageOptions,
  isOffscreenCanvas,
  resolveCropOptions,
  resolveResizeOptions,
} from "@/zirca/graphics";
import { Dimension } from "@/zirca/math/Dimension";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { isWorkerThread } from "@/zirca/worker/threads";
import { transfer } from "@/zirca/worker/transferable";
import type { Bytes } from "./Bytes";
import { type CompressOptions, compressJPEG } from "./compress/compressJPEG";
import { type GraphicsHost, isHeadless, registerHostTypes } from "./hostTypes";

// All of this runs in the imaging worker or on the page, with values that a message can carry.

if (isHeadless()) registerHostTypes(globalThis as GraphicsHost);

export type EncodedSource = Parameters<typeof createImageBitmapLike>[0];

export interface DecodeOptions extends ImageOptions {
  /** Applied after cropping and resizing, which go by the stored image. */
  readonly orientation?: ExifOrientation;
}

export type EncodeOptions = Pick<ImageOptions, "encoderType" | "encoderOptions">;

export interface OptimizeOptions extends ImageOptions, CompressOptions {
  /** The size that the file's container tells. */
  readonly originalWidth?: number;
  readonly originalHeight?: number;
  /** A fixed quality from 0 to 1 instead of the search for a good one. */
  readonly compressionQuality?: number;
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
  const { cropX, cropY, cropWidth, cropHeight } = options;
  const isCropped = [cropX, cropY, cropWidth, cropHeight].some((value) => value !== undefined);
  return isCropped ? { ...options, width: undefined, height: undefined } : options;
}

async function encodeImage(decoded: ImageData, options: EncodeOptions = {}): Promise<Bytes> {
  return release(await encodeCanvas(createCanvas(decoded, { offscreen: true }), options));
}

async function encodeCanvas(canvas: AnyCanvas, options: EncodeOptions): Promise<Bytes> {
  const { encoderType: type, encoderOptions: quality } = options;
  if (isOffscreenCanvas(canvas)) {
    const blob = await canvas.convertToBlob({ type, quality });
    return new Uint8Array(await blob.arrayBuffer());
  }
  const url = canvas.toDataURL(type, quality);
  return decodeBase64(url, url.indexOf(",") + 1);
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

/** A smaller JPEG file that looks the same, or null when there is none. */
async function optimizeJPEG(encoded: Bytes, options: OptimizeOptions = {}): Promise<Bytes | null> {
  if (!hasImageBitmap()) return null;
  const { originalWidth, originalHeight, compressionQuality } = options;
  const declaredSize =
    originalWidth && originalHeight ? new Dimension(originalWidth, originalHeight) : null;
  // Encoding all pixels once more at a fixed quality would only lose some of it.
  const isLeft = (size: Dimension) =>
    compressionQuality !== undefined && resolveCopy(size, options).size.equals(size);
  if (declaredSize && isLeft(declaredSize)) return null;

  const photo = await createImageBitmapLike(encoded);
  const size = getImageSize(photo);
  const isExpected = declaredSize?.equals(size) ?? !isLeft(size);
  const drawing = isExpected ? drawCopy(photo, options) : Promise.resolve(null);
  const context = await drawing.finally(() => closeBitmap(photo));
  if (!context) return null;

  const { canvas } = context;
  const encode = (encoderOptions: number) =>
    encodeCanvas(canvas, { encoderType: "image/jpeg", encoderOptions });
  try {
    if (compressionQuality !== undefined) {
      const copy = await encode(compressionQuality);
      return copy.length < encoded.length ? release(copy) : null;
    }
    const encodePixels = (pixels: ImageData, quality: number) => {
      context.putImageData(pixels, 0, 0);
      return encode(quality);
    };
    const pixels = context.getImageData(0, 0, canvas.width, canvas.height);
    const searchOptions = { ...options, originalSize: encoded.length };
    return release(await compressJPEG(pixels, decodeImage, encodePixels, searchOptions));
  } finally {
    freeCanvas(canvas);
  }
}

/** The part of an image that is copied, and the size of its copy. */
function resolveCopy(imageSize: Dimension, options: ImageOptions) {
  const crop = resolveCropOptions(options, imageSize);
  return { crop, size: resolveResizeOptions(options, crop.getSize()) };
}

async function drawCopy(
  photo: ImageBitmapLike,
  options: ImageOptions,
): Promise<AnyCanvasContext2D> {
  const { crop, size } = resolveCopy(getImageSize(photo), options);
  const { x, y, width, height } = crop.toJSON();
  // A canvas in Firefox leaves out most pixels of what it draws smaller, and breaks fine lines.
  const copy = await createImageBitmap(photo, x, y, width, height, {
    resizeWidth: size.getWidth(),
    resizeHeight: size.getHeight(),
    resizeQuality: options.resizeQuality,
  });
  const context = createCanvasContext2D(copy, { offscreen: true });
  closeBitmap(copy);
  // When iPhones run out of memory for canvases, they give one that stays blank, and say nothing. Browsers that hide
  // which device they run on give random pixels. Of a photo, no pixel is see-through.
  const { data } = context.getImageData(0, 0, 1, Math.min(size.getHeight(), 32));
  if (data.some((value, index) => index % 4 === 3 && value < 250)) {
    freeCanvas(context.canvas);
    throw new IllegalStateError("The photo's canvas is blank for want of memory, or hidden");
  }
  return context;
}

export const workerFunctions = {
  ping,
  decodeImage,
  encodeImage,
  orientImage,
  resizeImage,
  optimizeJPEG,
};
