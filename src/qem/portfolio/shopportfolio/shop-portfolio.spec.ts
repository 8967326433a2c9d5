import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { get } from "../../core/ajax";
import { paths } from "../../core/paths";
import { setLocalBaseUrl } from "../../core/urls";
import type {
  NavPageItemRecord,
  NavPageRecord,
  ShopPortfolioRecord,
} from "../../records/presentation";
import { useRuntime } from "../../testing/runtime";
import { addFault, clearFaults, useShop } from "../../testing/shop";
import { portfolio } from "../portfolio";
import { localShopPortfolioLoader } from "./local-loader";
import { NavPathItem } from "./nav-path";
import { ShopNavigation } from "./shop-navigation";
import { ShopPortfolio, shopPortfolio } from "./shop-portfolio";

useShop();
useRuntime();
let record: ShopPortfolioRecord;
beforeAll(async () => {
  record = await get(paths.portfolio.shop);
});
beforeEach(() => {
  localShopPortfolioLoader.clear();
});

const tile = (members: Partial<NavPageItemRecord>): NavPageItemRecord => ({
  type: "NAV_PAGE",
  grid12Width: 4,
  title: "Tile",
  presentationResource: null,
  price: null,
  pageId: null,
  tag: null,
  shopProducts: null,
  url: null,
  ...members,
});

const page = (pageId: string, pageItems: readonly NavPageItemRecord[]): NavPageRecord => ({
  pageId,
  title: pageId,
  pageItems,
  headImagePresentationResource: null,
  metaData: {},
  breadCrumbItems: [],
});

describe("the pages of the shop", () => {
  const withPresets = (urlParameters: string) => ({ ...record.items[0]!, urlParameters });
  const navigation = () =>
    ShopNavigation.fromObject({
      menuPageId: "start",
      pages: [
        page("start", [
          tile({ pageId: "start" }),
          tile({
            type: "TAG_PRODUCTS",
            grid12Width: 6,
            tag: "books",
            shopProducts: ["{}", '{"format":"a"}', '{"format":"b"}'].map(withPresets),
          }),
          tile({ type: "TAG_PRINTS", tag: "prints" }),
        ]),
      ],
    });

  it("show one tile for each product of a tag", () => {
    const start = navigation().getNavPageForMenu()!;
    expect(start.getItems()).toHaveLength(3);
    const expanded = start.getItems(true);
    expect(expanded.map((item) => item.getType())).toEqual([
      "NAV_PAGE",
      "PRODUCT",
      "PRODUCT",
      "PRODUCT",
      "TAG_PRINTS",
    ]);
    expect(expanded[1]).toMatchObject({ grid12Width: 6, title: "", tag: null });
  });

  it("find a product by its presets, in whatever quotes", () => {
    const { productId } = record.items[0]!;
    const found = navigation().getShopProduct(productId, "{'format':'b'}");
    expect(found?.getUrlOptions()).toBe('{"format":"b"}');
    expect(navigation().getShopProduct(productId)?.getUrlOptions()).toBe("{}");
    expect(navigation().getShopProduct(productId, "{'format':'c'}")).toBeNull();
  });

  it("make a menu as deep as wanted, and an end to circles", () => {
    const warn = vi.spyOn(console, "warn").mockReturnValue();
    const depthOf = (maxDepth?: number): number => {
      let depth = 0;
      const shop = navigation();
      let items = shop.getNavTreeItems(shop.getNavPageForMenu()!, maxDepth);
      for (; items.length > 0; depth++) items = items[0]!.getSubNavTreeItems();
      return depth;
    };
    expect(depthOf(2)).toBe(2);
    expect(warn).not.toHaveBeenCalled();
    expect(depthOf()).toBe(ShopNavigation.MAX_NAV_PATH_DEPTH);
    expect(warn).toHaveBeenCalled();
  });
});

it("refuses steps of a path that it doesn't know", () => {
  expect(() => NavPathItem.fromObject({ type: "LIFT", title: "" } as never)).toThrow(
    "Unknown nav path item type: LIFT",
  );
});

it.each([
  ["kept beside the offline data of a device", () => `${location.origin}/offline/`, "first"],
  ["always the newest in a browser", () => `${location.origin}/`, "second"],
])("are %s", async (_, getLocalBaseUrl, expected) => {
  setLocalBaseUrl(getLocalBaseUrl());
  const offerPages = (name: string) =>
    addFault({
      path: "qem/shopportfolio",
      status: 200,
      body: { ...record, metaData: { name } },
    });
  await offerPages("first");
  await new ShopPortfolio().update();
  await offerPages("second");
  expect((await new ShopPortfolio().load()).getMetaData()["name"]).toBe(expected);
  setLocalBaseUrl(null);
  await clearFaults();
});

describe("the products of the shop", () => {
  it("are there once loaded, also after a failure", async () => {
    expect(() => shopPortfolio.getProductsByTag("cards")).toThrow("Products are not loaded yet.");
    await addFault({ path: "qem/shopportfolio", status: 500, body: {} });
    await expect(shopPortfolio.load()).rejects.toBeDefined();
    const promise = shopPortfolio.load();
    expect(shopPortfolio.load()).toBe(promise);
    await promise;
    await portfolio.load();
    const [cards] = portfolio.getCategories().filter((category) => category.getName() === "cards");
    const found = shopPortfolio.getProductsByCategory("cards");
    expect(new Set(found.map((product) => product.getProductId()))).toEqual(
      new Set(cards!.getProducts().map((product) => product.getId())),
    );
  });

  it("of a tag stand in the order of products, then of option values", async () => {
    const item = (productId: number, format: string) => ({
      ...record.items[0]!,
      productId,
      tags: ["books"],
      preselectedOptions: { format },
    });
    await addFault({
      path: "qem/shopportfolio",
      status: 200,
      body: {
        ...record,
        items: [
          item(2, "large"),
          item(1, "large"),
          item(2, "small"),
          item(1, "large"),
          item(3, ""),
        ],
        tagProductIds: { books: [1, 2] },
        optionValues: { format: ["small", "large"] },
      },
    });
    const shop = await new ShopPortfolio().load();
    const found = shop.getProductsByTag("books");
    expect(
      found.map((product) => [product.getProductId(), product.getPreselectedOptions()["format"]]),
    ).toEqual([
      [3, ""],
      [1, "large"],
      [1, "large"],
      [2, "small"],
      [2, "large"],
    ]);
  });
});
