import { beforeAll, describe, expect, it } from "vitest";
import { Insets } from "@/zirca/math/Insets";
import { Rectangle } from "@/zirca/math/Rectangle";
import { SinglePageLayoutProvider } from "../layoutProviders/SinglePageLayoutProvider";
import {
  addText,
  type BookOptions,
  createBook,
  edit,
  getBox,
  listen,
  useTestFont,
} from "../testing/designs";
import { ColorBackground } from "./background/ColorBackground";
import type { Composition } from "./Composition";

beforeAll(useTestFont);

/** Its pages say "X" on the cover, then "a", "b" and so on. */
function createLetteredBook(options?: BookOptions): Composition {
  const book = createBook(options);
  for (const [index, page] of book.getPages().entries()) {
    addText(page, [50, 50, 20, 10], "Xabcdefgh"[index]);
  }
  return book;
}

const read = (book: Composition) =>
  book
    .getPageGroups()
    .map((group) => group.getPages().map((page) => page.getTextElements()[0]?.getText() ?? "-"))
    .map((letters) => letters.join(""))
    .join(" ");

const getPlaces = (book: Composition) =>
  book.getPages().map((page) => [page.getBounds(), page.getBleedSize(), page.isMerged()]);

const pages = (book: Composition, ...indexes: number[]) => indexes.map((one) => book.getPage(one));
const groups = (book: Composition, ...indexes: number[]) =>
  indexes.map((one) => book.getPageGroup(one));

describe("in a book of the pages X ab cd ef", () => {
  it.each<[string, (book: Composition) => unknown, string]>([
    ["removing a page moves the others up", (book) => book.removePage(2), "X ac de f-"],
    ["removing the last page empties its place", (book) => book.removePage(6), "X ab cd e-"],
    ["removing the cover moves nothing", (book) => book.removePage(0), "- ab cd ef"],
    ["a new page pushes the last one out", (book) => book.insertEmptyPage(2), "X a- bc de"],
    ["a page moves backwards", (book) => book.movePage(5, 2), "X ae bc df"],
    ["a page moves to the end", (book) => book.movePage(1, 6), "X bc de fa"],
    ["facing pages swap", (book) => book.replacePages([0, 2, 1, 3, 4, 5, 6]), "X ba cd ef"],
    ["spreads swap their pages", (book) => book.replacePages([0, 3, 4, 1, 2, 5, 6]), "X cd ab ef"],
    [
      "deleted pages are filled in at the end",
      (book) => book.rearrangePages(pages(book, 0, 5, 1, 3, 6), 0),
      "X ea cf --",
    ],
    [
      "or before the fixed end",
      (book) => book.rearrangePages(pages(book, 0, 5, 1, 3, 6), 1),
      "X ea c- -f",
    ],
    [
      "removing a spread moves the others up",
      (book) => book.getPageGroup(1).remove(true),
      "X cd ef --",
    ],
    [
      "spreads change places",
      (book) => book.replacePageGroups(groups(book, 0, 3, 1, 2)),
      "X ef ab cd",
    ],
    [
      "a deleted spread is filled in before the fixed end",
      (book) => book.rearrangePageGroups(groups(book, 0, 2, 3), 1),
      "X cd -- ef",
    ],
  ])("%s, and every place keeps its bounds and bleed", (_, change, expected) => {
    const book = createLetteredBook({ merged: true });
    const places = getPlaces(book);
    edit(book, () => change(book));
    expect(read(book)).toBe(expected);
    expect(getPlaces(book)).toEqual(places);
  });

  it.each<[(book: Composition) => unknown, string]>([
    [(book) => book.replacePages([0, 1]), "Wrong number of indices specified"],
    [(book) => book.replacePages([0, 0, 2, 3, 4, 5, 6]), "Duplicate index: 0"],
    [(book) => book.replacePages([0, 7, 2, 3, 4, 5, 6]), "Index out of bounds: 7"],
    [(book) => book.replacePageGroups([]), "Wrong number of items specified"],
    [(book) => book.replacePageGroups(groups(book, 0, 1, 1, 2)), "Duplicate index: 1"],
    [(book) => book.removePage(7), "Index out of bounds: 7"],
    [(book) => book.removePage(createBook().getPage(1)), "Page is not part of this composition"],
    [(book) => book.insertPage(book.getPage(1), 3), "Page is already in a group"],
    [(book) => book.addPageGroup(book.getPageGroup(1)), "Page group is already in a composition"],
    [(book) => book.rearrangePages(pages(book, 0, 1, 1, 2)), "Wrong number of indices specified"],
  ])("a wrong request changes nothing (%#)", (change, message) => {
    const book = createLetteredBook();
    expect(() => change(book)).toThrow(message);
    expect(read(book)).toBe("X ab cd ef");
  });

  it("rearranged copies stand for their pages and bring their backgrounds, in one event", () => {
    const book = createLetteredBook();
    const copies = book.getPageGroups().flatMap((group) => group.clone(true, true).getPages());
    const red = new ColorBackground("red");
    copies[4].setBackground(red);
    const moved = book.getPage(4);
    const changes = listen(book.onChange);

    expect(book.rearrangePages([0, 4, 1, 2, 3].map((index) => copies[index]))).toBe(2);
    expect(read(book)).toBe("X da bc --");
    expect(book.getPage(1)).toBe(moved);
    expect(moved.getBackground()).toBe(red);
    expect(changes).toHaveLength(1);
  });

  it("the same order records nothing, but is announced as a rearrangement", () => {
    const book = createBook();
    const rearrangements = listen(book.onRearrangePageGroups);
    book.replacePages(book.getPages());
    expect(book.rearrangePageGroups([...book.getPageGroups()], 0)).toBe(0);
    expect(book.getTransactionManager()!.isCommitted()).toBe(true);
    expect(rearrangements).toHaveLength(1);
  });
});

