/*
 * Tests how a book's pages are rearranged and how pictures are dealt out to them. For the first
 * part, openBook builds a real composition with one lettered picture per inner page, so that an
 * order of pages reads as a word such as "acdbef". Drops and deletions go to the view model first
 * and reach the composition with updateComposition, which is why the tests read the pages after
 * it.
 */
import { describe, expect, it } from "vitest";
import type { Page } from "@/composer/composition/Page";
import { addPhotos, bookDefinition, createProject, photo } from "@/composer/testing/projects";
import { ListItemSizeConfiguration } from "../composer3/viewPreview/ListItemSizeConfiguration";
import { SimpleBookViewModel } from "./editor/rearrange/SimpleBookViewModel";
import { dealOut, fillPages } from "./service/dealPictures";

/**
 * A page without a picture reads as "-", which makes emptied places visible in the word.
 */
const nameOf = (page: Page) => page.getPictures()[0]?.getId() ?? "-";

/** Six inner pages with the pictures "a" to "f". */
function openBook(changes: object) {
  const project = createProject({ ...bookDefinition(), merged: false, ...changes }, { pages: "6" });
  const composition = project.getComposition();
  // Asks the composition anew at each call, so that read() sees the order after an update.
  const getPages = () => composition.getPages().filter((page) => !page.isCover());
  for (const [index, page] of getPages().entries()) addPhotos(page, photo("abcdef"[index]));
  const views = project.getViewModels().getFirst("preview").getViews();
  const sizes = new ListItemSizeConfiguration({ listItemPreferredSize: 350, listItemMaxSize: 512 });
  const model = new SimpleBookViewModel(composition, views, sizes);
  return { model, read: () => getPages().map(nameOf).join("") };
}

describe("rearranging a book", () => {
  const blankInsides = { designableInnerFrontCover: false, designableInnerBackCover: false };

  // Indices count from 0. Dropping 1 on 4 takes "b" to "e": at the left it lands before it
  // (acdbef), at the center the two swap (aecdbf). Dropping 2 at the left of 3 changes nothing, as
  // "c" is there already.
  it.each([
    [1, 4, "left", "acdbef"],
    [4, 1, "right", "abecdf"],
    [1, 4, "center", "aecdbf"],
    [2, 3, "left", "abcdef"],
  ] as const)("drops page %i on %i at its %s", async (fromIndex, toIndex, dropPosition, order) => {
    const { model, read } = openBook({});
    model.onDrop({ fromIndex, toIndex, dropPosition });
    // The drop alone must leave the composition untouched.
    expect(read()).toBe("abcdef");
    await model.updateComposition();
    expect(read()).toBe(order);
  });

  // The pair names the view and the part in it. A blank inside of the cover shifts the pages by
  // one part, so "b" is at [1, 1] without it and at [2, 0] with it. The number of pages stays at
  // six: later pages move up and empty ones follow. In the merged spread "b" and "c" go together,
  // and the fixed "f" keeps the end: ade--f.
  it.each([
    ["a page", {}, [1, 1], "acdef-", 1],
    ["a page behind a blank inside of the cover", blankInsides, [2, 0], "acdef-", 1],
    ["a page behind a cover of linen", { cover: { type: "linen" } }, [1, 0], "bcdef-", 1],
    [
      "a merged spread before a fixed last page",
      { ...blankInsides, merged: true },
      [2, 0],
      "ade--f",
      2,
    ],
  ] as const)("deletes %s", async (_, changes, [view, part], order, count) => {
    const { model, read } = openBook(changes);
    const reports: number[] = [];
    model.onCompositionUpdated$.subscribe((deleted) => reports.push(deleted));
    model.onDelete(view, part);
    await model.updateComposition();
    // Comparing the whole list also proves that there was just one report.
    expect([read(), reports]).toEqual([order, [count]]);
  });

  it("brings a deleted page and its place back", async () => {
    const { model, read } = openBook(blankInsides);
    const grid = model.rearrangerViewItems;
    model.onDelete(2, 1);
    // Without this check, the test would pass even if the deletion did nothing.
    expect(model.rearrangerViewItems).not.toEqual(grid);
    model.rearrangeTransactionManager.undo();
    expect(model.rearrangerViewItems).toEqual(grid);
    await model.updateComposition();
    expect(read()).toBe("abcdef");
  });
});

describe("dealing pictures out to pages", () => {
  // Eight pictures on four pages make two each. In the last case, "D" gets a page of its own and
  // "abc" share one, which is less even but mixes no formats.
  it.each([
    ["evenly", "abcdefgh", 4, "ab cd ef gh"],
    ["to no more pages than there are pictures", "ab", 5, "a b"],
    ["to no page", "abc", 0, ""],
    ["so that an upright one isn't cropped beside a wide one", "abcDefgh", 4, "abc D ef gh"],
  ])("%s", (_, pictures, pages, expected) => {
    // Upper and lower case stand for the two orientations. A share with both has two neighbours of
    // different case somewhere, so the pattern finds it.
    const isMixed = (share: readonly string[]) => /[a-z][A-Z]|[A-Z][a-z]/.test(share.join(""));
    // The third argument is the cost of a share: 1 if mixed, else 0.
    const shares = dealOut([...pictures], pages, (share) => Number(isMixed(share)));
    expect(shares.map((share) => share.join("")).join(" ")).toBe(expected);
  });

  it.each([
    ["wide", [3000, 1000], [3000, 2000]],
    ["less wide", [3000, 2000], [3000, 1000]],
  ] as const)("puts the first on top when it is the %s one", (_, first, second) => {
    const definition = { ...bookDefinition(), pageLayoutProviders: [{ type: "single" }] };
    const page = createProject(definition, { pages: "6" }).getComposition().getPages()[2];
    fillPages([page], [photo("a", ...first), photo("b", ...second)]);
    // Sorted by position, because the order of the elements needn't be that on the page.
    const fromTop = page.getPictureElements().toSorted((a, b) => a.getY() - b.getY());
    expect(fromTop.map((element) => element.getPicture()?.getId())).toEqual(["a", "b"]);
  });
});
