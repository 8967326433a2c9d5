import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";
import {
  composeViews,
  createFrame,
  createItem,
  createPage,
  createPicture,
  createSticker,
  createText,
  ProductId,
  pickPhoto,
} from "../../testing/designs";
import { addFault, clearFaults, useShop } from "../../testing/shop";

const { Composition, PageBackground } = qem.composition;
type Composition = qem.composition.Composition;

useShop();
afterEach(clearFaults);

const store = (composition: Composition) => JSON.parse(JSON.stringify(composition.toObject()));

/** The name of each page's picture, or "-". */
const contentOf = (composition: Composition) =>
  composition
    .getPages()
    .map((page) => page.getPictureElements()[0]?.getPicture()?.getName() ?? "-")
    .join("");

function fill(composition: Composition, names: string): Composition {
  [...names].forEach((name, i) => {
    if (name !== "-") composition.getPages()[i].applyPictures([createPicture(name)]);
  });
  return composition;
}

it("makes every older product of the shop, for every page count, and reads it back equal", async () => {
  const portfolio = await qem.portfolio.portfolio.load();
  const products = portfolio.getProductsByTag(qem.portfolio.ProductTag.COMPOSITION_PRODUCT);
  expect(products.length).toBeGreaterThan(5);
  for (const product of products) {
    for (const count of product.getOption("pagecount")?.getValues() ?? [null]) {
      const options = count ? { pagecount: count.getId() } : undefined;
      const { item, composition } = await createItem(product.getId(), options);
      const covers = composition.hasCover() ? 1 : 0;
      if (count) expect(composition.getPageCount()).toBe(Number(count.getId()) + covers);
      await composition.applyFirstLayout();
      item.validate();
      const record = store(composition);
      expect(store(Composition.fromObject(record))).toEqual(record);
      expect(store(composition.clone())).toEqual(record);
    }
  }
});

it("keeps the customer's long texts whole in the first layout", async () => {
  const { composition } = await createItem(ProductId.CALENDAR);
  const [cover] = composition.getPages();
  const text = "Été à la mer chez Mamie Lucette et Papi Jean";
  cover.addElement(createText([50, 30, 80, 30], text));
  await composition.applyFirstLayout();
  const [title] = cover.getTextElements();
  await title.loadImage();
  expect([title.getText(), title.getTextImage().isOverflow()]).toEqual([text, false]);
});

it("is checked with the texts whose pictures are still on their way", async () => {
  const { composition } = await createItem(ProductId.CARD);
  const text = createText([50, 30, 80, 10], "Nous vous embrassons très fort. ".repeat(5));
  composition.getPages()[0].addElement(text);
  await composition.validatePictures(true);
  expect(text.getValidator().hasProblem("overflow")).toBe(true);
  text.setSize(new nuvel.Dimension(80, 90));
  await composition.validatePictures(true);
  expect(text.getValidator().hasProblem("overflow")).toBe(false);
});

it("is checked though the server never draws its texts", async () => {
  const { composition } = await createItem(ProductId.CARD);
  const text = createText([50, 30, 80, 10], "Été");
  composition.getPages()[0].addElement(text);
  vi.spyOn(text, "findOverflow").mockReturnValue(new Promise(() => {}));
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const check = composition.validatePictures(true);
  await vi.runAllTimersAsync();
  await check;
});

it("goes to the order with its photos and texts, and comes back", async () => {
  await qem.runtime.Runtime.get().initialize();
  const { item, composition } = await createItem(ProductId.CARD);
  composition.getPages()[0].applyPictures([await pickPhoto()]);
  await item.upload();
  const [ordered] = (await qem.cart.cartService.loadCart()).getItems();
  const design = (ordered as qem.cart.CompositionCartItem).getComposition()!;
  expect(design.getPictures().map((picture) => picture.isLocal())).toEqual([false]);
  expect(design.getTextElements()[0].getText()).toBe("Merci !");
  expect([design.getCartItem(), composition.getCartItem()]).toEqual([ordered, item]);
  expect(await design.validateServerPictures()).toBe(false);
});

