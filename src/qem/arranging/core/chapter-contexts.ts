import { type AvailabilitiesOf, getCountWindow, type RunShape } from "../distributions/generator";
import {
  countPictures,
  type LayoutTypeSequence,
  type PerPage,
  sum,
} from "../sequences/layout-type-sequence";
import type { PageType } from "../sequences/page-types";
import type { Chapters } from "./internal-chapters";

/** The run of pages that a chapter gets. */
export interface ChapterContext extends RunShape {
  readonly pictureCount: number;
  readonly pages: readonly PageType[];
  /** How far the pictures are from those planned for the run. */
  readonly delta: number;
  readonly isMalformed: boolean;
}

/** Shares the pages of a book out among its chapters, by their numbers of pictures. */
export function createChapterContexts(
  chapters: Chapters,
  sequence: LayoutTypeSequence,
  perPage: PerPage,
  availabilities: AvailabilitiesOf,
): ChapterContext[] {
  const all = sequence.getData();
  const plan = countPictures(perPage);
  const most = (type: PageType) => availabilities(type).getMaxPictureCount();
  const least = (type: PageType) =>
    Math.max(Math.sign(plan(type)), availabilities(type).getMinPictureCount());
  let [position, start, behindPlan] = [0, 0, 0];

  return chapters.map(({ pictures: { length: pictureCount } }, i) => {
    // A chapter takes the next page while that brings the book nearer to its plan, or it has to.
    let [end, planned, min, max] = [position, 0, 0, 0];
    for (; end < all.length; end++) {
      const type = all[end];
      const isNearer = planned + plan(type) / 2 <= pictureCount + behindPlan;
      const isSpare = all.length - end >= chapters.length - i && min + least(type) <= pictureCount;
      if (i < chapters.length - 1 && max >= pictureCount && !(isNearer && isSpare)) break;
      planned += plan(type);
      min += least(type);
      max += most(type);
    }
    const pages = all.slice(position, end);
    const pageCount = sum(pages, (type) => type.getSinglePageCount());
    const [fewest, highest] = getCountWindow(planned);
    const context = {
      ...perPage,
      step: sequence.totalSinglePageCount,
      start,
      pageCount,
      pictureCount,
      pages,
      delta: Math.abs(pictureCount - planned),
      isMalformed: pictureCount < Math.max(min, fewest) || pictureCount > Math.min(max, highest),
    };
    position = end;
    start += pageCount;
    behindPlan += pictureCount - planned;
    return context;
  });
}
