/*
 * Finds a page count and a layout for each page so that chapters of pictures fill a book.
 * Subclasses supply the page steps and decide for each pass in which order they are tried. Steps,
 * usage, caps and start page have to be set before the one initialization, and that has to come
 * before arranging. Each attempt shares the pages of a step among the chapters, merges chapters
 * that don't work out, and lays out the pages once they all do. Distributions come from a database
 * that lives as long as the arranger.
 */
import type { Chapter } from "../chapters/chapter-generator";
import {
  CHAPTER_SHORTENING_PERCENTAGE,
  MAX_SHORTENING_ITERATIONS,
  SUGGESTION_BASE,
} from "../constants";
import { Database } from "../distributions/database";
import type { Distribution } from "../distributions/distribution";
import {
  countPictures,
  LAYOUT_USAGE_DOUBLEPAGES,
  LAYOUT_USAGE_ONESIDED_PAGES,
  LAYOUT_USAGE_SINGLEPAGES,
  LayoutTypeSequences,
  type LayoutUsage,
  type PerPage,
  rising,
} from "../sequences/layout-type-sequence";
import { DOUBLE, LEFT, type PageType, RIGHT } from "../sequences/page-types";
import { Filter } from "../smartpage/layout";
import { LayoutAvailabilities } from "../smartpage/layout-availabilities";
import type { SmartPage } from "../smartpage/smart-page";
import { Arrangement } from "./arrangement";
import { type ChapterContext, ChapterContexts } from "./chapter-contexts";
import {
  type Chapters,
  countAll,
  enlargeDummyChapter,
  findPartners,
  type InternalChapter,
  mergeChapters,
  removeDummyChapter,
  repairObviouslyMalformedChapters,
  shortenChapters,
  toInternalChapters,
} from "./internal-chapters";
import {
  constructChapterArrangement,
  MappingUsageStatistics,
  type Suggestions,
} from "./layout-choice";

/**
 * Both flags can be set beside a usable arrangement. The arrangement is null when even the last
 * attempt found none.
 */
export interface ArrangementResult {
  readonly tooFewPictures: boolean;
  readonly picturesDropped: boolean;
  readonly arrangement: Arrangement | null;
}

/** One pass of the search. */
export interface SearchPlan {
  /** In the order in which they are tried. */
  readonly steps: readonly number[];
  /** Pictures on a double page for one on a single page. */
  readonly ratio: number;
  /** How far from the first step the search goes before it merges chapters. */
  readonly radius: number;
  /**
   * How many filler pictures may stand in for empty frames before real ones are dropped. The
   * layouts' own largest empty count can raise this limit.
   */
  readonly maxDummies: number;
}

interface Attempt {
  readonly arrangement: Arrangement | null;
  /** Of the chapters as they were in the end. */
  readonly malformedCount: number;
}

const NO_LAYOUTS = new LayoutAvailabilities([]);

/**
 * Spreads chapters of pictures over the inner pages of a book. Where they fit no page step, it merges chapters,
 * then leaves frames empty, and only then drops pictures.
 */
export abstract class ArrangerCore {
  protected layoutUsage: LayoutUsage = LAYOUT_USAGE_SINGLEPAGES;
  protected singlePageSteps: readonly number[] = [];
  /**
   * Taken in the constructor, before initialization cuts the layouts down to the caps.
   */
  protected readonly minima: PerPage;
  protected caps: PerPage = { single: 0, double: 0 };
  protected sequences!: LayoutTypeSequences;
  private readonly availabilities: readonly LayoutAvailabilities[];
  /** The share of the largest book's frames that may be filled: the search needs room to vary. */
  private readonly relaxationFactor: number;
  private startPageType = RIGHT;
  private chapters: readonly Chapter[] = [];
  private database!: Database;
  private initialized = false;

  constructor(private readonly smartPage: SmartPage) {
    this.availabilities = [LEFT, RIGHT, DOUBLE].map((type) =>
      smartPage.getLayoutAvailabilities(Filter.of(type)),
    );
    const [left, right, double] = this.availabilities;
    const refuse = (limit: string) => {
      const text = `Invalid layout configuration for left and right pages (${limit})`;
      throw new nuvel.ConfigurationError(text);
    };
    // Minimum and strictness are read from the left pages and stand for the right ones too, so
    // both sides have to agree.
    if (left.getMinPictureCount() !== right.getMinPictureCount()) refuse("min");
    if (left.getMaxPictureCount() !== right.getMaxPictureCount()) refuse("max");
    this.minima = { single: left.getMinPictureCount(), double: double.getMinPictureCount() };
    const isStrict = [left, double].every(
      (each) => each.getMinPictureCount() === each.getMaxPictureCount(),
    );
    // With one picture count for each kind of page there is nothing to vary, so all frames may be
    // filled. Otherwise 24 pages of up to five pictures take 96 instead of 120.
    this.relaxationFactor = isStrict ? 1 : 0.8;
  }

