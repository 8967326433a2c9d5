import type { Composition } from "@/composer/composition/Composition";
import type { Page } from "@/composer/composition/Page";
import { PrintQuality } from "@/composer/composition/PrintQuality";
import { View2D } from "@/composer/model/View2D";

export interface PictureQualityMetrics {
  readonly pictureElementId: string;
  readonly isEmpty: boolean;
  readonly isBadQuality: boolean;
  readonly isZoomed: boolean;
  /** The pixels that the whole picture needs for its place. */
  readonly minPictureWidth: number;
  readonly minPictureHeight: number;
}

/** The print resolution is in pixels per millimetre. */
export function collectPictureQualityMetrics(
  checkedElement: View2D | Page | Composition,
  printResolution: number,
): PictureQualityMetrics[] {
  const owners = checkedElement instanceof View2D ? checkedElement.getPages() : [checkedElement];
  return owners
    .flatMap((owner) => owner.getPictureElements())
    .map((element) => {
      const bestSize = element.getBestPictureSize(printResolution);
      return {
        pictureElementId: element.getId(),
        isEmpty: element.isEmpty(),
        isBadQuality: element.getPrintQuality(printResolution) === PrintQuality.BAD,
        isZoomed: element.getCropZoom() > 0,
        minPictureWidth: Math.floor(bestSize.getWidth()),
        minPictureHeight: Math.floor(bestSize.getHeight()),
      };
    });
}

/** What to tell the user about one or more pictures of bad quality that are in sight. */
export function describeBadQuality(bad: readonly PictureQualityMetrics[]): string {
  if (bad.some(({ isZoomed }) => isZoomed)) {
    return nuvel.message("app.printQualityIndicator.popOver.badZoomed");
  }
  const area = (metrics: PictureQualityMetrics) =>
    metrics.minPictureWidth * metrics.minPictureHeight;
  const largest = bad.reduce((taken, next) => (area(next) > area(taken) ? next : taken));
  return nuvel.message(
    bad.length === 1
      ? "app.printQualityIndicator.popOver.bad"
      : "app.printQualityIndicator.popOver.multiplePictures.bad",
    `${largest.minPictureWidth}x${largest.minPictureHeight}`,
  );
}
