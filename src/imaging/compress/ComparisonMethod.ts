import { IllegalArgumentError } from "@/zirca/errors";
import { meanPixelError } from "./metrics/meanPixelError";
import { iqa_ms_ssim } from "./metrics/msSSIM";
import { smallfry_metric } from "./metrics/smallfry";
import { iqa_ssim } from "./metrics/ssim";

/** How two images are compared. Only for `MPE` does a smaller value mean a closer match. */
export enum ComparisonMethod {
  SSIM = 0,
  MS_SSIM = 1,
  SMALLFRY = 2,
  /** The mean pixel error. */
  MPE = 3,
}

export const DEFAULT_COMPARISON_METHOD = ComparisonMethod.SSIM;

/** Compares two grey images of the same size. One too small for the method gives no finite value. */
export function measure(
  method: ComparisonMethod,
  reference: Uint8Array,
  compared: Uint8Array,
  width: number,
  height: number,
): number {
  switch (method) {
    case ComparisonMethod.SSIM:
      return iqa_ssim(reference, compared, width, height, width, false);
    case ComparisonMethod.MS_SSIM:
      return iqa_ms_ssim(reference, compared, width, height, width);
    case ComparisonMethod.SMALLFRY:
      return smallfry_metric(reference, compared, width, height);
    case ComparisonMethod.MPE:
      return meanPixelError(reference, compared, width, height, 1);
    default:
      throw new IllegalArgumentError(`Unknown comparison method: ${method}`);
  }
}
