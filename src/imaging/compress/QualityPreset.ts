/*
 * Looks up the value that a compressed image has to reach, by comparison method and preset.
 * `compressJPEG` falls back on it when its options name no target.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import { ComparisonMethod } from "./ComparisonMethod";

/**
 * The numbers are positions in the rows of `TARGETS`, so a new preset needs a value at its place
 * in each row.
 */
export enum QualityPreset {
  LOW = 0,
  MEDIUM = 1,
  HIGH = 2,
  VERY_HIGH = 3,
  ULTRA_HIGH = 4,
}

export const DEFAULT_QUALITY_PRESET = QualityPreset.VERY_HIGH;

/** The value to reach, by preset from the lowest to the highest. */
const TARGETS: Readonly<Record<ComparisonMethod, readonly number[]>> = {
  [ComparisonMethod.SSIM]: [0.999, 0.9999, 0.99995, 0.999975, 0.99999],
  [ComparisonMethod.MS_SSIM]: [0.85, 0.94, 0.96, 0.97, 0.98],
  [ComparisonMethod.SMALLFRY]: [100.75, 102.25, 103.8, 104.65, 105.5],
  [ComparisonMethod.MPE]: [1.5, 1, 0.8, 0.7, 0.6],
};

export function getTarget(method: ComparisonMethod, preset: QualityPreset): number {
  const targets = TARGETS[method];
  if (targets === undefined) {
    throw new IllegalArgumentError(`Unknown comparison method: ${method}`);
  }
  // For example, `SSIM` with `VERY_HIGH`, position 3, gives 0.999975.
  const target = targets[preset];
  if (target === undefined) {
    throw new IllegalArgumentError(
      `Unknown quality preset '${preset}' for comparison method '${ComparisonMethod[method]}'`,
    );
  }
  return target;
}
