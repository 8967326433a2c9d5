import { clamp } from "@/zirca/math";
import type { Bytes } from "../Bytes";
import { ComparisonMethod, measure } from "./ComparisonMethod";
import { beginSearch, type CompressOptions } from "./compressJPEG";
import type { GrayImage } from "./grayImages";
import type { PhotoSamples } from "./PhotoSamples";
import { predictQuality } from "./predictQuality";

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
  original: GrayImage,
  samples: PhotoSamples,
  encode: (quality: number) => Promise<Bytes>,
  decode: (encoded: Bytes) => Promise<GrayImage>,
  options: PhotoOptions = {},
): Promise<Bytes | null> {
  const { originalQuality, onProgress } = options;
  const search = beginSearch(original, ComparisonMethod.SSIM, options);
  const { width, height, originalSize } = search;
  const allowed = 1 - search.target;
  const isFile = originalQuality !== undefined;
  if (originalQuality) {
    const highest = Math.floor(100 - COARSER * (100 - 100 * originalQuality));
    search.maxQuality = Math.min(highest, search.maxQuality);
  }
  onProgress?.({ ...search });
  if (search.maxQuality < search.minQuality || search.attemptsLeft <= 0) return null;
  if (originalQuality && (await samples.getLoss(search.maxQuality)) > TOLERANCE * allowed)
    return null;

  const findQuality = (loss: number) =>
    samples.findQuality(search.minQuality, search.maxQuality, loss);
  let good: Bytes | null = null;
  let quality = await findQuality(allowed);
  while (good === null || quality < search.maxQuality) {
    const candidate = await encode(quality / 100);
    const copy = await decode(candidate);
    const size = candidate.length;
    const metric = measure(ComparisonMethod.SSIM, original.data, copy.data, width, height);
    const attemptsLeft = Math.floor(search.attemptsLeft / 2);
    onProgress?.({ ...Object.assign(search, { quality, size, metric, attemptsLeft }) });
    if (originalSize > 0 && size >= originalSize) return null;

    const loss = 1 - metric;
    const isGood = loss <= allowed;
    if (isGood) [good, search.maxQuality] = [candidate, quality];
    else if (quality === search.maxQuality) return isFile ? null : candidate;
    else search.minQuality = quality + 1;
    const seen = await samples.getLoss(quality);
    if (loss <= MISSED * seen) quality = await findQuality((allowed * seen) / loss);
    else if (!isGood) {
      const predicted = predictQuality(quality, loss, allowed);
      quality = clamp(predicted, search.minQuality, search.maxQuality);
    }
  }
  return good;
}
