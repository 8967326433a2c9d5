import { describe, expect, it } from "vitest";
import { Dimension } from "@/nuvel/core/geometry";
import type { PresentationResourceRecord } from "../records/presentation";
import { levelRecord, optionRecord, productRecord, variantRecord } from "../testing/catalogue";
import { ProductOption } from "./options";
import { PriceFormula, ProductPriceCalculationInfo } from "./prices";
import { Product } from "./product";

const options = [
  optionRecord("format", ["small", "large"]),
  optionRecord("paper", ["matt", "glossy"]),
];

const paper = levelRecord("paper", [
  variantRecord("glossy", { productState: "EXPIRED" }),
  variantRecord("matt", { productDefinitionId: "4711" }),
]);
const book = Product.fromObject(
  productRecord({
    options,
    dependentOption: levelRecord("format", [
      variantRecord("small", { size: { width: 1, height: 1 } }),
      variantRecord("large", { productDefinitionId: "large", dependentOption: paper }),
    ]),
  }),
);

const ids = (values: readonly { getId(): string }[]) => values.map((value) => value.getId());

describe("the variant that the options choose", () => {
  it.each([
    ["no options", null, "own"],
    ["a value without a definition", { format: "small" }, "own"],
    ["a value with one", { format: "large" }, "large"],
    ["a deeper value with one", { format: "large", paper: "matt" }, "4711"],
    ["a deeper value without one", { format: "large", paper: "glossy" }, "own"],
    ["an unknown value", { format: "huge", paper: "matt" }, "own"],
  ])("by %s", (_, chosen, definitionId) => {
    expect(book.getDefinitionId(chosen)).toBe(definitionId);
  });

  it("can be expired, and has a size of its own", () => {
    expect(book.isExpired({ format: "large", paper: "glossy" })).toBe(true);
    expect(book.isExpired()).toBe(false);
    expect(book.getSize({ format: "small" })).toEqual(new Dimension(1, 1));
  });

  it("brings the prices of its own product", () => {
    const info = (productId: number, basePrice: number) =>
      new ProductPriceCalculationInfo(productId, {}, [], [], {}, null, null, basePrice).toObject();
    const product = Product.fromObject(
      productRecord({
        options,
        dependentOption: levelRecord("format", [variantRecord("large", { productId: 2 })]),
        priceCalculationInfo: { 1: info(1, 10), 2: info(2, 25) },
        priceExpirationTime: { 2: 99 },
      }),
    );
    expect(product.calculatePrice({ format: "small" }, 2)?.price).toBe(20);
    expect(product.calculatePrice({ format: "large" }, 2)?.price).toBe(50);
    expect(product.getPriceExpirationTime({ format: "large" })).toBe(99);
    expect(product.getPriceExpirationTime({ format: "small" })).toBeNull();
  });
});

describe("the valid values of an option", () => {
  it("are those that the other choices leave open, in the order shown", () => {
    expect(ids(book.getValidOptionValues("format", {}))).toEqual(["small", "large"]);
    expect(ids(book.getValidOptionValues("paper", { format: "large" }))).toEqual([
      "matt",
      "glossy",
    ]);
    expect(book.isValidOptionsConfig({ format: "large", paper: "matt" })).toBe(true);
    expect(book.isValidOptionsConfig({ format: "large", cover: "hard" })).toBe(false);
  });

  it("are none where the level is empty, which passes on to the next", () => {
    const next = levelRecord("paper", [variantRecord("glossy")]);
    const product = Product.fromObject(
      productRecord({ options, dependentOption: levelRecord("format", [], next) }),
    );
    expect(product.getValidOptionValues("format", {})).toEqual([]);
    expect(ids(product.getValidOptionValues("paper", {}))).toEqual(["glossy"]);
  });

  it("may be fewer where the product is chosen", () => {
    const selection = [optionRecord("format", ["small"])];
    const root = levelRecord("paper", []);
    const product = Product.fromObject(
      productRecord({
        options,
        productSelectionOptions: selection,
        productSelectionDependentOption: root,
      }),
    );
    expect(ids(product.getValidOptionValuesForProductSelection("format", {}))).toEqual(["small"]);
    expect(ids(product.getValidOptionValues("format", {}))).toEqual(["small", "large"]);
  });
});

it("is written as it was read, but without the display price", () => {
  const { productPrice, ...rest } = productRecord({ options, dependentOption: paper });
  const { deliveryPeriod, ...older } = rest;
  const stored = { ...older, minDeliveryPeriod: 3, maxDeliveryPeriod: 5, productPrice };
  const written = Product.fromObject(stored).toObject();
  const variants = paper.values.map((value) => ({
    ...value,
    productId: value.productDefinitionId ? 4711 : null,
  }));
  expect(written).toEqual({ ...rest, dependentOption: { ...paper, values: variants } });
});

it("shows an option value on the stencil made for the nearest size", () => {
  const stencil = (width: number, height: number): PresentationResourceRecord => ({
    type: "STENCIL",
    global: false,
    backgroundUrl: null,
    cutmaskUrl: null,
    overlayUrl: null,
    viewportSize: { width: 800, height: 600 },
    position: { x: 0, y: 0 },
    size: { width, height },
    rotation: 0,
  });
  const record = optionRecord("format", ["small"]);
  const presentationStencils = [{ c: stencil(400, 300) }, { c: stencil(320, 320) }];
  const values = [{ ...record.values[0]!, presentationStencils }];
  const [value] = ProductOption.fromObject({ ...record, values }).getValues();
  const find = (size?: Dimension) => value?.getPresentationStencil(size)?.toObject();
  expect(find(new Dimension(300, 300))).toBe(presentationStencils[1]);
  expect(find()).toBe(presentationStencils[0]);
});

it.each([
  ["reference prices", { refBasePrice: "8", refAddonPrice: 2, netBasePrice: 9 }, [8, 2, 9, null]],
  ["net prices", { refBasePrice: 0, netBasePrice: 7, netAddonPrice: 1 }, [7, 1, null, null]],
  ["plain prices", { basePrice: 6, addonPrice: 3, origBasePrice: 9 }, [6, 3, 9, null]],
])("reads price formulas of %s", (_, prices, expected) => {
  const formula = PriceFormula.fromObject({ minQuantity: 1, addonStep: 1, ...prices });
  const { basePrice, addonPrice, origBasePrice, origAddonPrice } = formula;
  expect([basePrice, addonPrice, origBasePrice, origAddonPrice]).toEqual(expected);
});