  /** Chooses and orders the steps for one pass, around the preferred one when given. */
  protected abstract prepare(
    steps: readonly number[],
    pictureCount: number,
    preferredStep?: number,
  ): SearchPlan;

  getSmartPage(): SmartPage {
    return this.smartPage;
  }

  setStartPageType(type: PageType): void {
    this.startPageType = type;
  }

  setLayoutUsage(usage: LayoutUsage): void {
    this.layoutUsage = usage;
  }

  setSinglePagePictureCountMax(single: number): void {
    this.caps = { ...this.caps, single };
  }

  setDoublePagePictureCountMax(double: number): void {
    this.caps = { ...this.caps, double };
  }

  setChapters(chapters: readonly Chapter[]): void {
    this.chapters = chapters;
  }

  /**
   * An arrow function, because it is handed on as a plain callback and still needs this. The
   * unpacking relies on the order left, right, double from the constructor. Pages that are neither
   * single nor double get no layouts.
   */
  private readonly getAvailabilities = (type: PageType): LayoutAvailabilities => {
    const [left, right, double] = this.availabilities;
    if (type.isLeftOrRight()) return type.isLeft() ? left : right;
    return type.isDouble() ? double : NO_LAYOUTS;
  };

  /**
   * Reads usage, caps, steps and start page once, so later changes to them don't reach the
   * sequences built here. A second call is refused, as the availabilities are reduced in place.
   */
  initialize(): void {
    if (this.initialized) throw new nuvel.IllegalStateError("Already initialized!");
    for (const type of [LEFT, RIGHT, DOUBLE]) {
      this.getAvailabilities(type).reduce(countPictures(this.caps)(type));
    }
    // With the smaller steps too, to which a book of too few pictures shrinks.
    const smaller = Array.from({ length: rising(this.singlePageSteps)[0] ?? 0 }, (_, i) => i + 1);
    // Steps 12 and 24 give sequences for 1 to 12 and for 24.
    const steps = rising([...smaller, ...this.singlePageSteps]);
    this.sequences = new LayoutTypeSequences(steps, this.layoutUsage, this.startPageType);
    this.database = new Database(this.sequences, this.getAvailabilities);
    this.initialized = true;
  }

  /**
   * Asked after the caps have been applied, since they can leave a needed kind of page without a
   * layout.
   */
  private hasSuitableLayouts(): boolean {
    const needed = {
      [LAYOUT_USAGE_SINGLEPAGES]: [LEFT, RIGHT],
      [LAYOUT_USAGE_DOUBLEPAGES]: [DOUBLE],
      [LAYOUT_USAGE_ONESIDED_PAGES]: [RIGHT],
    }[this.layoutUsage];
    if (!needed) throw new nuvel.IllegalStateError("Invalid layout usage type");
    return needed.every((type) => this.getAvailabilities(type).getMaxPictureCount() > 0);
  }

  /**
   * Cuts the pictures down to what the largest step may hold, then looks whether they fill the
   * smallest. If not, it settles for a smaller book or one with fillers. Otherwise it searches in
   * rounds: a failed round adds fillers while the limit allows, and after that drops some pictures
   * and starts again without fillers.
   */
  arrange(): ArrangementResult {
    if (!this.initialized)
      throw new nuvel.IllegalStateError("Arranger has to be initialized first!");
    if (!this.hasSuitableLayouts()) throw new nuvel.ConfigurationError("No layouts available");
    let chapters = toInternalChapters(this.chapters);
    const steps = this.singlePageSteps;
    const { min, max } = getSinglePageStepStatistics(steps);
    // No pictures is a success: the smallest step with null for each page, and neither flag set.
    if (chapters.length === 0) {
      const arrangement = this.constructEmptyArrangement(min);
      return { tooFewPictures: false, picturesDropped: false, arrangement };
    }

    const [capacity] = this.sequences.compute([max], (type) =>
      this.getAvailabilities(type).getMaxPictureCount(),
    );
    let picturesDropped = countAll(chapters) > this.relaxationFactor * capacity;
    if (picturesDropped) chapters = shortenChapters(chapters, this.relaxationFactor * capacity);
    const fillable = this.findFillableStep(min, countAll(chapters));
    const tooFewPictures = fillable < min;
    if (tooFewPictures) {
      // Fillers come in only when the layouts can't add up to the picture count on the smaller
      // book.
      const arrangement =
        this.search(chapters, [fillable]).arrangement ??
        this.searchWithEmptyFrames(chapters, fillable, min);
      return { tooFewPictures, picturesDropped, arrangement };
    }

    const maxEmptyCount = Math.max(...this.availabilities.map((each) => each.getMaxEmptyCount()));
    for (let shortenings = 0; ; ) {
      const { arrangement, maxDummies } = this.search(chapters, steps);
      const real = removeDummyChapter(chapters);
      const allowed = Math.max(maxDummies, maxEmptyCount);
      // The fillers in use are the total less the real pictures: 48 with 29 real ones makes 19.
      const mayAddDummy = countAll(chapters) - countAll(real) < allowed;
      if (arrangement || (!mayAddDummy && shortenings >= MAX_SHORTENING_ITERATIONS)) {
        return { tooFewPictures, picturesDropped, arrangement };
      }
      if (mayAddDummy) {
        chapters = enlargeDummyChapter(chapters);
      } else {
        // From 100 real pictures this asks for about 95.2. Fillers are taken out first, so they
        // neither count here nor survive into the next round.
        chapters = shortenChapters(real, countAll(real) / (1 + CHAPTER_SHORTENING_PERCENTAGE));
        picturesDropped = true;
        shortenings++;
      }
    }
  }

