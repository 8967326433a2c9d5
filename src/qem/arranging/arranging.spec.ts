/*
 * Checks arranging from whole books down to the sharing of pages among chapters. Picture ids count
 * up from 0, so a plain range tells whether pictures are missing or out of order. The last cases
 * compare checksums of finished books, to notice when the same input gives another result.
 */
import { describe, expect, it } from "vitest";
import { LayoutAvailabilities } from "./smartpage/layout-availabilities";
import { arrange, createArranger, createDescriptors } from "./testing/books";

const { LayoutTypeSequence, LayoutTypeSequences, PageTypeRight } = qem.arranging.common;
const ANY_COUNT = [1, 2, 3, 4, 5, 6];

const idsOf = ({ arrangement }: ReturnType<typeof arrange>) =>
  arrangement?.layouts.flatMap((mapping) => mapping?.getPictureIds() ?? []);

it.each([
  ["SINGLEPAGES", "right,left,right,left,right,left", 36],
  ["DOUBLEPAGES", "right,double,double,left", 36],
  ["ONESIDED_PAGES", "right,empty,right,empty,right,empty", 18],
] as const)("places every picture once and in order on %s", (usage, pages, sheets) => {
  expect(LayoutTypeSequence.computeSequence(6, usage, new PageTypeRight()).join()).toBe(pages);
  const arranger = createArranger(ANY_COUNT, [12, 24, 36], usage);
  // Single pages with up to six pictures may be filled to 0.8, which is 4.8 a page, so 4.5 stays
  // below the point where pictures are dropped. A count of 0 gives a book of empty pages and no
  // ids.
  for (let count = 0; count <= sheets * 4.5; count++) {
    const result = arrange(arranger, count);
    expect([idsOf(result), result.picturesDropped]).toEqual([[...Array(count).keys()], false]);
  }
});

// Six pictures on each of 24 pages make 144, and 0.8 of that is 115.2, so 115 of 200 stay. With
// two on a page, 29 pictures need 19 fillers to reach 48.
it.each([
  [
    "too few pictures fill the first pages",
    ANY_COUNT,
    5,
    5,
    { tooFewPictures: true, picturesDropped: false },
  ],
  ["too many are dropped", ANY_COUNT, 200, 115, { tooFewPictures: false, picturesDropped: true }],
  ["frames stay empty before pictures are dropped", [2], 29, 48, { picturesDropped: false }],
])("%s", (_, counts, pictures, placed, flags) => {
  const result = arrange(createArranger(counts, [12, 24]), pictures);
  expect(result).toMatchObject(flags);
  expect(new Set(idsOf(result)).size).toBe(placed);
});

it.each([
  ["a theme that has them in pairs", [2], [24, 36], 40],
  ["a theme for four", [4], [24, 36], 40],
  ["a theme with wide gaps", [2, 5], [24, 36], 60],
  ["a single page count", [1, 4], [24], 70],
])("leaves no picture out for %s", (_, counts, steps, max) => {
  const arranger = createArranger(counts, steps);
  for (let count = 1; count <= max; count++) {
    // Fillers for empty frames have ids from count upward, so they are left out before comparing.
    const placed = idsOf(arrange(arranger, count))?.filter((id) => id < count);
    expect(placed?.sort((a, b) => a - b)).toEqual([...Array(count).keys()]);
  }
});

it("gives the same book whatever it arranged before", () => {
  // Both arrangers are built alike; only one has a history, which must not show in its next book.
  const [fresh, used] = [1, 2].map(() => createArranger(ANY_COUNT, [24, 36]));
  for (const count of [61, 60, 59]) arrange(used, count);
  expect(arrange(used, 60)).toEqual(arrange(fresh, 60));
});

it("tries the page steps outward from the centre", () => {
  // 32 lies outside the limits of 20 and 28. Of two steps equally far from the centre, the larger
  // comes first.
  const steps = LayoutTypeSequences.computeSurroundingSinglePageSteps(24, 20, 28, [32, 20, 24, 28]);
  expect(steps).toEqual([24, 28, 20]);
});

describe("a book of four single pages", () => {
  const { ChapterContexts, InternalChapter, distributions } = qem.arranging;
  const sequences = new LayoutTypeSequences([4], "SINGLEPAGES", new PageTypeRight());
  const availabilities = () => new LayoutAvailabilities([1, 3]);
  const createDatabase = () => new distributions.Database(sequences, availabilities);
  const share = (...lengths: number[]) => {
    const chapters = lengths.map((length) => new InternalChapter(createDescriptors(length), 0));
    return new ChapterContexts(chapters, sequences.getSequence(4)!, 2, availabilities);
  };

  it("tells the chapters that its layouts can't add up to", () => {
    // Each chapter gets two pages with one or three pictures each. Four is 1 + 3, but two such
    // pages make only 2, 4 or 6, so the chapter of five doesn't fit.
    const runs = share(4, 5);
    expect(runs.contexts.map(({ pageCount }) => pageCount)).toEqual([2, 2]);
    expect(runs.determineMalformedChapterIndexes()).toEqual([]);
    expect(runs.checkChapters(createDatabase())).toEqual([1]);
  });

  it("takes a chapter without a page for malformed, and refuses to check it", () => {
    // Five chapters share four pages, so the last one gets none.
    const runs = share(1, 1, 1, 1, 1);
    expect(runs.determineMalformedChapterIndexes()).toEqual([4]);
    expect(() => runs.checkChapters(createDatabase())).toThrow(
      "Chapters have to be properly fixed here!",
    );
  });

  it("keeps each distribution once, however often a count without any is asked for", () => {
    const database = createDatabase();
    const [run] = share(4, 5).contexts;
    // Four pictures have two distributions, 1 + 3 and 3 + 1, and five have none.
    expect([4, 5, 5, 4].map((count) => database.get(run, count).length)).toEqual([2, 0, 0, 2]);
  });
});

// The checksums change with the constants, the seeds and the order of draws, and so do the customers' books.
it.each([
  ["SINGLEPAGES", ANY_COUNT, 668565507],
  ["SINGLEPAGES", [2, 5], 1443394579],
  ["DOUBLEPAGES", ANY_COUNT, 3424180150],
  ["DOUBLEPAGES", [3], 611492617],
  ["ONESIDED_PAGES", [1, 4], 180917953],
] as const)("makes the books that it has always made on %s with %j", (usage, counts, checksum) => {
  const arranger = createArranger(counts, [12, 24, 36], usage);
  const books = [1, 7, 21, 22, 41, 43, 60, 61, 83, 101, 140, 200].map((count) =>
    arrange(arranger, count).arrangement?.layouts.map((page) => [
      page?.getLayoutId(),
      page?.getPictureIds().map((id) => [id, page.getPicturePlaceholderLink(id)]),
    ]),
  );
  expect(nuvel.string.crc32(JSON.stringify(books))).toBe(checksum);
});
