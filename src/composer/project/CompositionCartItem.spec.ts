import { afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { createTestFont } from "@/duvane/testing/font";
import { TextDocument } from "@/duvane/text/TextDocument";
import { Cropping } from "@/picture/Cropping";
import { Html5Picture } from "@/picture/Html5Picture";
import type { HybridPicture } from "@/picture/HybridPicture";
import { QemPicture } from "@/picture/QemPicture";
import { createImageFile } from "@/picture/testing/imageFiles";
import { loadShop } from "@/picture/testing/olderLibraries";
import { Config } from "@/zirca/Config";
import { loadImage } from "@/zirca/graphics";
import { PrintQuality } from "../composition/PrintQuality";
import type { TextElement } from "../composition/TextElement";
import { getProductDefinition } from "../definition/productDefinition";
import { ImageArea } from "../model/areas/ImageArea";
import { createSticker, getStored, useTestFont } from "../testing/designs";
import { createQuarters } from "../testing/drawings";
import { addPhotos, photo, recordHistory } from "../testing/projects";
import type { CompositionCartItemJSON } from "./CompositionCartItem";
import { Project } from "./Project";

const { useShop, addFault, clearFaults } = await loadShop();
const { CompositionCartItem } = await import("./CompositionCartItem");
const { portfolio, ProductTag } = qem.portfolio;

const CANVAS = 1001;
const BOOK = 1017;
const SIMPLE_BOOK = 1003;
const COLLAGE_DEFINITION = "qem/productDefinition/canvas-collage/definition.json";

useShop();
beforeAll(() => portfolio.load());
afterEach(async () => {
  qem.setLocalBaseUrl(null);
  qem.update.onDataRenewed.trigger();
  await clearFaults();
});

const newItem = (productId: number) =>
  new CompositionCartItem(
    0,
    portfolio.getProductWithFallbackToGroupIdAndOptions(productId, null, {}),
  );
const stored = (item: qem.cart.CartItem): CompositionCartItemJSON =>
  JSON.parse(JSON.stringify(item.toObject()));

async function open(productId: number) {
  const item = newItem(productId);
  const project = await item.getProject();
  return { item, project, page: project.getComposition().getPage(0) };
}

it("every newer product of the shop can be designed with every value of every option", async () => {
  const products = portfolio.getProductsByTag(ProductTag.TENZO_PRODUCT);
  expect(products.length).toBeGreaterThan(5);
  const files = new Set<string>();
  for (const product of products) {
    for (const option of product.getOptions()) {
      const { item, project } = await open(product.getId());
      for (const value of option.getValues()) {
        await item.setOptionValue(option, value);
        expect(project.getOption(option.getId())).toBe(value.getId());
        expect(project.getOptions()).toEqual(item.getOptions());
        const [view] = project.getViewModels().getFirst("preview").getViews();
        for (const area of view.getAreas()) {
          if (area instanceof ImageArea) files.add(area.getImage().getUrl());
        }
      }
    }
  }
  expect(files.size).toBeGreaterThan(4);
  await Promise.all([...files].map((url) => loadImage(url)));
});

describe("changing options", () => {
  it("fits texts into their places with fonts that weren't loaded before", async () => {
    await useTestFont();
    const { item, project } = await open(BOOK);
    const groups = project.getComposition().getPageGroups();
    const text = groups[groups.length - 3].getPages()[0].addTextElement();
    const document = TextDocument.fromPlainText("Vacances chez Mamie Lucette en août");
    document.setFont(createTestFont("Late"));
    document.setFontSize(9);
    text.internalSetDocument(document);
    await item.setOptionValue("format", "280x210");
    const converted = project
      .getComposition()
      .getTextElements()
      .find((each) => !each.isEmpty());
    expect(converted?.getDocument()?.hasFontMetrics()).toBe(true);
    expect(converted?.isOverflow()).toBe(false);
  });

  it("is one undo step that takes the item's options back too", async () => {
    const { item, project, page } = await open(BOOK);
    addPhotos(page, photo("cover"));
    const history = recordHistory(project);
    const before = item.getOptions();
    let warnings = 0;
    item.onCoverContentRemoved.connect(() => warnings++);

    await item.setOptions({ cover: "linen", pagecount: "32" });
    expect([project.getComposition().getNumPages(), item.getPictureIds(), warnings]).toEqual([
      32,
      [],
      1,
    ]);
    history.undo();
    expect([project.getComposition().getNumPages(), item.getPictureIds()]).toEqual([25, ["cover"]]);
    expect(item.getOptions()).toEqual(before);
  });

  it("gives photos their places back when the layouts go that had come with an option", async () => {
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"));
    const getPlace = () =>
      `${project.getComposition().getPictureElements()[0].getRotatedRectangle().getBoundingBox()}`;
    const before = getPlace();
    for (const frame of ["oak", "none"]) {
      await item.setOptionValue("motif", "collage");
      expect(getPlace()).not.toBe(before);
      await item.setOptionValue("frame", frame);
      await item.setOptionValue("motif", "photo");
      expect(getPlace()).toBe(before);
    }
  });

  it("lets a photo fill the canvas again, also when the editor holds it in its places", async () => {
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"));
    const getPhoto = () => project.getComposition().getPictureElements()[0];
    const hold = () => getPhoto().setRestrictions(["move", "resize", "rotate", "remove"]);
    expect(hold().isMaximized()).toBe(true);
    for (const picture of [photo("sea"), photo("beach")]) {
      await item.setOptionValue("motif", "collage");
      expect(hold().setPicture(picture).isMaximized()).toBe(false);
      await item.setOptionValue("motif", "photo");
      expect(getPhoto().isMaximized()).toBe(true);
    }
  });

  it("leaves each photo of a collage in its place, wherever it was before", async () => {
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"), photo("beach"));
    const getElements = () => project.getComposition().getPictureElements();
    const [sea, beach] = getElements();
    sea.setPosition(50, 100);
    beach.setPosition(150, 100);
    await item.setOptionValue("motif", "collage");
    const getPlaces = () =>
      getElements()
        .toSorted((a, b) => a.getY() - b.getY())
        .map((element) => element.getPicture()?.getId());
    const before = getPlaces();
    await item.setOptionValue("format", "600x400");
    expect(getPlaces()).toEqual(before);
  });

  it.each([
    ["photo", "motif", "collage"],
    ["photo", "format", "600x400"],
    ["photo", "zodurazerMultiPanel", "2x1"],
    ["collage", "motif", "photo"],
    ["collage", "format", "600x400"],
    ["collage", "orientation", "portrait"],
  ])("back and forth leaves a %s exactly as it was (%s: %s)", async (motif, option, value) => {
    await useTestFont();
    const { item, project, page } = await open(CANVAS);
    const photos = addPhotos(page, photo("sea"), photo("beach"), photo("dunes"));
    // In another order than that of the layout.
    for (const [index, one] of photos.entries()) one.setPosition(100 + index * 100, 100);
    await page.addTextElement().setText("Vacances chez Mamie Lucette en août");
    await item.setOptionValue("motif", motif);
    const before = getStored(project.getComposition());
    const present = item.getOptions()[option];
    await item.setOptionValue(option, value);
    expect(getStored(project.getComposition())).not.toEqual(before);
    await item.setOptionValue(option, present);
    expect(getStored(project.getComposition())).toEqual(before);
  });

  it("gives back the first design also after an undo between other options", async () => {
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"))[0].setRectangle(123, 77, 101, 59).setRotation(0.3);
    const history = recordHistory(project);
    const before = getStored(project.getComposition());
    for (const format of ["400x300", "600x400"]) await item.setOptionValue("format", format);
    history.undo();
    await item.setOptionValue("format", "300x200");
    expect(getStored(project.getComposition())).toEqual(before);
  });

  it("fixes one photo over all panels, also when another one lay lowest before", async () => {
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"), photo("beach"));
    const getPhotos = () => project.getComposition().getPictureElements();
    for (const panels of ["2x1", "1x1"]) await item.setOptionValue("zodurazerMultiPanel", panels);
    getPhotos()[1].sendToBack();
    await item.setOptionValue("zodurazerMultiPanel", "2x1");
    expect(getPhotos().map((each) => [each.getPicture()?.getId(), each.isLocked()])).toEqual([
      ["beach", true],
      ["sea", false],
    ]);
  });

  it("fixes a photo over two panels as large as the first design, which an undo gives back free", async () => {
    const { item, project } = await open(CANVAS);
    await item.setOptionValue("format", "600x400");
    const [sea] = addPhotos(project.getComposition().getPage(0), photo("sea"));
    const history = recordHistory(project);
    await item.setOptionValue("orientation", "portrait");
    await item.setOptionValue("format", "400x300");
    await item.setOptionValue("zodurazerMultiPanel", "2x1");
    expect([project.getComposition().getPictureElements(), sea.isLocked()]).toEqual([[sea], true]);
    for (const _ of [1, 2, 3]) history.undo();
    expect([project.getComposition().getPictureElements(), sea.isLocked()]).toEqual([[sea], false]);
  });

  it("keeps a layout that the customer has chosen since, though it moves nothing", async () => {
    const { item, project } = await open(SIMPLE_BOOK);
    const [first, other] = ["210x210", "280x210"];
    for (const format of [other, first]) await item.setOptionValue("format", format);
    const page = project.getComposition().getPage(1);
    const place = page.getPictureElements()[0].getRotatedRectangle();
    const layouts = page.getLayoutGroups().flatMap((group) => group.getSuitableLayouts(page));
    layouts.find((layout) => layout.getId() === "single_1x1-1-cover")!.apply(page);
    expect(page.getPictureElements()[0].getRotatedRectangle()).toEqual(place);
    const before = getStored(project.getComposition());
    for (const format of [other, first]) await item.setOptionValue("format", format);
    expect(getStored(project.getComposition())).toEqual(before);
  });

  it("keeps the share of a collage that its title has, also in a size that the customer has chosen", async () => {
    await useTestFont();
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"), photo("beach"));
    await page.addTextElement().setText("Été");
    await item.setOptionValue("motif", "collage");
    project.getComposition().getPage(0).addStickerElement(createSticker());
    const getSize = () =>
      project.getComposition().getTextElements()[0].getDocument()!.getSmallestFontSize();
    const given = getSize();
    await item.setOptionValue("format", "600x400");
    expect(getSize()).toBeGreaterThan(1.9 * given);
    await item.setOptionValue("format", "300x200");
    expect(getSize()).toBe(given);
    project.getComposition().getTextElements()[0].getDocument()!.setFontSize(7);
    await item.setOptionValue("format", "600x400");
    expect(getSize()).toBe(14);
  });

  it("halves letters that fill the place of a photo, on a canvas half as large", async () => {
    await useTestFont();
    const { item, project } = await open(CANVAS);
    await item.setOptions({ motif: "collage", format: "600x400" });
    const canvas = project.getComposition().getPage(0);
    addPhotos(canvas, photo("sea"), photo("beach"));
    for (const name of ["Été", "Saint-Malo"]) await canvas.addTextElement().setText(name);
    const text = canvas.getTextElements().find((each) => each.getAutoSizeMode() === "none")!;
    await text.setText("Les vacances de Mamie Lucette à Saint-Malo et dans les environs");
    text.getDocument()!.setFontSize(20);
    expect(text.isOverflow()).toBe(false);
    await item.setOptionValue("format", "300x200");
    const converted = project.getComposition().getElementById(text.getId()) as TextElement;
    expect(converted.getDocument()!.getSmallestFontSize()).toBe(10);
  });

  it("keeps what the customer has changed about a text in between", async () => {
    const { item, project, page } = await open(CANVAS);
    await page.addTextElement().setText("Été");
    await item.setOptionValue("format", "600x400");
    project.getComposition().getTextElements()[0].setOpacity(0.5);
    await item.setOptionValue("format", "300x200");
    expect(project.getComposition().getTextElements()[0].getOpacity()).toBe(0.5);
  });

  it("lays out photos that have come while there were no layouts", async () => {
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"));
    await item.setOptionValue("motif", "collage");
    project.getComposition().getPage(0).addStickerElement(createSticker());
    await item.setOptionValue("motif", "photo");
    addPhotos(project.getComposition().getPage(0), photo("beach"));
    await item.setOptionValue("motif", "collage");
    const collage = project.getComposition().getPage(0);
    expect(collage.getLayout()?.suits(collage)).toBe(true);
  });

  it("puts no photo that goes back to its place in front of what was added meanwhile", async () => {
    const { item, project, page } = await open(CANVAS);
    const [sea, beach] = addPhotos(page, photo("sea"), photo("beach"));
    sea.setOrder(9);
    beach.setOrder(5);
    await item.setOptionValue("motif", "collage");
    const sticker = project.getComposition().getPage(0).addStickerElement(createSticker());
    await item.setOptionValue("motif", "photo");
    const ids = [beach, sea, sticker].map((element) => element.getId());
    const stack = project.getComposition().getPage(0).getPageElements();
    expect(stack.map((element) => element.getId())).toEqual(ids);
  });

  it("keeps a collage together that the customer has arranged by hand", async () => {
    const { item, project, page } = await open(CANVAS);
    addPhotos(page, photo("sea"), photo("beach"));
    await item.setOptionValue("motif", "collage");
    const getElements = () => project.getComposition().getPictureElements();
    const getShare = () => getElements()[0].getHeight() / getElements()[0].getPage().getHeight();
    const before = getShare();
    const [, beach] = getElements();
    beach.getPage().setAutoLayouting(false);
    beach.setPosition(beach.getX() + 5, beach.getY() + 5);
    await item.setOptionValue("format", "600x400");
    expect(getShare()).toBeCloseTo(before);
  });

  it("takes effect at once while there is no design", () => {
    const item = newItem(BOOK);
    void item.setOptionValue("cover", "linen");
    void item.setOptionValue("pagecount", "32");
    expect(item.getOptions()).toMatchObject({ cover: "linen", pagecount: "32" });
  });

  it("twice, with a late first answer, ends with the second choice", async () => {
    const { item, project } = await open(CANVAS);
    await addFault({ path: COLLAGE_DEFINITION, delay: 100 });
    await Promise.all([
      item.setOptionValue("motif", "collage"),
      item.setOptionValue("motif", "photo"),
    ]);
    expect([item.getOptions().motif, project.getOption("motif")]).toEqual(["photo", "photo"]);
    expect(project.getComposition().getPageLayoutProviders()).toEqual([]);
  });

  it("is over before anybody gets the design to order it", async () => {
    const { item } = await open(CANVAS);
    await addFault({ path: COLLAGE_DEFINITION, delay: 100 });
    void item.setOptionValue("motif", "collage");
    expect((await item.getProject()).getOption("motif")).toBe("collage");
  });

  it("takes back a change that fails, but not the one after it", async () => {
    const { item, project } = await open(CANVAS);
    await addFault({ path: COLLAGE_DEFINITION, status: 500 });
    const failing = item.setOptionValue("motif", "collage");
    const next = item.setOptionValue("format", "400x300");
    await expect(failing).rejects.toThrow("failed with status code 500");
    await next;
    await expect(item.setOptions({ frame: "oak", size: "XL" })).rejects.toThrow(
      "Product does not have the option size",
    );
    expect(item.getOptions()).toMatchObject({ motif: "photo", format: "400x300", frame: "none" });
    expect(project.getOptions()).toEqual(item.getOptions());
  });

  it("while the project loads reaches the project", async () => {
    const item = newItem(CANVAS);
    const [project] = await Promise.all([
      item.getProject(),
      item.setOptionValue("motif", "collage"),
    ]);
    expect(project.getComposition().getPageLayoutProviders()).toHaveLength(1);
  });
});

it("a project that failed to load is tried again, and then shared", async () => {
  const item = newItem(CANVAS);
  await addFault({ path: "qem/productDefinition/canvas/definition.json", status: 503, times: 1 });
  await expect(item.getProject()).rejects.toThrow("503");
  const [first, second] = await Promise.all([item.getProject(), item.getProject()]);
  expect(first).toBe(second);
  expect(first.getLastModified()).toBe(0);
});

it("a definition is loaded once, until the offline data is renewed", async () => {
  const fetch = vi.spyOn(globalThis, "fetch");
  const url = `${location.origin}/${COLLAGE_DEFINITION}`;
  const definition = await getProductDefinition("canvas-collage");
  expect([definition.baseURI, await getProductDefinition(url)]).toEqual([url, definition]);
  expect(fetch.mock.calls).toMatchObject([[{ url: `${url}?referringHost=${location.host}` }]]);
  fetch.mockRestore();
  qem.update.onDataRenewed.trigger();
  expect(await getProductDefinition(url)).not.toBe(definition);
});

it("observers of the content follow the design into its new composition", async () => {
  const { item, project } = await open(BOOK);
  const pagesAndPictures: number[] = [];
  const subscription = item
    .observeCompositionContent()
    .subscribe((composition) =>
      pagesAndPictures.push(composition.getPictures().length + composition.getNumPages()),
    );
  await item.setOptionValue("pagecount", "32");
  addPhotos(project.getComposition().getPage(1), photo("a"));
  subscription.unsubscribe();
  await item.setOptionValue("pagecount", "40");
  expect([...new Set(pagesAndPictures)]).toEqual([25, 33, 34]);
});

describe("a stored item", () => {
  it("reads back equal through the platform's cart items, and tells which pictures to enhance", async () => {
    const { item, page } = await open(BOOK);
    const both = photo("both");
    const elements = addPhotos(page, both, both, both, photo("plain"), photo("enhanced"));
    for (const [index, element] of elements.entries()) element.setEnhance(index % 2 === 0);
    item.setProjectName("Été");

    const json = stored(item);
    expect(stored(qem.cart.CartItem.fromObject(structuredClone(json)))).toEqual(json);
    expect(json).toMatchObject({
      pictureIds: ["both", "plain", "enhanced"],
      imageEnhancementByPictureId: {
        both: "ENHANCE_AND_KEEP_ORIGINAL",
        plain: "ORIGINAL",
        enhanced: "ENHANCE",
      },
      storageProjectName: "Été",
    });
  });

  it("whose product has lost an option or a value follows its design back and forth", async () => {
    const json = stored((await open(CANVAS)).item);
    const options = { lining: "red", ...json.options, frame: "steel" };
    const read = CompositionCartItem.fromJSON({
      ...json,
      options,
      project: { ...json.project!, options },
    });
    expect(read.findOptionWithLostValue()?.getId()).toBe("frame");
    const project = await read.getProject();
    const history = recordHistory(project);
    const before = read.getOptions();
    expect(before).toEqual({ ...json.options, frame: "steel" });

    await read.setOptionValue("format", "400x300");
    await read.setOptionValue("frame", "oak");
    expect([project.getOption("format"), project.getOption("frame")]).toEqual(["400x300", "oak"]);
    history.undo();
    history.undo();
    expect(read.getOptions()).toEqual(before);
  });

  it("can have the platform's pictures replaced as its project is read", async () => {
    const { project, page } = await open(BOOK);
    const record = {
      location: 1,
      title: "",
      fileSize: 1,
      lastModified: 0,
      logicalSize: { width: 300, height: 200 },
      mimeType: "image/jpeg",
      url: "/picture",
    } as const;
    const uploaded = (id: string) =>
      new QemPicture(qem.io.Picture.fromObject({ ...record, id }), `local-${id}`);
    const [cropped] = addPhotos(page, uploaded("a"), uploaded("b"), photo("remote"));
    cropped.setEnhance(true).setCropping(new Cropping(0.4, 0.4, 0.5, 0.5));

    const asked: string[] = [];
    const read = Project.fromJSON(project.toJSON(), (id, enhance) => {
      asked.push(id);
      return id === "a" ? { url: "https://print.example/a.jpg", enhance } : null;
    });
    const [first] = read
      .getComposition()
      .getPictureElements()
      .filter((element) => !element.isEmpty());
    expect(asked).toEqual(["a", "b"]);
    expect(first.getPicture()?.toJSON()).toMatchObject({
      id: "a-enhanced",
      localId: "local-a-enhanced",
      url: "https://print.example/a.jpg",
    });
    expect([first.isEnhance(), first.getCropping()]).toEqual([true, cropped.getCropping()]);
    expect(read.getComposition().getPictureById("b")).toBeInstanceOf(QemPicture);
  });

  it("of the server's cart fetches its project from there", async () => {
    const { item, page } = await open(BOOK);
    addPhotos(page, photo("cover"));
    const { project, ...record } = { ...stored(item), id: 7 };
    await addFault({ path: "qem/cart/items/7/project", status: 200, body: project });
    const read = qem.cart.CartItem.fromObject(record) as typeof item;
    expect(stored(read)).not.toHaveProperty("project");
    await read.getProject();
    expect(read.getPictureIds()).toEqual(["cover"]);
  });

  it("names the published files of its definition, while a device reads its own copy", async () => {
    const json = stored((await open(CANVAS)).item);
    const withDefinition = (more: object) => ({
      ...json,
      project: {
        ...json.project!,
        productDefinition: { ...json.project!.productDefinition, ...more },
      },
    });
    const baseURIOf = (item: qem.cart.CartItem) => stored(item).project?.productDefinition.baseURI;
    const published = "https://cloud.example/products/12/composition/3/definition.json";
    const local = "https://device.example/qem/productDefinition/12/composition/3/definition.json";
    const created = CompositionCartItem.fromJSON(withDefinition({ baseURI: local }));

    qem.setLocalBaseUrl("https://device.example/");
    const read = CompositionCartItem.fromJSON(withDefinition({ baseURI: published }));
    expect([(await read.getProject()).getProductDefinition().baseURI, baseURIOf(read)]).toEqual([
      local,
      published,
    ]);
    expect(baseURIOf(created)).toBe(local.replace("https://device.example/", qem.baseUrl));
    new Config("composer").setString("productDefinitionStorageUrl", "https://cloud.example/");
    expect(baseURIOf(created)).toBe(published);
  });
});

it("the thumbnail is drawn again only for a changed design or a larger size", async () => {
  const { item } = await open(CANVAS);
  const draw = async (size?: number) => {
    await item.updateThumbnail(size);
    const { width, height } = await loadImage(item.getThumbnailDataUrl()!);
    return [width, height];
  };
  expect([await draw(), await draw(512), await draw()]).toEqual([
    [256, 171],
    [512, 341],
    [512, 341],
  ]);
  await item.setOptionValue("orientation", "portrait");
  const copy = item.clone();
  await copy.updateThumbnail();
  expect(await draw()).toEqual([171, 256]);
  expect(copy.getThumbnailDataUrl()).toBe(item.getThumbnailDataUrl());
});

it("the thumbnail is drawn again after a photo has failed in it", async () => {
  const { item, page } = await open(CANVAS);
  const photo = createQuarters();
  addPhotos(page, photo)[0].setRectangle(page.getWidth() / 2, page.getHeight() / 2, 100, 100);
  const failure = vi
    .spyOn(Object.getPrototypeOf(photo), "loadImage")
    .mockRejectedValue(new Error("Offline"));
  onTestFinished(() => failure.mockRestore());
  await item.updateThumbnail();
  const flawed = item.getThumbnailDataUrl();
  failure.mockRestore();
  await item.updateThumbnail();
  expect(item.getThumbnailDataUrl()).not.toBe(flawed);
});

it("only pictures on the device are shrunk for the upload, to what their place needs", async () => {
  const { item, page } = await open(CANVAS);
  const canvas = new OffscreenCanvas(2400, 1200);
  canvas.getContext("2d");
  const file = new File([await canvas.convertToBlob()], "local.png", { type: "image/png" });
  const [element] = addPhotos(page, await Html5Picture.create(file), photo("remote"));
  element.setRectangle(100, 100, 100, 150);
  // 150 mm at 150 dpi are 886 pixels, and the upright place shows the picture's whole height.
  const sizes = item
    .getResizeBeforeUploadSizes(0, 0)
    .map(({ picture, size }) => [picture.getName(), size.getHeight()]);
  expect(sizes).toEqual([["local.png", 886]]);
});

it("a photo goes up once more when its place has grown since, or for a saved project", async () => {
  const { item, page } = await open(CANVAS);
  const image = await createImageFile("image/jpeg", 3000, 2000, 6);
  const [element] = addPhotos(page, await Html5Picture.create(image));
  /** Resolves with how many photos were sent. */
  const upload = async (height: number, reserve?: number) => {
    element.setRectangle(0, 0, height / 2, height);
    const uploads = qem.cart.CartItem.getLocalIdealPictureSizes([item], reserve);
    if (uploads.length > 0) await new qem.cart.progress.UploadPictures(uploads);
    return uploads.length;
  };
  expect([await upload(100), await upload(50), await upload(150), await upload(150)]).toEqual([
    1, 0, 1, 0,
  ]);
  // The copy has too few pixels for it, but not the photo.
  element.setRectangle(0, 0, 200, 400);
  expect(element.getPrintQuality(item.getPrintResolution())).toBe(PrintQuality.GOOD);
  const all = Number.POSITIVE_INFINITY;
  expect([await upload(150, all), await upload(150, all)]).toEqual([1, 0]);
  expect(element.getPicture()?.getHeight()).toBe(3000);
});

it("a photo that is chosen once more has its new file in all places, also after an undo", async () => {
  const { item, project, page } = await open(CANVAS);
  const file = await createImageFile("image/jpeg", 3000, 2000);
  const picture = await Html5Picture.create(file);
  const elements = addPhotos(page, picture, picture);
  for (const element of elements) element.setRectangle(0, 0, 30, 20);
  elements[1].setCropping(new Cropping(0.5, 0.5, 0.5, 0.5));
  const history = recordHistory(project);

  const chooseAgain = async () => {
    elements[0].clear();
    const moved = new File([file], "moved.jpg", { type: file.type });
    const chosen = await Html5Picture.create(moved);
    item.takeFiles([chosen]);
    elements[0].setPicture(chosen);
    history.commit();
    for (const step of [() => {}, () => history.undo()]) {
      step();
      const sources = elements.map((each) => each.getEditablePicture()?.getSource());
      expect(sources.map((source) => (source as Html5Picture).getFile())).toEqual([moved, moved]);
      expect(elements[1].getCropping().getWidth()).toBe(0.5);
    }
  };
  await chooseAgain();

  await new qem.cart.progress.UploadPictures(qem.cart.CartItem.getLocalIdealPictureSizes([item]));
  // As in a design that is opened again.
  const uploaded = elements[0].getPicture() as HybridPicture;
  uploaded.replace(uploaded.getRemotePicture());
  expect(elements[1].getPictureSize().getWidth()).toBeLessThan(3000);
  await chooseAgain();
});

it("all items that share a copy on the server get the larger one", async () => {
  const { item, page } = await open(CANVAS);
  addPhotos(page, await Html5Picture.create(await createImageFile("image/jpeg", 3000, 2000, 6)));
  const upload = async (...items: (typeof item)[]) => {
    for (const [index, each] of items.entries()) {
      const length = 100 * (index + items.length);
      each.getPictureElements()[0].setRectangle(0, 0, length / 2, length);
    }
    await new qem.cart.progress.UploadPictures(qem.cart.CartItem.getLocalIdealPictureSizes(items));
  };
  await upload(item);
  const copy = item.clone();
  await upload(item, copy);
  const [first, second] = [item, copy].map((each) => each.getPictureElements()[0].getPicture()!);
  expect(second.getId()).toBe(first.getId());
  expect(second.getHeight()).toBeGreaterThan(1700);
});

it("a photo whose copy the server has dropped is uploaded again", async () => {
  const { item, page } = await open(CANVAS);
  addPhotos(page, await Html5Picture.create(await createImageFile("image/png")));
  await item.upload();
  const [lost] = item.getPictureIds();
  const body = { [lost]: "PICTURE_NOT_FOUND" };
  await addFault({ path: "qem/pictures/validate", status: 200, body });
  await item.upload();
  const [sent] = item.getPictureIds();
  expect(sent).not.toBe(lost);
  expect(item.getPictures()[0].isLocal()).toBe(false);
});
