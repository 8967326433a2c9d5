import { beforeAll, describe, expect, it } from "vitest";
import { SepiaFilter } from "@/picture/filters/kinds";
import { HybridPicture } from "@/picture/HybridPicture";
import { toRadians } from "@/zirca/math";
import { SinglePageLayoutProvider } from "../layoutProviders/SinglePageLayoutProvider";
import {
  addPicture,
  addText,
  createBackgroundImage,
  createBook,
  createPicture,
  createSlicedFrame,
  createSticker,
  createUniformFrame,
  expectToReopen,
  getStored,
  useTestFont,
} from "../testing/designs";
import { ColorBackground } from "./background/ColorBackground";
import { GradientBackground } from "./background/GradientBackground";
import { ImageBackground } from "./background/ImageBackground";
import { Composition, type CompositionJSON } from "./Composition";
import { Page, type PageJSON } from "./Page";

beforeAll(useTestFont);

function createFullBook(): Composition {
  const book = createBook({
    merged: true,
    spineOrientation: "right",
    innerSpineBleedSize: 1,
    outerSpineBleedSize: 2,
    pageLayoutProviders: [new SinglePageLayoutProvider()],
  });
  const [cover, left, right, automatic] = book.getPages();
  book.addSpineText();
  cover.getPageGroup().setBackground(new ImageBackground(createBackgroundImage()));
  left.setBackground(new ColorBackground("#fc0")).restrict("add-texts").setAutoLayouting(false);
  right.setBackground(new GradientBackground({ startColor: "red" }));

  const photo = addPicture(left, [50, 40, 60, 40]).setFrame(createUniformFrame());
  photo.setRotation(toRadians(30)).setMirrored(true).setOpacity(0.5).restrict("crop");
  photo.setCropZoom(40).setCropRotation(toRadians(10));
  photo.getEditablePicture()!.getFilters().add(new SepiaFilter());
  addPicture(left, [150, 40, 50, 70]).setFrame(createSlicedFrame()).setFrameScale(2).setOrder(-1);
  addPicture(right, [50, 50, 30, 30], null).setEnhance(false).setClipToPage(true);
  addText(right, [120, 30, 40, 20], "Summer").setAutoSizeMode("scale-font");
  right.addStickerElement(createSticker());
  automatic.addPictures([createPicture(), createPicture(2000, 3000)]);
  automatic.autoLayout().mirror("horizontal");
  return book;
}

describe("a book with every kind of element, frame and background", () => {
  it("opens as it was stored", () => {
    expectToReopen(createFullBook());
  });

  it("is stored in the form that existing designs have", async () => {
    const ids = /"id": "[\da-f-]{36}"|picture-\d+/g;
    const text = JSON.stringify(getStored(createFullBook()), null, 2).replace(ids, (id) =>
      id.startsWith("picture") ? "picture" : '"id": "element"',
    );
    await expect(`${text}\n`).toMatchFileSnapshot("../testing/storedBook.snap");
  });

  it.each([false, true])("is copied whole (deep: %s), without its history", (deep) => {
    const book = createFullBook();
    for (const element of book.getPageElements()) element.restrict("move");
    const copy = book.clone(deep);
    expect(copy.toJSON()).toEqual(book.toJSON());
    expect(copy.getTransactionManager()).toBeNull();
    expect(copy.getPictures()[0] === book.getPictures()[0]).toBe(!deep);
  });

  it("keeps the time of its last change", () => {
    const json = { ...createFullBook().toJSON(), lastModified: 1234 };
    expect(Composition.fromJSON(json).getLastModified()).toBe(1234);
  });
});

it("leaves out what is default", () => {
  expect(new Composition("simple").toJSON()).toEqual({
    productType: "simple",
    pageGroups: [],
    lastModified: 0,
  });
  expect(new Page(210, 297).toJSON()).toEqual({ width: 210, height: 297 });
  expect(createBook({ spineSize: 0 }).toJSON().spineSize).toBe(0);
});

