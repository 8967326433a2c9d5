import type { Database } from "../distributions/database";
import { type AvailabilitiesOf, getCountWindow, type RunShape } from "../distributions/generator";
import {
  countPictures,
  LayoutTypeSequence,
  type PageOperation,
  type PerPage,
  sum,
} from "../sequences/layout-type-sequence";
import type { PageType } from "../sequences/page-types";
import { type Chapters, countAll } from "./internal-chapters";

/** The run of pages that a chapter gets. */
export interface ChapterContext extends RunShape {
  readonly pictureCount: number;
  readonly pages: readonly PageType[];
  /** How far the pictures are from those planned for the run. */
  readonly delta: number;
  /** False when the chapters before it have used up the pages. */
  readonly isValidInterval: boolean;
}

/** The pages of one page step, shared out among the chapters by their numbers of pictures. */
export class ChapterContexts {
  readonly contexts: readonly ChapterContext[];
  private readonly perPage: PerPage;
  /** The pictures that a page is meant to take, has to take, and can take. */
  private readonly planned: PageOperation;
  private readonly least: PageOperation;
  private readonly most: PageOperation;

  constructor(
    private readonly chapters: Chapters,
    readonly sequence: LayoutTypeSequence,
    /** Pictures on a double page for one on a single page. */
    ratio: number,
    availabilities: AvailabilitiesOf,
  ) {
    this.perPage = this.computePicturesPerPage(ratio);
    this.planned = countPictures(this.perPage);
    this.least = (type) =>
      Math.max(Math.sign(this.planned(type)), availabilities(type).getMinPictureCount());
    this.most = (type) => availabilities(type).getMaxPictureCount();
    this.contexts = this.createChapterContexts();
  }

  /** The pictures of the chapters up to and including that one. */
  computePictureCountSum(index: number): number {
    return countAll(this.chapters.slice(0, index + 1));
  }

  /** The chapters with more or fewer pictures than their pages can take. */
  determineMalformedChapterIndexes(): number[] {
    return this.findIndexes(({ isValidInterval, pages, pictureCount }) => {
      const [min, max] = getCountWindow(sum(pages, this.planned));
      const isTooShort = pictureCount < Math.max(min, sum(pages, this.least));
      const isTooLong = pictureCount > Math.min(max, sum(pages, this.most));
      return !isValidInterval || isTooShort || isTooLong;
    });
  }

  /** The chapters for which there is no distribution. The malformed ones must have been merged away. */
  checkChapters(database: Database): number[] {
    if (!this.contexts.every((context) => context.isValidInterval)) {
      throw new nuvel.IllegalStateError("Chapters have to be properly fixed here!");
    }
    return this.findIndexes((context) => database.get(context, context.pictureCount).length === 0);
  }

  private findIndexes(test: (context: ChapterContext) => boolean): number[] {
    return this.contexts.flatMap((context, i) => (test(context) ? i : []));
  }

  private computePicturesPerPage(ratio: number): PerPage {
    const singles = this.sequence.compute(LayoutTypeSequence.operationSinglePageCount);
    const doubles = this.sequence.compute(LayoutTypeSequence.operationDoublePageCount);
    const single =
      this.computePictureCountSum(this.chapters.length - 1) / (singles + ratio * doubles);
    return { single, double: single * ratio };
  }

  private createChapterContexts(): ChapterContext[] {
    const step = this.sequence.totalSinglePageCount;
    let [position, start, surplus] = [0, 0, 0];
    return this.chapters.map(({ pictures: { length: pictureCount } }, index) => {
      const end = this.computeChapterEndIndex(index, position, surplus);
      const pages = this.sequence.getData().slice(position, end);
      const pageCount = sum(pages, (type) => type.getSinglePageCount());
      const excess = pictureCount - sum(pages, this.planned);
      const run = { ...this.perPage, step, start, pageCount, pages };
      position = end;
      start += pageCount;
      surplus += excess;
      return { ...run, pictureCount, delta: Math.abs(excess), isValidInterval: pageCount > 0 };
    });
  }

  /**
   * The position after a chapter's last page. It takes the next page while it has to, or while that brings the
   * book nearer to its plan, beyond which the chapters before it hold `surplus` pictures.
   */
  private computeChapterEndIndex(index: number, from: number, surplus: number): number {
    const all = this.sequence.getData();
    const pictureCount = this.chapters[index].pictures.length;
    const following = this.chapters.length - 1 - index;
    if (following === 0) return all.length;
    let [end, planned, least, most] = [from, 0, 0, 0];
    for (; end < all.length; end++) {
      const type = all[end];
      const isNearer = planned + this.planned(type) / 2 <= pictureCount + surplus;
      const isSpare = all.length - end > following && least + this.least(type) <= pictureCount;
      if (most >= pictureCount && !(isNearer && isSpare)) break;
      planned += this.planned(type);
      least += this.least(type);
      most += this.most(type);
    }
    return end;
  }
}