describe("a stored design", () => {
  const createRecord = () => {
    const frame = createFrame([50, 50, 80, 60], createPicture("a", 400, 200));
    return store(composeViews([createPage(100, 100, frame, createText([50, 90, 80, 10], "Hi"))]));
  };

  it("of an old form has its cropping in pixels, no tags and only a note of its overlay", () => {
    const record = createRecord();
    record.pages[0].layers[0].elements[0].cropping = { x: 100, y: 0, width: 200, height: 100 };
    delete record.pages[0].tags;
    record.views[0].overlayPresent = true;
    const read = Composition.fromObject(record);
    expect(read.getPictureElements()[0].getCropping()).toEqual(
      new qem.io.Cropping(0.5, 0.25, 0.5, 0.5),
    );
    expect(read.getPages()[0].getTags()).toEqual(["bug.lostTags"]);
    expect(read.getView(0).getOverlay()?.getTiles()).toHaveLength(1);
  });

  it.each([
    [{ type: "video" }, "Unknown composition element type: video"],
    [{ position: null }, "Invalid position in a stored design: null"],
    [{ size: { width: "wide", height: 1 } }, 'Invalid width in a stored design: "wide"'],
    [{ filters: [{ type: "constructor" }] }, "Unknown picture filter: constructor"],
  ])("with the element %j is refused", (damage, message) => {
    const record = createRecord();
    Object.assign(record.pages[0].layers[0].elements[0], damage);
    expect(() => Composition.fromObject(record)).toThrow(message);
  });

  it("makes no object of a foreign class and loads nothing that its text names", () => {
    const record = createRecord();
    const made = vi.fn();
    nuvel.register(made as unknown as new () => object, "test.Foreign");
    customElements.define(
      "x-live",
      class extends HTMLElement {
        live = made();
      },
    );
    const text = "<p><span>Hi<x-live></x-live></span></p>";
    Object.assign(record.pages[0].layers[0].elements[1], { text, textImageClass: "test.Foreign" });
    const [element] = Composition.fromObject(record).getTextElements();
    expect([element.getText(), element.getError()]).toEqual([
      "Hi",
      "UNRESOLVED_TEXT_IMAGE_PICTURE",
    ]);
    expect(made).not.toHaveBeenCalled();
  });
});

describe("inserting a view", () => {
  const createBook = (names: string) => {
    const views = [1, 2, 2, 1].map((length) => Array.from({ length }, () => createPage(100, 100)));
    return fill(composeViews(...views), names);
  };

  it.each([
    ["abc--z", 1, "a--bcz"],
    ["abcd--", 1, "a--bcd"],
    ["abc---", 2, "abc---"],
  ])("into %s at %i gives %s", async (before, index, after) => {
    expect(contentOf(await createBook(before).insertView(index))).toBe(after);
  });

  it("never overwrites the last page", async () => {
    const book = createBook("abcd-z");
    await expect(book.insertView(1)).rejects.toBeInstanceOf(nuvel.NotAllowedError);
    expect(contentOf(book)).toBe("abcd-z");
  });
});

describe("a full book", () => {
  const names = "Cabcdefghijklmnopqrstuvwx";

  it("grows for a new spread, with its cover fitted, and shrinks again without it", async () => {
    const { item, composition } = await createItem(ProductId.BOOK);
    const grown = await fill(composition, names).insertView(1);
    expect(contentOf(grown)).toBe(`C--${names.slice(1)}${"-".repeat(10)}`);
    expect(
      grown
        .getPages()[0]
        .getElements()
        .map((element) => element.getX()),
    ).toEqual([expect.closeTo(320.6), expect.closeTo(320.6)]);
    expect(contentOf(composition)).toBe(names);
    const shrunk = await grown.removeView(1);
    expect([contentOf(shrunk), item.getOptions()["pagecount"]]).toEqual([names, "24"]);
    expect(item.getComposition()).toBe(shrunk);
  });

  it.each([
    ["a new spread", (book: Composition) => book.insertView(1)],
    ["more pages", (book: Composition) => book.changeOptions({ pagecount: "48" })],
  ])("stays whole when the server fails during %s", async (_, change) => {
    const { item, composition } = await createItem(ProductId.BOOK);
    qem.composition.compositionService.clearCompositionTemplateCache();
    await addFault({ path: "qem/products/definition/classic-book", status: 500, body: "" });
    await expect(change(fill(composition, names))).rejects.toBeDefined();
    expect(item.getComposition()).toBe(composition);
    expect(contentOf(composition)).toBe(names);
    await item.loadProductDefinition();
    expect(() => item.validate()).not.toThrow();
  });
});

it("scales a layout of another size as a whole, but for a cover's spine", async () => {
  const { composition } = await createItem(ProductId.BOOK);
  const page = composition.getPages()[1];
  page.applyLayout(createPage(105, 105, createFrame([52.5, 52.5, 40, 20])).convertToLayout("own"));
  expect(page.getElements()[0].getSize().toObject()).toEqual({ width: 80, height: 40 });
});

