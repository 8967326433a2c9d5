import type { ProgressCallback } from "./UpdateService";

export interface UpdateProgress {
  /** From 0 to 100; -1 when nobody knows. */
  readonly totalPercentage: number;
  readonly stepTitleKey: string;
}

export const startingProgress: UpdateProgress = {
  totalPercentage: -1,
  stepTitleKey: "qem.update.progress.DOWNLOAD_PREPARE",
};

/** Some reports leave the step as it is. */
export function toUpdateProgress(
  previous: UpdateProgress,
  ...[progress, messageKey]: Parameters<ProgressCallback>
): UpdateProgress {
  return {
    totalPercentage: progress > 0 ? progress * 100 : progress,
    stepTitleKey: messageKey || previous.stepTitleKey,
  };
}

/** In megabytes, rounded up. */
export function getDownloadSize(update: qem.update.Update): number {
  return Math.ceil(update.fileSize / 1048576);
}
