import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { config } from "@/nuvel/core/config";
import { Dimension, Rectangle } from "@/nuvel/core/geometry";
import { URLPicture } from "@/nuvel/io/files";
import { Cropping } from "../../io/cropping";
import { HybridPicture } from "../../io/hybrid";
import { Picture } from "../../io/picture";
import { portfolio } from "../../portfolio/portfolio";
import { Product } from "../../portfolio/product";
import type { CartItemRecord } from "../../records/cart";
import { type ProductRecord, ProductTag } from "../../records/catalogue";
import { levelRecord, optionRecord, productRecord, variantRecord } from "../../testing/catalogue";
import { composeViews, createDesign, createFrame, createPage } from "../../testing/designs";
import { CartItem, CompositionCartItem, ModifiedByUserType, PhotoCartItem } from ".";

const product = (members: Partial<ProductRecord>) => Product.fromObject(productRecord(members));

class DevicePicture extends URLPicture {
  override isLocal = () => true;
}

const photo = (width: number, height: number, id = "beach.jpg") =>
  new HybridPicture(new DevicePicture(id, new Dimension(width, height)));

beforeEach(() => {
  vi.spyOn(portfolio, "getProductWithFallbackToGroupIdAndOptions").mockImplementation((id) =>
    product({ id, tags: tagsById[id] ?? [] }),
  );
});
afterEach(() => {
  vi.restoreAllMocks();
});

const { COMPOSITION_PRODUCT, PHOTO_PRODUCT, TENZO_PRODUCT, VARIABLE_FORMAT } = ProductTag;
const tagsById: Readonly<Record<number, readonly string[]>> = {
  1: [COMPOSITION_PRODUCT],
  2: [PHOTO_PRODUCT],
  3: [COMPOSITION_PRODUCT, TENZO_PRODUCT],
};

