import { describe, expect, it } from "vitest";
import type { Page } from "@/composer/composition/Page";
import { addPhotos, bookDefinition, createProject, photo } from "@/composer/testing/projects";
import { ListItemSizeConfiguration } from "../composer3/viewPreview/ListItemSizeConfiguration";
import { SimpleBookViewModel } from "./editor/rearrange/SimpleBookViewModel";
import { spreadEvenly } from "./service/bookPages";

const nameOf = (page: Page) => page.getPictures()[0]?.getId() ?? "-";

/** Six inner pages with the pictures "a" to "f". */
function openBook(changes: object) {
  const project = createProject({ ...bookDefinition(), merged: false, ...changes }, { pages: "6" });
  const composition = project.getComposition();
  const getPages = () => composition.getPages().filter((page) => !page.isCover());
  for (const [index, page] of getPages().entries()) addPhotos(page, photo("abcdef"[index]));
  const views = project.getViewModels().getFirst("preview").getViews();
  const sizes = new ListItemSizeConfiguration({ listItemPreferredSize: 350, listItemMaxSize: 512 });
  const model = new SimpleBookViewModel(composition, views, sizes);
  return { model, read: () => getPages().map(nameOf).join("") };
}

describe("rearranging a book", () => {
  const blankInsides = { designableInnerFrontCover: false, designableInnerBackCover: false };

  it.each([
    [1, 4, "left", "acdbef"],
    [4, 1, "right", "abecdf"],
    [1, 4, "center", "aecdbf"],
    [2, 3, "left", "abcdef"],
  ] as const)("drops page %i on %i at its %s", async (fromIndex, toIndex, dropPosition, order) => {
    const { model, read } = openBook({});
    model.onDrop({ fromIndex, toIndex, dropPosition });
    expect(read()).toBe("abcdef");
    await model.updateComposition();
    expect(read()).toBe(order);
  });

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
    expect([read(), reports]).toEqual([order, [count]]);
  });

  it("brings a deleted page and its place back", async () => {
    const { model, read } = openBook(blankInsides);
    const grid = model.rearrangerViewItems;
    model.onDelete(2, 1);
    expect(model.rearrangerViewItems).not.toEqual(grid);
    model.rearrangeTransactionManager.undo();
    expect(model.rearrangerViewItems).toEqual(grid);
    await model.updateComposition();
    expect(read()).toBe("abcdef");
  });
});

it.each([
  ["abcdefg", 3, "ab cd efg"],
  ["ab", 5, "a b"],
  ["abc", 0, ""],
])("deals %s out to %i pages", (pictures, pages, expected) => {
  const shares = spreadEvenly([...pictures], pages);
  expect(shares.map((share) => share.join("")).join(" ")).toBe(expected);
});
