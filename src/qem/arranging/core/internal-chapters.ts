import type { Chapter } from "../chapters/chapter-generator";
import { sum } from "../sequences/layout-type-sequence";
import { OrientedPictureDescriptor } from "../smartpage/picture-descriptor";

/** Holds a frame free, where the real pictures fit no layouts. */
export class DummyPictureDescriptor extends OrientedPictureDescriptor {
  constructor(id: number) {
    super(id, nuvel.Dimension.EMPTY, 0, "", 0);
  }
}

/** A chapter as the search has it. Chapters and their lists are never changed, only replaced. */
export class InternalChapter {
  constructor(
    readonly pictures: readonly OrientedPictureDescriptor[],
    /** Milliseconds to the next chapter. */
    readonly gap: number | null,
  ) {}

  static merge(first: InternalChapter, second: InternalChapter): InternalChapter {
    return new InternalChapter([...first.pictures, ...second.pictures], second.gap);
  }

  isDummy(): boolean {
    return this.pictures[0] instanceof DummyPictureDescriptor;
  }
}

export type Chapters = readonly InternalChapter[];

export function toInternalChapters(chapters: readonly Chapter[]): Chapters {
  return chapters
    .filter(({ pictures }) => pictures.length > 0)
    .map(({ pictures }, i, all) => {
      const next = all[i + 1]?.pictures[0].getExifTimestamp();
      const last = pictures[pictures.length - 1].getExifTimestamp();
      return new InternalChapter(pictures, next === undefined ? null : next - last);
    });
}

export const countAll = (chapters: Chapters) => sum(chapters, ({ pictures }) => pictures.length);

export const removeDummyChapter = (chapters: Chapters) =>
  chapters.filter((each) => !each.isDummy());

export function enlargeDummyChapter(chapters: Chapters): Chapters {
  const ids = new Set(chapters.flatMap(({ pictures }) => pictures.map((each) => each.getId())));
  let id = 0;
  while (ids.has(id)) id++;
  const dummies = chapters.find((chapter) => chapter.isDummy())?.pictures ?? [];
  const enlarged = new InternalChapter([...dummies, new DummyPictureDescriptor(id)], null);
  return [...removeDummyChapter(chapters), enlarged];
}

/** Drops pictures evenly over the whole book. */
export function shortenChapters(chapters: Chapters, pictureCount: number): Chapters {
  const [total, kept] = [countAll(chapters), Math.max(1, Math.floor(pictureCount))];
  const countKept = (seen: number) => Math.ceil((seen * kept) / total);
  let seen = 0;
  const isKept = () => countKept(seen++) < countKept(seen);
  return chapters
    .map(({ pictures, gap }) => new InternalChapter(pictures.filter(isKept), gap))
    .filter(({ pictures }) => pictures.length > 0);
}

/** Joins the chapter at each index with the next one. */
export function mergeChapters(chapters: Chapters, indexes: readonly number[]): Chapters {
  const merged = [...chapters];
  for (const i of [...new Set(indexes)].sort((a, b) => b - a)) {
    merged.splice(i, 2, InternalChapter.merge(merged[i], merged[i + 1]));
  }
  return merged;
}

/** Pairs of neighbours with the shortest pauses between them. */
export function computeChaptersToMerge(count: number, chapters: Chapters): number[] {
  // The last chapter must come first, also where pictures are out of order and pauses negative.
  const others = [...chapters.keys()].slice(0, -1);
  others.sort((a, b) => (chapters[a].gap ?? 0) - (chapters[b].gap ?? 0));
  let listed = [chapters.length - 1, ...others];
  const merges: number[] = [];
  while (merges.length < count && listed.length > 1) {
    const [first, index] = listed;
    const isPaired = listed.includes(index + 1);
    if (isPaired) merges.push(index);
    listed = listed.filter((each) => each !== index && each !== index + 1);
    if (first === index + 1 && listed.length > 0) {
      listed = [...new Set([Math.max(...listed), ...listed])];
    }
  }
  return merges;
}

/** Merges the chapters that can't be laid out on their pages with neighbours. */
export function repairObviouslyMalformedChapters(
  chapters: Chapters,
  malformed: readonly number[],
): Chapters {
  if (chapters.length <= 1) return chapters;
  if (malformed.length > 2) {
    return mergeChapters(chapters, computeChaptersToMerge(malformed.length, chapters));
  }
  const [lower, higher] = malformed;
  const merges = higher === lower + 1 ? [lower] : malformed.map((index) => Math.max(0, index - 1));
  return mergeChapters(chapters, merges);
}

/** Gives each chapter without distributions the free neighbour with which it fits its pages better. */
export function findPartners(unfit: readonly number[], deltas: readonly number[]): number[] {
  const paired = new Set<number>();
  const isFree = (index: number) => index in deltas && !paired.has(index);
  return unfit.flatMap((index) => {
    if (!isFree(index)) return [];
    const [partner] = [index + 1, index - 1].filter(isFree).sort((a, b) => deltas[a] - deltas[b]);
    paired.add(index).add(partner ?? index);
    return partner === undefined ? [] : Math.min(index, partner);
  });
}
