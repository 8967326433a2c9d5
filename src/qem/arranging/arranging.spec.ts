import { expect, it } from "vitest";
import { arrange, createArranger } from "./testing/books";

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
  for (let count = 0; count <= sheets * 4.5; count++) {
    const result = arrange(arranger, count);
    expect([idsOf(result), result.picturesDropped]).toEqual([[...Array(count).keys()], false]);
  }
});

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

it("gives the same book whatever it arranged before", () => {
  const [fresh, used] = [1, 2].map(() => createArranger(ANY_COUNT, [24, 36]));
  for (const count of [61, 60, 59]) arrange(used, count);
  expect(arrange(used, 60)).toEqual(arrange(fresh, 60));
});

it("tries the page steps outward from the centre", () => {
  const steps = LayoutTypeSequences.computeSurroundingSinglePageSteps(24, 20, 28, [32, 20, 24, 28]);
  expect(steps).toEqual([24, 28, 20]);
});
