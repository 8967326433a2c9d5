/*
 * Times the automatic layout of photo pages: filling whole books of two sizes, and placing 15
 * photos in a layout. The two books show how the time grows with the number of photos. The second
 * group builds its page and slots once, so only the choice of places is timed.
 */
import { bench, describe } from "vitest";
import { Arranger } from "@/composer/composition/layout/Arranger";
import { PictureElementLayout } from "@/composer/composition/layout/PictureElementLayout";
import { addPhotos, createProject, photo } from "@/composer/testing/projects";

const SHAPES = [
  [3000, 2000],
  [2000, 3000],
  [4000, 3000],
  [3000, 3000],
  [4000, 1800],
] as const;
/**
 * As 7 and 5 share no factor, the shapes come in the order 0, 2, 4, 1, 3 and all are used equally.
 */
const photos = Array.from({ length: 400 }, (_, index) =>
  photo(`${index}`, ...SHAPES[(index * 7) % SHAPES.length]),
);

/** Four photos a page, each page laid out by chance as the wizard does it. */
function fillBook(count: number): void {
  const project = createProject(undefined, { pages: `${count / 4}` });
  // Leaves out the first page; the index restarts at 0 after the slice, so the second page gets
  // photos 0 to 3.
  for (const [index, page] of project.getComposition().getPages().slice(1).entries()) {
    addPhotos(page, ...photos.slice(index * 4, index * 4 + 4));
    page.autoLayout(true, true);
  }
}

// Four times the photos should take no more than 4.5 times as long.
describe("filling a book with 400 photos", () => {
  bench("400 photos", () => fillBook(400));
  bench("100 photos", () => fillBook(100));
});

describe("assigning 15 photos to a designed layout of 30 slots", () => {
  const page = createProject().getComposition().getPage(1);
  addPhotos(page, ...photos.slice(0, 15));
  const [automatic] = page.getLayoutGroups();
  const pictures = page.getPictureElements();
  // Centres on a grid of six by five, as shares of the page. Widths grow from 0.05 to about 0.157,
  // so no two slots are alike and none reaches its neighbour.
  const slots = Array.from(
    { length: 30 },
    (_, index) =>
      new PictureElementLayout({
        x: ((index % 6) + 0.5) / 6,
        y: (Math.floor(index / 6) + 0.5) / 5,
        width: 0.05 + index / 270,
        height: 0.15,
      }),
  );

  bench("the assignment", () => {
    Arranger.getIdealPictureToPlaceholderMapping(pictures, slots, page, false, true);
  });
  bench("choosing an automatic layout for them", () => {
    automatic.getBestLayout(page);
  });
});
