import { isArrayLike } from "@/zirca/array";
import { IllegalArgumentError } from "@/zirca/errors";
import type { Bytes } from "../Bytes";
import { ComparisonMethod, DEFAULT_COMPARISON_METHOD, measure } from "./ComparisonMethod";
import type { Decoder } from "./compareImage";
import { defish } from "./metrics/defish";
import { grayscale } from "./metrics/grayscale";
import { DEFAULT_QUALITY_PRESET, getTarget, type QualityPreset } from "./QualityPreset";

export const DEFAULT_ATTEMPTS = 6;
export const DEFAULT_JPEG_MIN = 60;
export const DEFAULT_JPEG_MAX = 99;
export const DEFAULT_DEFISH_STRENGTH = 0;
export const DEFAULT_DEFISH_ZOOM = 1;

/** `quality` goes from 0 to 1; `final` marks the last attempt. */
export type Encoder = (image: ImageData, quality: number, final: boolean) => Promise<Bytes>;

export interface CompressProgress {
  readonly width: number;
  readonly height: number;
  readonly originalSize: number;
  /** The bytes of the last candidate; 0 before the first, as are `quality` and `metric`. */
  readonly size: number;
  readonly attemptsLeft: number;
  readonly quality: number;
  readonly minQuality: number;
  readonly maxQuality: number;
  readonly target: number;
  readonly metric: number;
}

export interface CompressOptions {
  /** The bytes of the file to replace; 0 when it isn't known, and no candidate is too large. */
  readonly originalSize?: number;
  readonly method?: ComparisonMethod;
  readonly preset?: QualityPreset;
  /** Replaces the preset's target. */
  readonly target?: number;
  /** The most candidates to encode. */
  readonly attempts?: number;
  /** The range of qualities to search, within 0 to 100. */
  readonly jpegMin?: number;
  readonly jpegMax?: number;
  readonly defishStrength?: number;
  readonly defishZoom?: number;
  readonly onProgress?: (progress: CompressProgress) => void;
}

/**
 * Searches by bisection for the lowest quality whose result still comes close enough to the
 * original. Gives the last candidate, or null when it would not be smaller than the file that it
 * replaces, or when the image is too small to be compared. Defishing changes the original's pixels.
 */
export async function compressJPEG(
  original: ImageData,
  decode: Decoder<Bytes>,
  encode: Encoder,
  options: CompressOptions = {},
): Promise<Bytes | null> {
  const {
    originalSize = 0,
    method = DEFAULT_COMPARISON_METHOD,
    preset = DEFAULT_QUALITY_PRESET,
    target = getTarget(method, preset),
    attempts = DEFAULT_ATTEMPTS,
    jpegMin = DEFAULT_JPEG_MIN,
    jpegMax = DEFAULT_JPEG_MAX,
    defishStrength = DEFAULT_DEFISH_STRENGTH,
    defishZoom = DEFAULT_DEFISH_ZOOM,
    onProgress,
  } = options;
  if (jpegMin > jpegMax) {
    throw new IllegalArgumentError(
      "Maximum JPEG quality must not be smaller than minimum JPEG quality!",
    );
  }

  const { width, height } = original;
  let min = jpegMin;
  let max = jpegMax;
  let attemptsLeft = attempts;
  const report = (quality: number, size: number, metric: number) =>
    onProgress?.({
      width,
      height,
      originalSize,
      size,
      attemptsLeft,
      quality,
      minQuality: min,
      maxQuality: max,
      target,
      metric,
    });
  const isTooLarge = (candidate: Bytes) => originalSize > 0 && candidate.length >= originalSize;

  report(0, 0, 0);
  if (defishStrength !== 0) {
    const pixels = original.data;
    defish(pixels.slice(), pixels, width, height, 4, defishStrength, defishZoom);
  }
  const reference = grayscale(original);

  attemptsLeft--;
  for (; attemptsLeft >= 0; attemptsLeft--) {
    const quality = Math.trunc(min + (max - min) / 2);
    if (min === max) attemptsLeft = 0;

    const candidate = await encode(original, quality / 100, attemptsLeft === 0);
    const gray = grayscale(await decode(candidate));
    const metric = measure(method, reference, gray, width, height);
    report(quality, candidate.length, metric);
    // An image that cannot be compared must not pass as equal to its worst copy.
    if (!Number.isFinite(metric)) return null;

    const isBelowTarget = metric < target;
    if (isBelowTarget && isTooLarge(candidate)) return null;
    // For the pixel error, below the target is better than needed.
    if (isBelowTarget === (method === ComparisonMethod.MPE)) max = Math.max(quality - 1, min);
    else min = Math.min(quality + 1, max);

    if (attemptsLeft === 0) return isTooLarge(candidate) ? null : candidate;
  }
  return null;
}

/** The same search on an encoded image. */
export async function recompressJPEG<Source>(
  source: Source,
  decode: Decoder<Source | Bytes>,
  encode: Encoder,
  options: CompressOptions = {},
): Promise<Bytes | null> {
  const originalSize = options.originalSize ?? (isArrayLike(source) ? source.length : 0);
  return compressJPEG(await decode(source), decode, encode, { ...options, originalSize });
}
