/*
 * Decides which page counts the search tries. One way estimates a centre from the picture count
 * and the means and fans out from there; the other passes a fixed page count through. Steps have
 * to be set before initialization builds the sequences, while means and ratio are read anew for
 * each pass.
 */
import {
  LAYOUT_USAGE_DOUBLEPAGES,
  LAYOUT_USAGE_ONESIDED_PAGES,
  LAYOUT_USAGE_SINGLEPAGES,
  LayoutTypeSequences,
  type PerPage,
} from "../sequences/layout-type-sequence";
import { ArrangerCore, getSinglePageStepStatistics, type SearchPlan } from "./arranger-core";

/** Arranges for a mean number of pictures on a page, and chooses the page count. */
export class ArrangerMeanVariance extends ArrangerCore {
  singlePagePictureCountMean = 1;
  doublePagePictureCountMean = 2;

  setSinglePageSteps(steps: readonly number[]): void {
    this.singlePageSteps = steps;
  }

  protected override prepare(
    steps: readonly number[],
    pictureCount: number,
    preferredStep?: number,
  ) {
    const findNearest = ({ single, double }: PerPage) => {
      const step = this.sequences.findNearestPageStep(steps, pictureCount, single, double);
      if (step === null) throw new nuvel.FatalError("Internal error, arrangement failed");
      return step;
    };
    const means = {
      single: this.singlePagePictureCountMean,
      double: this.doublePagePictureCountMean,
    };
    const { max, minGap, maxGap } = getSinglePageStepStatistics(steps);
    const center = preferredStep ?? findNearest(means);
    // A layout without frames makes the minimum 0, but no page of an arrangement takes one.
    const minima = {
      single: Math.max(1, this.minima.single),
      double: Math.max(1, this.minima.double),
    };
    // Pages filled to the caps give the smallest book, pages at the minima the largest. The range
    // always includes the centre below, and reaches one widest gap further above, but not past the
    // largest step.
    const lower = Math.min(center, findNearest(this.caps));
    const upper = Math.min(max, findNearest(minima) + maxGap);
    return {
      steps: LayoutTypeSequences.computeSurroundingSinglePageSteps(center, lower, upper, steps),
      ratio: means.double / means.single,
      radius: minGap,
      maxDummies: this.countPicturesToFill(maxGap) - 1,
    };
  }

  /**
   * Double pages count as two and one-sided ones have an empty back, so both halve the count: with
   * a minimum of 2, 12 pages take 24 pictures on single pages and 12 one-sided.
   */
  private countPicturesToFill(pageCount: number): number {
    switch (this.layoutUsage) {
      case LAYOUT_USAGE_SINGLEPAGES:
        return pageCount * this.minima.single;
      case LAYOUT_USAGE_DOUBLEPAGES:
        return (pageCount / 2) * this.minima.double;
      case LAYOUT_USAGE_ONESIDED_PAGES:
        return (pageCount / 2) * this.minima.single;
      default:
        throw new nuvel.IllegalEnumError("Unhandled layout usage");
    }
  }
}

/** Arranges onto a given number of pages. */
export class ArrangerSinglePageCount extends ArrangerCore {
  private pictureCountRatio = 2;

  setSinglePageCount(count: number): void {
    this.singlePageSteps = [count];
  }

  setPictureCountRatio(ratio: number): void {
    this.pictureCountRatio = ratio;
  }

  protected override prepare(steps: readonly number[]): SearchPlan {
    // Asks for no fillers itself, but the layouts' own empty count may still allow some.
    return { steps, ratio: this.pictureCountRatio, radius: 0, maxDummies: 0 };
  }
}