describe("the options of an item", () => {
  const framed = product({
    options: [
      optionRecord("format", ["small", "large"]),
      optionRecord("frame", ["none", "oak"]),
      optionRecord("colour", ["white", "black"], { type: "HIDDEN" }),
    ],
    dependentOption: levelRecord(
      "format",
      [variantRecord("small"), variantRecord("large")],
      levelRecord("frame", [variantRecord("none"), variantRecord("oak")]),
    ),
  });
  const small = variantRecord("small", {
    dependentOption: levelRecord("frame", [variantRecord("none")]),
  });
  const restricted = product({
    options: [optionRecord("format", ["large", "small"]), optionRecord("frame", ["oak", "none"])],
    dependentOption: levelRecord("format", [
      variantRecord("large", { dependentOption: levelRecord("frame", [variantRecord("oak")]) }),
      small,
    ]),
  });

  it("begin with the product's defaults", () => {
    const item = new CartItem(0, framed);
    expect(item.getOptions()).toEqual({ format: "small", frame: "none", colour: "white" });
    expect(item.getOptionValue("frame")?.getId()).toBe("none");
  });

  it("give way to the choice of others before listeners hear of it", () => {
    const item = new CartItem(0, restricted);
    const events: unknown[] = [];
    item.on("optionChanged", (_, ...args) => events.push([...args, item.getOptions()["frame"]]));
    item.setOptionValue("format", "small");
    item.setOptionValue("format", "small");
    expect(events).toEqual([["format", "small", "large", "none"]]);
    expect(item.getOptions()).toEqual({ format: "small", frame: "none" });
    item.setOptions({ format: "large" });
    expect(item.getOptions()).toEqual({ format: "large", frame: "oak" });
  });

  it("stay as chosen, also where the product's defaults don't go together", () => {
    const poster = product({
      options: [optionRecord("format", ["small", "large"]), optionRecord("frame", ["oak", "none"])],
      dependentOption: levelRecord("format", [
        small,
        variantRecord("large", {
          dependentOption: levelRecord("frame", [variantRecord("oak"), variantRecord("none")]),
        }),
      ]),
    });
    const chosen = { format: "large", frame: "none" };
    const [item, edited] = [new CartItem(0, poster), new CartItem(0, poster)];
    item.setOptions(chosen);
    expect(item.getOptions(), "at once").toEqual(chosen);
    edited.setOptionValue("format", "large");
    expect(edited.getOptions(), "one by one").toEqual(chosen);
  });

  it("take over what comes before a wrong one", () => {
    const item = new CartItem(0, framed);
    const change = vi.fn();
    item.onChanged().add(change);
    expect(() => item.setOptions({ format: "large", size: "xl" })).toThrow(
      "Product does not have the option size",
    );
    expect(() => item.setOptions({ frame: "steel" })).toThrow(
      "Option does not have the value steel",
    );
    expect(item.getOptions()["format"]).toBe("large");
    item.setOptions({ frame: "oak", colour: "black" });
    expect(change).toHaveBeenCalledOnce();
    item.setOptionValue("frame", "none", true);
    expect(item.getOptions()["colour"]).toBe("white");
  });

  it("of a stored design may be sold no longer, which keeps nobody from choosing others", () => {
    const stored = { format: "small", frame: "steel", colour: "white", size: "xl" };
    const item = new CartItem(0, framed, 1, stored);
    const before = item.getOptions();
    expect(before).toEqual({ format: "small", frame: "steel", colour: "white" });
    expect(item.findOptionWithLostValue()?.getId()).toBe("frame");
    item.setOptions({ ...before, colour: "black" });
    item.setOptionValue("frame", "oak");
    expect(item.findOptionWithLostValue()).toBeUndefined();
    item.restoreOptions(before);
    expect(item.getOptions()).toEqual(before);
  });

  it("of a stored design get the defaults of newer ones, also when it comes back", () => {
    const stored = { format: "large" };
    const item = new CartItem(0, framed, 1, stored);
    const before = item.getOptions();
    expect(before).toEqual({ format: "large", frame: "none", colour: "white" });
    item.setOptionValue("frame", "oak");
    item.restoreOptions(stored);
    expect(item.getOptions()).toEqual(before);
  });

  it("of a stored design follow the shop only where nobody sees them", () => {
    const options = [
      optionRecord("depth", ["3"], { type: "HIDDEN", hiddenInCart: true }),
      optionRecord("pagecount", ["36"], { type: "HIDDEN" }),
    ];
    const item = new CartItem(0, product({ options }), 1, { depth: "2", pagecount: "24" });
    expect(item.getOptions()).toEqual({ depth: "3", pagecount: "24" });
  });

  it.each([
    ["frameSize", 100],
    ["area", 600],
  ])("multiply the price by their sides: %s", (id, expected) => {
    const options = [optionRecord(id, ["20 x 30"])];
    expect(new CartItem(0, product({ options })).getMultiplicatorOptionValue(id)).toBe(expected);
  });
});

