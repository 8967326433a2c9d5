import { describe, expect, it } from "vitest";
import type { Background } from "@/composer/composition/background/Background";
import { BackgroundImage } from "@/composer/composition/background/BackgroundImage";
import { ColorBackground } from "@/composer/composition/background/ColorBackground";
import { ImageBackground } from "@/composer/composition/background/ImageBackground";
import type { PageGroup } from "@/composer/composition/PageGroup";
import type { Editor } from "@/composer/editor/Editor";
import {
  addPicture,
  addText,
  createBackgroundImage,
  createBook,
  edit,
  useTestFont,
} from "@/composer/testing/designs";
import { removeItemFromArray, switchElementsInArray } from "@/vrx-ui/reorder/reorderInfo";
import { Color } from "@/zirca/Color";
import { stub } from "../../testing/stub";
import { createService } from "../leftMenu/testing/services";
import { BackgroundsService } from "./BackgroundsService";

const red = new ColorBackground("red");
const blue = new ColorBackground("blue");
const paper = () => new ImageBackground(createBackgroundImage("paper"));

async function loadDarkPattern(): Promise<ImageBackground> {
  const drawing =
    '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path d="M0 0h9v9H0z"/></svg>';
  const previewUrl = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
  const image = BackgroundImage.fromJSON({
    ...createBackgroundImage("night").toJSON(),
    previewUrl,
  });
  await image.loadImage(1);
  return new ImageBackground(image);
}

/** The spread's, then those of its pages. */
const backgroundsOf = (group: PageGroup) =>
  [group, ...group.getPages()].map((each) => each.getBackground());

/** A book whose first inner spread is red. */
function open() {
  const book = createBook();
  const [cover, spread, other] = book.getPageGroups();
  spread.setBackground(red);
  book.getTransactionManager()?.commit();
  const overview = stub<Editor>({ getView: () => null, getComposition: () => book });
  return { service: createService(BackgroundsService), book, cover, spread, other, overview };
}

describe("a background", () => {
  it.each([
    ["one page leaves its neighbour as it looked", false, [null, red, blue]],
    ["both pages goes on the spread", true, [blue, null, null]],
  ])("for %s", (_, bothPages, expected) => {
    const { service, book, spread, overview } = open();
    service.setBackground(overview, blue, bothPages, [spread.getPage(1)]);
    expect(backgroundsOf(spread)).toEqual(expected);
    book.getTransactionManager()?.commit();
    book.getTransactionManager()?.undo();
    expect(backgroundsOf(spread)).toEqual([red, null, null]);
  });

  it("chosen in the overview goes on every page, and on the cover's spread", () => {
    const { service, book, cover, spread, overview } = open();
    edit(book, () => service.setBackground(overview, blue, false));
    expect(backgroundsOf(cover)).toEqual([blue, null]);
    expect(backgroundsOf(spread)).toEqual([null, blue, blue]);
  });

  it("swallows no words that could be read before", async () => {
    await useTestFont();
    const { service, book, other, overview } = open();
    const page = other.getPage();
    addPicture(page, [50, 80, 90, 30]);
    const [, white] = [20, 50, 80].map((y) => addText(page, [50, y, 80, 5]));
    white.getDocument()!.setColor(Color.fromString("white"));
    const [pink, black] = [new ColorBackground("pink"), new ColorBackground("black")];
    const paint = (background: Background) => {
      edit(book, () => service.setBackground(overview, background, false));
      return page.getTextElements().map((text) => JSON.stringify(text).includes("rgb(100%"));
    };
    expect([pink, black, paper(), await loadDarkPattern(), black, pink].map(paint)).toEqual([
      [false, true, false],
      [true, true, false],
      [false, false, false],
      [true, true, false],
      [true, true, false],
      [false, false, false],
    ]);
    // The first was black from the beginning, and stays so on the photo to which it is moved by hand.
    edit(page, () => page.getTextElements()[0].setPosition(50, 80));
    expect(paint(black)).toEqual([false, true, false]);
  });

  it("is recognised by its image's id", () => {
    const { service, book, spread, other, overview } = open();
    const pages = other.getPages();
    spread.setBackground(paper());
    expect(service.setBackground(overview, paper(), false, pages)).toBe(true);
    expect(service.setBackground(overview, paper(), false, pages)).toBe(false);
    expect(service.getCurrentlyUsedBackgroundImages(book)).toHaveLength(1);
    expect(service.pagesHaveSameBackground(pages)).toBe(true);
    expect(service.pagesHaveSameBackground([...pages, spread.getPage(0)])).toBe(false);
  });
});

it.each([
  ["a swap within the spread changes nothing", [0, 1], [red, null, blue]],
  [
    "a swap with another spread hands it down, but not over a page's own",
    [0, 2],
    [null, red, blue],
  ],
  ["so does a deletion", [0], [null, red, blue]],
])("a spread's background: %s", (_, [from, to], expected) => {
  const { service, spread, other } = open();
  spread.getPage(1).setBackground(blue);
  const pages = [...spread.getPages(), ...other.getPages()];
  service.handlePageRearrange(
    to ? switchElementsInArray(pages, from, to) : removeItemFromArray(pages, from),
  );
  expect(backgroundsOf(spread)).toEqual(expected);
});