  /** The pictures that fill the smallest layout on each page. */
  private countNeededPictures(step: number): number {
    // Empty pages need nothing. A kind of page without a layout for pictures makes the sum
    // infinite, so no number of pictures fills that step.
    const least = (type: PageType) =>
      type.isEmpty() ? 0 : (this.getAvailabilities(type).findNextAvailability(1) ?? Infinity);
    return this.sequences.compute([step], least)[0];
  }

  /** The largest step, up to the given one, for each of whose pages there are enough pictures. */
  private findFillableStep(limit: number, pictureCount: number): number {
    const { single, double } = this.minima;
    // An infinite need exceeds every picture count and would only shrink the book, so with a
    // minimum above zero the limit stays.
    if (!Number.isFinite(this.countNeededPictures(limit)) && single + double > 0) return limit;
    let step = limit;
    // With at least two pictures on each page, 5 pictures and a limit of 12 end at step 2, because
    // step 3 needs 6. The result is never below 1, even if a single page needs more than there
    // are.
    while (step > 1 && this.countNeededPictures(step) > pictureCount) step--;
    return step;
  }

  /** For pictures whose number no layouts add up to: on the fewest pages that hold them all. */
  private searchWithEmptyFrames(chapters: Chapters, from: number, to: number): Arrangement | null {
    for (let step = from; step <= to; step++) {
      const needed = this.countNeededPictures(step);
      // Five pictures on pages of two skip step 2, which holds 4, and take step 3 with one filler.
      // The first step that is large enough decides, even if its search fails.
      if (needed < countAll(chapters)) continue;
      let filled = chapters;
      while (countAll(filled) < needed) filled = enlargeDummyChapter(filled);
      return this.search(filled, [step]).arrangement;
    }
    return null;
  }

  private constructEmptyArrangement(step: number): Arrangement {
    const arrangement = new Arrangement(step);
    const pages = this.sequences.getSequence(step)!.getData();
    arrangement.addLayouts(pages.map(() => null));
    return arrangement;
  }

  /** First with every chapter as it is, then with chapters merged. */
  private search(chapters: Chapters, steps: readonly number[]) {
    let plan = this.prepare(steps, countAll(chapters));
    const { arrangement, bestStep } = this.findArrangementWithoutObviousProblems(chapters, plan);
    if (arrangement) return { ...plan, arrangement };
    // Merging starts around the step where the fewest chapters were malformed, so the least has to
    // be repaired there.
    if (bestStep !== null) plan = this.prepare(steps, countAll(chapters), bestStep);
    return { ...plan, arrangement: this.findArrangementByMergingChapters(chapters, plan) };
  }

  /** The best step is the first with the fewest malformed chapters. */
  private findArrangementWithoutObviousProblems(
    chapters: Chapters,
    { steps, ratio, radius }: SearchPlan,
  ) {
    let bestStep: number | null = null;
    let fewest = Infinity;
    for (const step of steps.filter((each) => Math.abs(each - steps[0]) <= radius)) {
      const { arrangement, malformedCount } = this.constructArrangement(
        chapters,
        step,
        ratio,
        false,
      );
      // An attempt whose only trouble is that layouts don't add up counts 0 here, and so beats a
      // step with malformed chapters.
      if (malformedCount < fewest) [bestStep, fewest] = [step, malformedCount];
      if (arrangement) return { arrangement, bestStep };
    }
    return { arrangement: null, bestStep };
  }