describe("the size of a picture for the upload", () => {
  const mm = (width: number, height: number) => new Dimension(width, height);
  const item = new CartItem(0, product({ resolution: 5000 }));

  it.each([
    ["an area that fills its page", mm(100, 100), 0, 0.4, 0.5],
    ["a small area on a large page", mm(200, 200), 0, 0.4, 0.7],
    ["a constant reserve", mm(200, 200), 0.6, 0.4, 0.8],
    ["more than there is", mm(800, 800), 0, 0.4, 1],
  ])("allows for %s", (_, page, constant, relative, factor) => {
    const sizes = [mm(1000, 1500), mm(100, 100), page, constant, relative] as const;
    expect(item.getResizeBeforeUploadFactor(...sizes)).toBeCloseTo(factor);
    const size = item.getResizeBeforeUploadSize(mm(2001, 1000), ...sizes);
    expect(size.toObject()).toEqual({
      width: Math.ceil(2001 * factor),
      height: Math.ceil(1000 * factor),
    });
  });

  it("is the largest that any product needs, for each picture once", () => {
    const designs = [50, 100].map((length, i) => {
      const design = createDesign([photo(4000, 3000)], mm(length, length));
      return new CompositionCartItem(i + 1, product({ resolution: 5000 }), 1, null, design);
    });
    const uploads = CartItem.getLocalIdealPictureSizes(designs);
    // 500 of the 3000 pixels of the shorter side.
    expect(uploads.map(({ size }) => size.toObject())).toEqual([{ width: 667, height: 500 }]);
    const [first, second] = designs.map((design) => design.getPictures()[0]);
    expect(second).toBe(first);
  });

  it.each([
    ["as it lies in its file", 0, { width: 1200, height: 900 }],
    // Only 1500 of its pixels lie along the longer side of its place.
    ["turned by 90°", 1, { width: 1600, height: 1200 }],
  ])("fills a wide place with a photo %s", (_, turns, expected) => {
    const frame = createFrame([150, 100, 200, 100], photo(4000, 3000));
    frame.setContentRotation((turns * Math.PI) / 2);
    const design = composeViews([createPage(300, 200, frame)]);
    const item = new CompositionCartItem(1, product({ resolution: 5000 }), 1, null, design);
    const [upload] = CartItem.getLocalIdealPictureSizes([item]);
    expect(upload!.size.toObject()).toEqual(expected);
  });

  it("is that of the larger product, though the server has a copy for the smaller one", () => {
    onTestFinished(HybridPicture.clearUploadedPicturesCache);
    const beach = photo(4000, 3000);
    const { LOCATION_SERVER } = Picture;
    const copy = [LOCATION_SERVER, "", 1, 1, mm(667, 500), "image/jpeg", "/copy"] as const;
    beach.setUploadedPicture(new Picture("copy", ...copy));
    const findSizes = (length: number) => {
      const design = createDesign([beach], mm(length, length));
      const item = new CompositionCartItem(1, product({ resolution: 5000 }), 1, null, design);
      return CartItem.getLocalIdealPictureSizes([item]).map(({ size }) => size.getWidth());
    };
    expect([findSizes(100), findSizes(200)]).toEqual([[], [1334]]);
  });

  it("is no poor one for its own place, when the design is opened again", () => {
    const frame = createFrame([50, 61, 100, 122], photo(6000, 4500));
    const design = composeViews([createPage(100, 122, frame)]);
    const item = new CompositionCartItem(1, product({ resolution: 11_811 }), 1, null, design);
    const [upload] = CartItem.getLocalIdealPictureSizes([item]);
    frame.setPicture(new URLPicture("beach.jpg", upload!.size), true);
    expect(frame.getValidator().getProblems()).toEqual([]);
  });
});

