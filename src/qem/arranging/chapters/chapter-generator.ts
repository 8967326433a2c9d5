/*
 * Splits pictures into chapters at the pauses between their time stamps. Each picture travels with
 * its EXIF time stamp through the clustering, which answers with the indexes at which runs start.
 * Each run then becomes a chapter that keeps the given order.
 */
import { Clustering, Data } from "../../clustering";
import {
  CERTAIN_CHAPTER_GAP,
  CHAPTER_GAP_FACTOR,
  MAX_CHAPTER_LENGTH,
  MIN_CHAPTER_GAP,
} from "../constants";
import type { OrientedPictureDescriptor } from "../smartpage/picture-descriptor";

/** Pictures that were taken close together, and get pages of their own. */
export class Chapter {
  constructor(readonly pictures: readonly OrientedPictureDescriptor[]) {}

  getPictureCount(): number {
    return this.pictures.length;
  }

  getPictureDescriptor(index: number): OrientedPictureDescriptor {
    return this.pictures[index];
  }
}

export class ChapterGenerator {
  private readonly clustering = new Clustering({
    minGap: MIN_CHAPTER_GAP,
    gapFactor: CHAPTER_GAP_FACTOR,
    certainGap: CERTAIN_CHAPTER_GAP,
    maxLength: MAX_CHAPTER_LENGTH,
  });

  generate(descriptors: readonly OrientedPictureDescriptor[]): Chapter[] {
    const data = descriptors.map((each) => new Data(each.getExifTimestamp(), each));
    return this.clustering.cluster(data).map((start, i, starts) => {
      // The last run has no next start, so slice takes the rest: starts 0 and 5 of 8 pictures give
      // 0 to 4 and 5 to 7.
      const run = data.slice(start, starts[i + 1]);
      return new Chapter(run.map((datum) => datum.getReference()));
    });
  }
}