  private findArrangementByMergingChapters(
    chapters: Chapters,
    { steps, ratio }: SearchPlan,
  ): Arrangement | null {
    // Goes through the whole plan without regard to the radius, and may repair malformed chapters.
    for (const step of steps) {
      const { arrangement } = this.constructArrangement(chapters, step, ratio, true);
      if (arrangement) return arrangement;
    }
    return null;
  }

  /** Tries again for as long as chapters can be merged; malformed ones are merged only when it `repairs`. */
  private constructArrangement(
    chapters: Chapters,
    step: number,
    ratio: number,
    repairs: boolean,
  ): Attempt {
    const sequence = this.sequences.getSequence(step)!;
    const runs = new ChapterContexts(chapters, sequence, ratio, this.getAvailabilities);
    // This has to come before the check against the database, which throws for a chapter without a
    // page.
    const malformed = runs.determineMalformedChapterIndexes();
    let merged = chapters;
    if (malformed.length === 0) {
      const unfit = runs.checkChapters(this.database);
      if (unfit.length === 0)
        return { arrangement: this.layOut(chapters, runs), malformedCount: 0 };
      const deltas = runs.contexts.map(({ delta }) => delta);
      // Changes the number of chapters, so the pages are shared out anew in the next call instead
      // of being patched here.
      merged = mergeChapters(chapters, findPartners(unfit, deltas));
    } else if (repairs) {
      merged = repairObviouslyMalformedChapters(chapters, malformed);
    }
    // Each further call has fewer chapters, so the recursion ends. If nothing was merged, as with
    // malformed chapters in the pass without repairs, the attempt fails and reports their number.
    return merged.length < chapters.length
      ? this.constructArrangement(merged, step, ratio, repairs)
      : { arrangement: null, malformedCount: malformed.length };
  }

  /**
   * Works in two rounds. The statistics need the candidates of the whole book before ratings are
   * adjusted, so no layout is chosen until then. After that the chapters are settled in page
   * order, each with the layouts already placed before it at hand.
   */
  private layOut(chapters: Chapters, { contexts, sequence }: ChapterContexts): Arrangement {
    const statistics = new MappingUsageStatistics();
    const prepared = chapters.map((chapter, i) =>
      this.prepareChapterArrangement(chapter, contexts[i]),
    );
    // Takes off the levels of chapter, distribution and page, which leaves the single mappings.
    const all = prepared.flat(3);
    for (const mapping of all) statistics.registerMapping(mapping);
    statistics.adjustBeautyRatings(all);
    const arrangement = new Arrangement(sequence.totalSinglePageCount);
    prepared.forEach((candidates, i) => {
      const chosen = constructChapterArrangement(candidates, arrangement.layouts);
      // Empty pages have no suggestion and must not use one up: for right, empty, right the two
      // chosen layouts go to the first and third page.
      arrangement.addLayouts(
        contexts[i].pages.map((type) => (type.isEmpty() ? null : chosen.shift()!)),
      );
    });
    return arrangement;
  }

  private prepareChapterArrangement(
    chapter: InternalChapter,
    context: ChapterContext,
  ): Suggestions[] {
    // One candidate for each way of spreading the chapter's pictures over its pages; the choice
    // among them is made later.
    return this.database
      .get(context, context.pictureCount)
      .map((distribution) => this.prepareDistributionApplication(chapter, distribution));
  }

  private prepareDistributionApplication(
    { pictures }: InternalChapter,
    { entries }: Distribution,
  ): Suggestions {
    // A copy, because splice empties it while the same chapter serves its other distributions.
    // Pages take pictures from the front: counts 1 and 3 give the first picture to one page and
    // the next three to the other.
    const left = [...pictures];
    return entries.map((entry) => {
      const own = left.splice(0, entry.getPictureCount());
      const filter = Filter.of(entry.getPageType());
      const suggestions = this.smartPage.match(Math.ceil(SUGGESTION_BASE / 3), own, filter);
      // The distributions are built from the availabilities of the same layouts, so a page without
      // a match is a contradiction within the program and not bad input.
      if (suggestions.length === 0) throw new nuvel.FatalError("Internal error.");
      return suggestions;
    });
  }
}

export function getSinglePageStepStatistics(steps: readonly number[]) {
  if (steps.length === 0) throw new nuvel.IllegalArgumentError("At least one page step required");
  const sorted = rising(steps);
  // The index counts within the shortened list, so it points at the step before: 12, 24 and 28
  // give gaps of 12 and 4. A single step has the gap 0.
  const gaps = sorted.length > 1 ? sorted.slice(1).map((step, i) => step - sorted[i]) : [0];
  return {
    min: sorted[0],
    max: sorted[sorted.length - 1],
    minGap: Math.min(...gaps),
    maxGap: Math.max(...gaps),
  };
}