describe("a print", () => {
  const format = (members: Partial<ProductRecord> = {}) =>
    product({ size: { width: 150, height: 100 }, tags: [PHOTO_PRODUCT], ...members });
  const print = (picture: HybridPicture, members?: Partial<ProductRecord>, cropping?: Cropping) =>
    new PhotoCartItem(1, format(members), 1, picture, null, null, cropping);

  it.each([
    ["lies like its photo", 3000, 2000, {}, { width: 150, height: 100 }],
    ["stands like its photo", 2000, 3000, {}, { width: 100, height: 150 }],
    ["stays as it is for a square", 2000, 2000, {}, { width: 150, height: 100 }],
    [
      "is as long as its photo",
      4000,
      3000,
      { tags: [VARIABLE_FORMAT] },
      { width: 150, height: 112.5 },
    ],
  ])("%s", (_, width, height, members, expected) => {
    expect(print(photo(width, height), members).getTargetSize().toObject()).toEqual(expected);
  });

  it("keeps a cropping of its own shape and cuts any other one", () => {
    const size = new Dimension(3000, 2000);
    const crop = (x: number, y: number, width: number, height: number) =>
      Cropping.fromRectangle(new Rectangle(x, y, width, height), size);
    const fitting = crop(100, 100, 1500, 1005);
    expect(print(photo(3000, 2000), {}, fitting).getCorrectedCropping()).toBe(fitting);
    const square = print(photo(3000, 2000), {}, crop(300, 0, 1500, 1500));
    expect(square.getCorrectedCropping()?.toRectangle(size).round().toObject()).toEqual({
      x: 300,
      y: 250,
      width: 1500,
      height: 1000,
    });
    const panorama = print(photo(6000, 1500), { tags: [VARIABLE_FORMAT] }, fitting);
    expect(panorama.getCorrectedCropping()).toBe(fitting);
  });

  it.each([
    [3000, "crop"],
    [4000, "extend"],
  ])("of variable length is ordered whole: %i x 2000 pixels", (width, expected) => {
    const options = [optionRecord("autoAdjustment", ["crop", "extend"])];
    const members = { tags: [VARIABLE_FORMAT], options, resolution: 5000 };
    const item = print(photo(width, 2000), members);
    item.prepareForOrder();
    expect(item.getOptions()).toEqual({ autoAdjustment: expected });
    const [upload] = CartItem.getLocalIdealPictureSizes([item]);
    expect(upload!.size.getHeight(), "enough for the whole paper").toBeGreaterThanOrEqual(500);
  });

  it.each([
    ["its photo", 3000, 750],
    ["the part that is printed", 1500, 1500],
  ])("goes up as large as %s needs", (_, width, expected) => {
    const part = new Rectangle(0, 0, width, (width * 2) / 3);
    const cropping = Cropping.fromRectangle(part, new Dimension(3000, 2000));
    const item = print(photo(3000, 2000), { resolution: 5000 }, cropping);
    const [upload] = CartItem.getLocalIdealPictureSizes([item]);
    expect(upload!.size.getWidth()).toBe(expected);
  });

  it("keeps the laboratory from improving what the user has changed", () => {
    vi.spyOn(console, "log").mockImplementation(() => {});
    const options = [
      optionRecord("imageEnhancement", ["true", "false"]),
      optionRecord("autoAdjustment", ["crop", "extend"]),
    ];
    const item = print(photo(3000, 2000), { options });
    item.verifyOptions();
    expect(item.getOptions()["imageEnhancement"]).toBe("true");
    item.setOptionValue("autoAdjustment", "extend");
    config.setValue("image.enhancement.keepValueOnPrintsExtendAdjustment", true);
    item.verifyOptions();
    expect(item.getOptions()["imageEnhancement"]).toBe("true");
    config.setValue("image.enhancement.keepValueOnPrintsExtendAdjustment", null);
    item.verifyOptions();
    expect(item.getOptions()["imageEnhancement"]).toBe("false");
    const copy = item.clone();
    copy.setOptionValue("autoAdjustment", "crop");
    copy.verifyOptions();
    expect(copy.getOptions()["imageEnhancement"]).toBe("true");

    const always = [optionRecord("imageEnhancement", ["true"]), options[1]!];
    const improved = print(photo(3000, 2000), { options: always });
    improved.setOptionValue("autoAdjustment", "extend");
    improved.verifyOptions();
    expect(improved.getOptions()["imageEnhancement"]).toBe("true");
  });

  it("tells of changes that belong together once", () => {
    const item = print(photo(3000, 2000));
    const change = vi.fn();
    item.onEditablePictureChanged().add(change);
    item.setEditMode(true);
    item.setCropping(null);
    item.setContentRotation(1);
    expect(change).not.toHaveBeenCalled();
    item.setEditMode(false);
    expect(change).toHaveBeenCalledOnce();
  });
});

