import { IllegalStateError } from "@/zirca/errors";
import {
  type AnyCanvas,
  type AnyCanvasContext2D,
  closeBitmap,
  createCanvasContext2D,
  createImageBitmapLike,
  createImageData,
  freeCanvas,
  getImageSize,
  hasImageBitmap,
  type ImageBitmapLike,
  type ImageOptions,
  resolveResizeOptions,
} from "@/zirca/graphics";
import { Dimension } from "@/zirca/math/Dimension";
import type { Bytes } from "./Bytes";
import { ComparisonMethod, DEFAULT_COMPARISON_METHOD } from "./compress/ComparisonMethod";
import { compressJPEG } from "./compress/compressJPEG";
import { compressPhoto, type PhotoOptions } from "./compress/compressPhoto";
import { decodeGray, decodeStoredGray, type GrayImage, readGray } from "./compress/grayImages";
import { PhotoSamples } from "./compress/PhotoSamples";
import { encodeCanvas } from "./encodeCanvas";

export interface OptimizeOptions extends ImageOptions, PhotoOptions {
  /** The size that the file's container tells. */
  readonly originalWidth?: number;
  readonly originalHeight?: number;
  /** A fixed quality from 0 to 1 instead of the search for a good one. */
  readonly compressionQuality?: number;
}

/** A smaller JPEG file that looks the same, or null when there is none. */
export async function optimizeJPEG(
  encoded: Bytes,
  options: OptimizeOptions = {},
): Promise<Bytes | null> {
  if (!hasImageBitmap()) return null;
  const photo = new PhotoCanvas(encoded, options);
  try {
    const { compressionQuality } = options;
    const isSearch = compressionQuality === undefined;
    // The search begins with the brightness alone, which is there long before the colours.
    const gray = isSearch && photo.isWhole() ? await decodeStoredGray(encoded) : null;
    const isExpected = gray ? photo.hasSize(gray) : await photo.draw();
    if (!isExpected) return null;
    if (isSearch)
      return await searchQuality(photo, gray, { ...options, originalSize: encoded.length });

    // Encoding all pixels once more at a fixed quality would only lose some of it.
    if (photo.isWhole()) return null;
    const resized = await photo.encode(compressionQuality);
    return resized.length < encoded.length ? resized : null;
  } finally {
    photo.free();
  }
}

async function searchQuality(
  photo: PhotoCanvas,
  stored: GrayImage | null,
  options: OptimizeOptions,
): Promise<Bytes | null> {
  const { method = DEFAULT_COMPARISON_METHOD, defishStrength } = options;
  const gray = stored ?? readGray((await photo.draw())!);
  const samples = PhotoSamples.take(gray, encodePixels, decodeGray);
  if (samples && method === ComparisonMethod.SSIM && !defishStrength) {
    const encode = (quality: number) => photo.encode(quality);
    const originalQuality = photo.isWhole() ? (options.originalQuality ?? 0) : undefined;
    return compressPhoto(gray, samples, encode, decodeGray, { ...options, originalQuality });
  }
  const context = (await photo.draw())!;
  const pixels = context.getImageData(0, 0, gray.width, gray.height);
  return compressJPEG(pixels, decodePixels, encodePixels, options);
}

/** The pixels of a JPEG file, in the size that the options say. */
class PhotoCanvas {
  /** The whole file, until a canvas has taken it. */
  private readonly bitmap: Promise<ImageBitmapLike>;
  private canvas: AnyCanvas | null = null;
  private context: AnyCanvasContext2D | null = null;
  private size: Dimension | null = null;

  constructor(
    encoded: Bytes,
    private readonly options: OptimizeOptions,
  ) {
    const { originalWidth, originalHeight } = options;
    if (originalWidth && originalHeight) this.size = new Dimension(originalWidth, originalHeight);
    this.bitmap = createImageBitmapLike(encoded);
    // Whoever needs the pixels meets the failure.
    this.bitmap.catch(() => undefined);
  }

  /** Whether all pixels of the file are kept, as far as its size is known. */
  isWhole(): boolean {
    const { size, options } = this;
    return !!size && !isCropped(options) && resolveResizeOptions(options, size).equals(size);
  }

  hasSize({ width, height }: GrayImage): boolean {
    return !!this.size?.equals(new Dimension(width, height));
  }

  /** Null when the file has another size than its container tells. */
  async draw(): Promise<AnyCanvasContext2D | null> {
    if (this.context) return this.context;
    let bitmap = await this.bitmap;
    const size = getImageSize(bitmap);
    if (this.size?.equals(size) ?? true) {
      const smaller = await shrink(bitmap, size, this.options);
      if (smaller) {
        closeBitmap(bitmap);
        bitmap = smaller;
      }
      this.context = createCanvasContext2D(bitmap, { ...this.options, offscreen: true });
      this.canvas = this.context.canvas;
    }
    this.size = size;
    closeBitmap(bitmap);
    if (this.context) checkPixels(this.context);
    return this.context;
  }

  async encode(quality: number): Promise<Bytes> {
    this.canvas ??= show((await this.bitmap) as ImageBitmap);
    return encodeJPEG(this.canvas, quality);
  }

  free(): void {
    if (this.canvas) freeCanvas(this.canvas);
    this.bitmap.then(closeBitmap, () => undefined);
  }
}

/**
 * The whole photo in the smaller size that is wanted, if any. Drawn smaller, Firefox leaves most pixels out, and fine
 * lines break; its bitmaps count them all.
 */
async function shrink(
  bitmap: ImageBitmapLike,
  size: Dimension,
  options: OptimizeOptions,
): Promise<ImageBitmap | null> {
  const wanted = resolveResizeOptions(options, size);
  if (isCropped(options) || wanted.getWidth() >= size.getWidth()) return null;
  return createImageBitmap(bitmap, {
    resizeWidth: wanted.getWidth(),
    resizeHeight: wanted.getHeight(),
    resizeQuality: "high",
  });
}

/** A canvas that can only be encoded, which saves a copy of all pixels. */
function show(bitmap: ImageBitmap): AnyCanvas {
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
  canvas.getContext("bitmaprenderer")!.transferFromImageBitmap(bitmap);
  return canvas;
}

/**
 * When iPhones run out of memory for canvases, they give one that stays blank, and say nothing. Encoded, the photo
 * would be black.
 */
function checkPixels(context: AnyCanvasContext2D): void {
  const [, , , alpha] = context.getImageData(0, 0, 1, 1).data;
  if (alpha === 0) throw new IllegalStateError("There is no memory left for the photo's canvas");
}

function encodeJPEG(canvas: AnyCanvas, encoderOptions: number): Promise<Bytes> {
  return encodeCanvas(canvas, { encoderType: "image/jpeg", encoderOptions });
}

/** Whether the options name a part of the image. */
export function isCropped({ cropX, cropY, cropWidth, cropHeight }: ImageOptions): boolean {
  return [cropX, cropY, cropWidth, cropHeight].some((value) => value !== undefined);
}

async function encodePixels(image: ImageData, quality: number): Promise<Bytes> {
  const context = createCanvasContext2D(image, { offscreen: true });
  try {
    return await encodeJPEG(context.canvas, quality);
  } finally {
    freeCanvas(context.canvas);
  }
}

async function decodePixels(encoded: Bytes): Promise<ImageData> {
  const bitmap = await createImageBitmapLike(encoded);
  try {
    return createImageData(bitmap);
  } finally {
    closeBitmap(bitmap);
  }
}