it.each([
  ["upright", 0, false, [0.25, 0.5]],
  ["mirrored", 0, true, [0.75, 0.5]],
  ["turned", 1, false, [0.5, 0.75]],
  ["turned and mirrored", 1, true, [0.5, 0.25]],
])("spreads a picture that is %s over two pages", (_, turns, mirrored, centre) => {
  const picture = turns ? createPicture("a", 1000, 2000) : createPicture("a", 2000, 1000);
  const frame = createFrame([20, 20, 30, 30], picture);
  frame.setContentRotation((turns * Math.PI) / 2);
  frame.setMirrored(mirrored);
  const view = composeViews([createPage(100, 100), createPage(100, 100, frame)]).getView(0);
  view.setBackgroundPicture(frame);
  const left = view.getPage(0).getBackgroundPicture()!;
  expect([left.getCropping()?.x, left.getCropping()?.y]).toEqual(centre);
  expect(left.isCropAllowed()).toBe(false);
});

it("loses only the resources that the server is sure not to have", async () => {
  const page = createPage(100, 100, createSticker([0, 0, 9, 9], "withdrawn"));
  page.setBackground(new PageBackground("qem:/resources/SMP/backgrounds/pois"));
  await addFault({ path: "qem/vrx/resources/SMP/backgrounds/pois", status: 500, body: "" });
  const design = composeViews([page]);
  expect(await design.areResourcesMissing()).toBe(true);
  await design.removeMissingResources();
  expect(page.getResourceURIs()).toEqual(["qem:/resources/SMP/backgrounds/pois"]);
  await expect(design.areResourcesMissing()).rejects.toBeDefined();
});

it("offers the other themes when the server no longer has one", async () => {
  const { NotFoundError, ServerErrorData } = qem.error;
  const { resources } = qem.resources;
  const load = resources.loadPackage.bind(resources);
  vi.spyOn(resources, "loadPackage").mockImplementation(async (uri) => {
    if (uri.includes("ocean")) throw new NotFoundError(new ServerErrorData());
    return load(uri);
  });
  qem.composition.compositionService.clearCompositionTemplateCache();
  const { composition } = await createItem(ProductId.BOOK);
  const packages = await composition.loadPackages();
  expect(packages.getOptionalPackages().map((each) => each.getName())).toEqual([
    "Jardin",
    "Fête",
    "Décoration",
  ]);
});

it("reports empty frames, poor pictures and lost ones", async () => {
  const { composition } = await createItem(ProductId.COLLAGE);
  const problems = () =>
    composition
      .getValidator()
      .getProblems(true)
      .map((each) => each.constructor.name);
  expect(problems()).toEqual(["EmptyPageProblem"]);
  composition
    .getPages()[0]
    .applyPictures([createPicture("small", 300, 200), createPicture("large")]);
  expect(problems()).toEqual(["PageWithEmptyPicturesProblem", "PictureQualityProblem"]);
  expect(composition.updateUnloadablePictureElements(["small"])).toBe(true);
  expect(problems()).toEqual(["PageWithEmptyPicturesProblem", "ElementErrorProblem"]);
});

it("keeps its photos while the memory card is out", async () => {
  const { composition } = await createItem(ProductId.COLLAGE);
  const [page] = composition.getPages();
  const photos = [await pickPhoto("beach.jpg"), await pickPhoto("garden.jpg")];
  page.applyPictures(photos);
  const exists = vi.spyOn(nuvel.io.UploaderPicture.prototype, "exists").mockResolvedValue(false);
  onTestFinished(() => exists.mockRestore());
  expect(await composition.validatePictures()).toBe(true);
  expect(composition.getPictures()).toEqual(photos);
  qem.imageCache.create("beach", 300).setError("Not readable");
  exists.mockResolvedValue(true);
  expect(await composition.validatePictures()).toBe(false);
  expect(qem.imageCache.get("beach", 300), "a photo that is back is read again").toBeFalsy();

  exists.mockResolvedValue(false);
  await composition.validatePictures();
  page.applyLayout(page.convertToLayout("own"));
  expect(page.getPictureElements().filter((frame) => frame.getError())).toHaveLength(2);
  page.applyPictures([await pickPhoto("lake.jpg")]);
  expect(composition.getPictures(), "with another beside them").toHaveLength(3);
});