it("a left page that moves to the right has its bleed at the outer edge", () => {
  const book = createLetteredBook();
  const page = book.getPage(1);
  edit(book, () => book.insertEmptyPage(1));
  expect(page.getBleedSize()).toEqual(new Insets(3, 3, 3, 0));
  expect(getBox(page.getNetBounds())).toEqual([0, 3, 197, 94]);
  expect(book.isCompatibleTo(createBook())).toBe(true);
});

it("the filler of a page that is narrower than its neighbour takes that page's side", () => {
  const book = createLetteredBook();
  book.getPage(1).setBounds(new Rectangle(5, 0, 195, 100));
  edit(book, () => book.getPage(1).remove(true));
  expect(read(book)).toBe("X -b cd ef");
});

it("the filler of a spread with a right page alone is no wider than that", () => {
  const book = createLetteredBook({ singleEnds: true });
  expect(edit(book, () => book.getPageGroup(1).remove(true))!.getWidth()).toBe(200);
});

it("a filler follows the automatic layout of its place", () => {
  const book = createBook({ pageLayoutProviders: [new SinglePageLayoutProvider()] });
  book.autoLayout();
  book.getPage(2).addPictureElement();
  expect(edit(book, () => book.removePage(2)).getLayout()).not.toBeNull();
});

describe("a design that is carried into another product", () => {
  it.each<[string, BookOptions, BookOptions, string, string[]]>([
    ["more pages", {}, { spreads: 4 }, "X ab cd ef --", []],
    ["fewer pages", {}, { spreads: 2 }, "X ab cd", []],
    ["no cover to design", {}, { coverType: "linen" }, "ab cd ef", ["COVER_CONTENT_REMOVED"]],
    ["a cover to design", { coverType: "linen" }, {}, "- Xa bc de", []],
    [
      "a fixed last page",
      { singleEnds: true },
      { singleEnds: true, merged: true, spreads: 4 },
      "X a bc -- d",
      [],
    ],
  ])("with %s", (_, from, to, expected, changes) => {
    const book = createBook(to);
    expect(book.convertTo(createLetteredBook(from))).toEqual(changes);
    expect(read(book)).toBe(expected);
  });

  it("is scaled with its pages", () => {
    const book = createBook({ width: 400, height: 150 });
    book.convertTo(createLetteredBook());
    expect(getBox(book.getPage(2).getElements()[0])).toEqual([100, 75, 40, 15]);
  });

  it.each([
    [20, [210, 50, 94, 20]],
    [0, null],
    [null, null],
  ])("has its spine text fitted to a spine of %s", (spineSize, expected) => {
    const old = createBook();
    old.addSpineText();
    const book = createBook({ spineSize });
    book.convertTo(old);
    const text = book.getSpineText();
    expect(text && getBox(text)).toEqual(expected);
  });
});

describe("the spine text", () => {
  it("is added once, turned and locked in place", () => {
    const book = createBook();
    const text = edit(book, () => book.addSpineText());
    expect(book.addSpineText()).toBe(text);
    expect(text.toJSON()).toMatchObject({
      x: 205,
      y: 50,
      width: 94,
      height: 10,
      rotation: 270,
      restrictions: ["move", "rotate", "resize"],
      verticalAlignment: "middle",
      autoSizeMode: "scale-font",
    });
    expect(text.getDocument()!.getAlignment()).toBe("center");
  });

  it.each<[BookOptions, string]>([
    [{ coverType: "leather" }, "Composition has no cover page to add a spine text to"],
    [{ spineSize: null }, "Cover has no spine"],
    [{ spineSize: 0 }, "Cover has no spine"],
  ])("is refused for %o", (options, message) => {
    expect(() => createBook(options).addSpineText()).toThrow(message);
  });
});
