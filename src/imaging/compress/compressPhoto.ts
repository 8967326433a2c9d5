import { clamp } from "@/zirca/math";
import type { Bytes } from "../Bytes";
import { ComparisonMethod, measure } from "./ComparisonMethod";
import {
  type CompressOptions,
  DEFAULT_ATTEMPTS,
  DEFAULT_JPEG_MAX,
  DEFAULT_JPEG_MIN,
} from "./compressJPEG";
import type { GrayImage } from "./grayImages";
import type { PhotoSamples } from "./PhotoSamples";
import { predictQuality } from "./predictQuality";
import { DEFAULT_QUALITY_PRESET, getTarget } from "./QualityPreset";

export interface PhotoOptions extends CompressOptions {
  /** That of the file itself, from 0 to 1, or 0 when it isn't known. Absent where the file has other pixels. */
  readonly originalQuality?: number;
}

/** Steps so many times as coarse as the file's save about a tenth of its bytes. With less to win, it stays as it is. */
const COARSER = 1.4;
/** How much more than the whole photo its samples may lose. */
const TOLERANCE = 1.2;
/** Where the samples lose so many times less than the whole photo, they have missed its detail. */
const MISSED = 2;

/**
 * Searches for the lowest quality in which a large photo still comes close enough to the original. The samples tell where
 * it lies, and the whole photo, compressed once or twice, whether they are right. Null when the file does better as it is.
 */
export async function compressPhoto(
  { data: reference, width, height }: GrayImage,
  samples: PhotoSamples,
  encode: (quality: number) => Promise<Bytes>,
  decode: (encoded: Bytes) => Promise<GrayImage>,
  options: PhotoOptions = {},
): Promise<Bytes | null> {
  const {
    originalSize = 0,
    originalQuality,
    preset = DEFAULT_QUALITY_PRESET,
    target = getTarget(ComparisonMethod.SSIM, preset),
    attempts = DEFAULT_ATTEMPTS,
    jpegMin = DEFAULT_JPEG_MIN,
    jpegMax = DEFAULT_JPEG_MAX,
    onProgress,
  } = options;
  const allowed = 1 - target;
  const isFile = originalQuality !== undefined;
  const highest = originalQuality
    ? Math.floor(100 - COARSER * (100 - 100 * originalQuality))
    : jpegMax;
  let min = jpegMin;
  let max = Math.min(highest, jpegMax);
  let attemptsLeft = attempts;
  const report = (quality: number, size: number, metric: number) => {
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
    attemptsLeft = Math.floor(attemptsLeft / 2);
  };
  report(0, 0, 0);
  if (max < min || attempts <= 0) return null;
  if (originalQuality && (await samples.getLoss(max)) > TOLERANCE * allowed) return null;

  let good: Bytes | null = null;
  let quality = await samples.findQuality(min, max, allowed);
  while (good === null || quality < max) {
    const candidate = await encode(quality / 100);
    const copy = await decode(candidate);
    const metric = measure(ComparisonMethod.SSIM, reference, copy.data, width, height);
    report(quality, candidate.length, metric);
    if (originalSize > 0 && candidate.length >= originalSize) return null;

    const loss = 1 - metric;
    const isGood = loss <= allowed;
    if (isGood) [good, max] = [candidate, quality];
    else if (quality === max) return isFile ? null : candidate;
    else min = quality + 1;
    const seen = await samples.getLoss(quality);
    if (loss <= MISSED * seen)
      quality = await samples.findQuality(min, max, (allowed * seen) / loss);
    else if (!isGood) quality = clamp(predictQuality(quality, loss, allowed), min, max);
  }
  return good;
}