describe("one picture in several elements", () => {
  it("is one object after reading, with each element's own crop", () => {
    const book = createBook();
    const picture = createPicture();
    addPicture(book.getPage(1), [50, 50, 40, 30], picture);
    addPicture(book.getPage(4), [50, 50, 40, 30], picture).setCropZoom(50);

    const [first, second] = Composition.fromJSON(getStored(book)).getPictureElements();
    expect(first.getPicture()).toBe(second.getPicture());
    expect([first.getCropZoom(), second.getCropZoom()]).toEqual([0, 50]);
  });

  it("is merged into the hybrid picture", () => {
    const book = createBook();
    const remote = createPicture();
    const hybrid = new HybridPicture(createPicture(), remote.clone());
    for (const picture of [remote, hybrid]) addPicture(book.getPage(1), [50, 50, 40, 30], picture);
    book.mergePictures();
    expect(book.getPictureElements().map((one) => one.getPicture() === hybrid)).toEqual([
      true,
      true,
    ]);
  });
});

const storedPage = (x: number, ...centers: number[]): PageJSON => ({
  x,
  width: 210,
  height: 200,
  elements: centers.map((center) => ({ type: "picture", x: center, y: 5, width: 10, height: 10 })),
});

describe("a book from before spines were stored", () => {
  function open(pages: PageJSON[], changes: object = {}) {
    const json: CompositionJSON = { productType: "book", pageGroups: [{ pages }], ...changes };
    const book = Composition.fromJSON(json);
    expectToReopen(book);
    const describePage = (page: Page) =>
      `${page.getX()}+${page.getWidth()}: ${page.getElements().map((element) => element.getX())}`;
    return [book.getSpineSize(), ...book.getPages().map(describePage)];
  }
  const twoPages = [storedPage(0, 50), storedPage(216, 100, 20)];
  const untouched = [null, "0+210: 50", "216+210: 100,20"];

  it.each([
    ["a front cover alone", [storedPage(215, 100)], {}, [5, "0+425: 315"]],
    ["a back and a front cover", twoPages, {}, [6, "0+426: 50,316,236"]],
    ["an unknown cover type", twoPages, { coverType: "hard" }, [6, "0+426: 50,316,236"]],
    ["a whole cover", [storedPage(0, 100)], {}, [null, "0+210: 100"]],
    [
      "a linen cover, whose first spread is an inner one",
      twoPages,
      { coverType: "linen" },
      untouched,
    ],
    ["another product type", twoPages, { productType: "simple" }, untouched],
    ["a spine of 0", twoPages, { spineSize: 0 }, [0, ...untouched.slice(1)]],
  ])("opens with %s", (_, pages, changes, expected) => {
    expect(open(structuredClone(pages), changes)).toEqual(expected);
  });
});

describe("a damaged record", () => {
  const withPage = (page: object) => ({ pageGroups: [{ pages: [{ ...storedPage(0), ...page }] }] });
  const withElement = (element: object) =>
    withPage({ elements: [{ type: "picture", width: 10, height: 10, ...element }] });

  it.each([
    [{ pageGroups: undefined }, 'The design has no list of "pageGroups"'],
    [{ pageGroups: [{}] }, 'The design has no list of "pages"'],
    [{ pageLayoutProviders: [{ type: "grid" }] }, "Unknown page layout provider type: grid"],
    [withPage({ width: 0 }), "Page width must be greater than 0 but is 0"],
    [withPage({ height: undefined }), "Page height must be greater than 0 but is undefined"],
    [withPage({ background: { type: "pattern" } }), "Unknown background type: pattern"],
    [withElement({ type: "video" }), "Unknown page element type: video"],
    [withElement({ width: null }), "Invalid width: null"],
    [withElement({ x: "left" }), "Invalid X position: left"],
    [withElement({ opacity: 2 }), "Invalid opacity: 2"],
    [withElement({ picture: { original: { type: "scan" } } }), "Unknown picture type: scan"],
    [withElement({ frame: { type: "Oval" } }), 'Unsupported frame JSON: {"type":"Oval"}'],
  ])("fails and stays as it is (%#)", (damage, message) => {
    const text = JSON.stringify({ ...getStored(createBook()), ...damage });
    const json = JSON.parse(text);
    expect(() => Composition.fromJSON(json)).toThrow(message);
    expect(JSON.stringify(json)).toBe(text);
  });
});
