/*
 * Shares a number of pictures out among the pages of a run by seeded random draws. Setup derives
 * the seed, the pages and the planned sums from the shape, and the later steps read these fields,
 * so it has to run first. Each count in the window then gets several attempts: pages are drawn one
 * after another around the mean still left, and the total is corrected towards the count. Attempts
 * that miss it or repeat an accepted one are dropped.
 */
import {
  RELATIVE_PICTURE_COUNT_CORRECTION_WINDOW_SIZE as CORRECTION_WINDOW,
  GENERATION_REPETIONS_PER_PICTURE_COUNT as REPETITIONS,
  RELATIVE_PICTURE_COUNT_VARIANCE as VARIANCE,
  RELATIVE_PICTURE_COUNT_WINDOW_SIZE as WINDOW,
} from "../constants";
import {
  countPictures,
  type LayoutTypeSequence,
  type PerPage,
} from "../sequences/layout-type-sequence";
import type { PageType } from "../sequences/page-types";
import type { LayoutAvailabilities } from "../smartpage/layout-availabilities";
import { RandomGenerator } from "../smartpage/random-generator";
import { Distribution, PageEntry } from "./distribution";

/**
 * Tried in this order with one shared random generator, so reordering them changes the draws and
 * the order of the results.
 */
const VARIANCE_FACTORS = [1, 2, 0.5, 4, 0.25];

/** A run of single pages in a book of `step` of them, and the pictures per page that it is planned with. */
export interface RunShape extends PerPage {
  readonly step: number;
  readonly pageCount: number;
  readonly start: number;
}

export type AvailabilitiesOf = (type: PageType) => LayoutAvailabilities;

/** The picture counts for which distributions are made, around the planned one. */
export function getCountWindow(planned: number): [min: number, max: number] {
  // With a WINDOW of 0.5, a plan of 7 gives 3 to 11: 3.5 rounded down and 10.5 rounded up. The
  // lower end never falls below one picture.
  return [Math.max(1, Math.floor(planned * WINDOW)), Math.ceil(planned * (1 + WINDOW))];
}

/** Makes distributions by chance, and always the same ones for a shape. */
export class Generator {
  /**
   * Entries by page type and then by count. Distributions share them, so a correction has to
   * replace an entry, never alter it.
   */
  private readonly dataCache = new Map<PageType, PageEntry[]>();
  private randomGenerator = new RandomGenerator(0);
  /** Of the run that is set up, without the empty ones. */
  private pages: readonly PageType[] = [];
  private singlePagePictureCountMeanSum = 0;
  private doublePagePictureCountMeanSum = 0;
  private totalPictureCountMean = 0;
  private minPictureCount = 0;
  private maxPictureCount = 0;
  private maxPictureCountChange = 0;

  constructor(readonly getLayoutAvailabilities: AvailabilitiesOf) {}

  /** By picture count, for the whole window; nothing when the asked count lies outside it. */
  generate(sequence: LayoutTypeSequence, pictureCount: number, shape: RunShape): Distribution[][] {
    this.setup(sequence, shape);
    if (pictureCount < this.minPictureCount || pictureCount > this.maxPictureCount) return [];
    const result: Distribution[][] = [];
    for (let count = this.minPictureCount; count <= this.maxPictureCount; count++) {
      // Indexed by the count itself, which leaves holes below the minimum. The counts draw from
      // one random stream, so the whole window is made in fixed order, whichever count was asked
      // for.
      result[count] = this.createDistributions(count);
    }
    return result;
  }

  /** Starts the draws anew, so that nothing that was generated before has a say. */
  setup(sequence: LayoutTypeSequence, { step, pageCount, start, single, double }: RunShape): void {
    // The picture count is left out of the seed, as one setup serves the whole window.
    const seed = nuvel.string.crc32([step, pageCount, start, single, double].join(""));
    this.randomGenerator = new RandomGenerator(seed);
    this.pages = sequence.getRun(start, pageCount).filter((type) => !type.isEmpty());
    const [from, to] = [start, start + pageCount - 1].map((i) => sequence.mapSinglePageIndex(i));
    const plan = (perPage: PerPage) => sequence.computeInterval(countPictures(perPage), from, to);
    this.singlePagePictureCountMeanSum = plan({ single, double: 0 });
    this.doublePagePictureCountMeanSum = plan({ single: 0, double });
    this.totalPictureCountMean = plan({ single, double });
    [this.minPictureCount, this.maxPictureCount] = getCountWindow(this.totalPictureCountMean);
    this.maxPictureCountChange = CORRECTION_WINDOW * Math.abs(Math.max(single, double));
  }