describe("a stored item", () => {
  const revive = (item: CartItem): CartItem =>
    CartItem.fromObject(JSON.parse(JSON.stringify(item.toObject())) as CartItemRecord);
  const picture = new URLPicture("sea.jpg", new Dimension(300, 200));

  it("comes back as what it was", () => {
    const cropping = new Cropping(0.5, 0.5, 0.8, 0.8);
    const print = new PhotoCartItem(4, product({ id: 2 }), 3, picture, {}, null, cropping, 1, [
      ModifiedByUserType.ACCEPT_QUALITY_PROBLEM,
    ]);
    const design = new CompositionCartItem(5, product({ id: 1 }), 2, {}, createDesign([picture]), {
      forceGridPageLayout: true,
    });
    for (const item of [print, design, new CartItem(6, product({ id: 4 }), 1, {})]) {
      const revived = revive(item.clone());
      expect(revived).toBeInstanceOf(item.constructor);
      expect(revived.toObject()).toEqual(item.toObject());
    }
    design.clone().getComposition()?.getPictureElements()[0].setPicture(null);
    expect(design.getPictures()).toEqual([picture]);
  });

  it("of the newer editors is refused without their model, instead of losing its design", () => {
    const read = (id: number) => () =>
      CartItem.fromObject({ ...new CartItem(1, product({ id })).toObject(), project: {} });
    expect(read(3)).toThrow("has not been loaded");
    // The product has moved to the older editor.
    expect(read(1)).toThrow("newer editor");
  });

  it("of the newer editors is never read as an older design", () => {
    expect(revive(new CartItem(1, product({ id: 3 })))).not.toBeInstanceOf(CompositionCartItem);
  });
});

describe("a design", () => {
  beforeEach(() => {
    const { CompositionTemplate, compositionService } = qem.composition;
    const sheet = { mapping: 1, id: "sheet", width: 100, height: 100 };
    const definition = CompositionTemplate.fromObject({
      pageCount: 1,
      viewCount: 1,
      views: [{ ...sheet, viewPages: [{ pageIndex: 0, x: 0, y: 0 }] }],
      pages: [{ ...sheet, layers: [{}] }],
    });
    vi.spyOn(compositionService, "loadProductDefinition").mockResolvedValue(definition);
    vi.spyOn(compositionService, "getProductDefinition").mockReturnValue(definition);
  });

  it("is made once for all who wait for it, and takes over saved pages", async () => {
    const item = new CompositionCartItem(0, product({ id: 1 }));
    const picture = new URLPicture("sea.jpg", new Dimension(300, 200));
    const stored = createDesign([picture]).getPages();
    const background = new qem.composition.PageBackground("qem:/resources/SMP/backgrounds/pois");
    stored[0]!.setBackground(background);
    stored[0]!.getPictureElements()[0]!.setBackground(true);
    item.setStoredPages(stored);
    const created = vi.fn();
    item.on("compositionCreated", created);
    const [first, second] = await Promise.all([item.loadComposition(), item.createComposition()]);
    expect(first).toBe(second);
    expect(created).toHaveBeenCalledOnce();
    expect(item.getPictures()).toEqual([picture]);
    expect(first.getPages()[0]!.getBackground()).toBe(background);
  });

  it("can't be ordered with another number of views than its options ask for", () => {
    vi.spyOn(console, "error").mockImplementation(() => {});
    const alert = vi.spyOn(window, "alert").mockImplementation(() => {});
    const design = composeViews([createPage(100, 100)], [createPage(100, 100)]);
    const item = new CompositionCartItem(1, product({ id: 1 }), 1, {}, design);
    expect(() => item.validate()).toThrow("expected number of views in composition [1]");
    expect(alert).toHaveBeenCalledOnce();
  });

  it("says how much larger its pictures may be printed", () => {
    const design = createDesign([photo(3000, 2000)]);
    const book = product({ resolution: 10_000 });
    expect(new CompositionCartItem(1, book, 1, {}, design).getMaxScale()).toBe(2);
  });
});

it("keeps notes only where the shop collects them", () => {
  const item = new CompositionCartItem(1, product({ id: 1, tags: [ProductTag.PHOTOBOOK] }));
  item.addSaveEvent("cart");
  config.setValue("qem.tracking.enabled", true);
  item.addSaveEvent("cart");
  expect(item.getTrackingRecord()).toBeNull();
  const other = item.clone();
  other.addStartEditingEvent("ios", false);
  config.setValue("qem.tracking.enabled", null);
  expect(other.toObject()["compositionMetaInfo"]).toMatchObject({
    tracking: { projectType: "photobook", events: [{ type: "startEditing", platform: "ios" }] },
  });
});