  private createDistributions(count: number): Distribution[] {
    const accepted: Distribution[] = [];
    for (const factor of VARIANCE_FACTORS) {
      for (let i = 0; i < REPETITIONS; i++) {
        const distribution = this.createDistribution(count, factor);
        // Correction comes before the comparison, because different draws can end up equal once
        // they are corrected.
        if (!distribution || this.fixDistribution(distribution, count) !== 0) continue;
        if (!accepted.some((other) => other.equals(distribution))) accepted.push(distribution);
      }
    }
    return accepted;
  }

  private createDistribution(count: number, factor: number): Distribution | null {
    const { pages } = this;
    // Scales the plan to the count. With 4 pictures planned on singles and 6 on doubles, a count
    // of 15 gives a scale of 1.5: singles get 15 - 9 = 6 and doubles 15 - 6 = 9.
    const scale = count / this.totalPictureCountMean;
    const doubles = pages.filter((type) => type.isDouble()).length;
    const forSingles = {
      pictures: count - scale * this.doublePagePictureCountMeanSum,
      pages: pages.length - doubles,
    };
    const forDoubles = {
      pictures: count - scale * this.singlePagePictureCountMeanSum,
      pages: doubles,
    };
    const distribution = new Distribution();
    for (const type of pages) {
      const left = type.isDouble() ? forDoubles : forSingles;
      // The mean is taken anew from what is left, so a page that drew many pictures lowers the
      // mean for the later ones of its group.
      const mean = left.pictures / left.pages;
      const drawn = this.computeRandomPictureCount(mean, mean * VARIANCE * factor, type);
      if (drawn === null) return null;
      distribution.addData(this.getEntry(drawn, type));
      left.pictures -= drawn;
      left.pages--;
    }
    return distribution;
  }

  private computeRandomPictureCount(mean: number, spread: number, type: PageType): number | null {
    const wanted = mean + spread * (2 * this.randomGenerator.random() - 1);
    return this.getLayoutAvailabilities(type).findNearestAvailability(wanted);
  }

  /** Moves pages, chosen by chance, by ever larger steps towards the count. Returns the difference left. */
  private fixDistribution(distribution: Distribution, count: number): number {
    const maxChange = this.maxPictureCountChange;
    let difference = count - distribution.getTotalPictureCount();
    const direction = Math.sign(difference);
    // Steps are measured from the counts as first drawn, so a larger step replaces a smaller one
    // instead of adding to it. A lone page with 3 pictures and a count of 5 goes to 4 at step 1,
    // then to 5 at step 2.
    const drawn = [...distribution.entries];
    for (let step = direction; difference !== 0 && Math.abs(step) <= maxChange; step += direction) {
      const candidates = [...drawn.keys()];
      while (difference !== 0 && candidates.length > 0) {
        const [i] = candidates.splice(
          Math.round(this.randomGenerator.random() * (candidates.length - 1)),
          1,
        );
        const [corrected, type] = [drawn[i].getPictureCount() + step, drawn[i].getPageType()];
        // Negative steps must not empty a page, and a count without layouts leaves the page as it
        // is.
        if (corrected < 1 || !this.getLayoutAvailabilities(type).hasLayouts(corrected)) continue;
        // Subtracts only the change from the current entry, which an earlier step may have moved
        // already. This can overshoot zero, and the caller then rejects the distribution.
        difference -= corrected - distribution.getData(i).getPictureCount();
        distribution.setData(i, this.getEntry(corrected, type));
      }
    }
    return difference;
  }

  private getEntry(count: number, type: PageType): PageEntry {
    const entries = this.dataCache.get(type) ?? [];
    this.dataCache.set(type, entries);
    entries[count] ??= new PageEntry(count, type);
    return entries[count];
  }
}
