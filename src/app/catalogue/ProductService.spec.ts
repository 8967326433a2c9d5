import { describe, expect, it, vi } from "vitest";
import { getTilesPerLine } from "../shop/list/tilesPerLine";
import { createApp, useShop } from "../testing/application";
import type { Branding } from "../vrx/preferences/PreferencesFile";
import { ProductCategory } from "./ProductCategory";
import { ProductListItemData } from "./ProductListItemData";
import { ProductService } from "./ProductService";

useShop();

const productCategories = [
  { id: "shop.canvas.old", subCategories: [{ id: "posters" }, { id: "unknown" }] },
  null,
  { id: "prints" },
  { id: "unknown", subCategories: [{ id: "gifts" }] },
  { id: "books", workflow: ["startPage", "productOverview.large"], overviewLayout: "small" },
  { id: "cards", "itemsPerLine#desktop": 2, subCategories: [{ id: "cards" }, { id: "prints" }] },
];

function createService(branding: Branding = {}) {
  const navigate = vi.fn();
  const app = createApp({ branding: { productCategories, ...branding } });
  return { service: new ProductService({ $applyAsync() {} }, app, { navigate }), navigate };
}

const names = (categories: readonly { getName(): string }[]) =>
  categories.map((category) => category.getName());

describe("the shop's categories", () => {
  it("are those of the branding that the catalogue knows, in the branding's order", async () => {
    const categories = await createService().service.getCategories();
    expect(names(categories)).toEqual(["canvas", "prints", "books", "cards"]);
    expect(categories.map((category) => category.getItemsPerLine())).toEqual([null, null, null, 2]);
  });

  it("cost as little as the cheapest product below them", async () => {
    const cards = await createService().service.getCategoryById("cards");
    expect(cards?.getPrice()).toBe(0.12);
    expect(ProductCategory.getLowestCategoryPrice([])).toBe(Infinity);
  });

  it("tell the way down to the active one", async () => {
    const { service } = createService();
    const active = await service.setActiveCategory("shop.posters");
    const path = service.getCategorySubtree(active!, await service.getCategories());
    expect(names(path)).toEqual(["canvas", "posters"]);
  });

  it("are searched from the top, but mapped from the bottom", async () => {
    const { service } = createService();
    const outer = await service.getCategoryById("cards");
    const known = qem.portfolio.portfolio.getCategories();
    const wanted = known.filter((category) => ["cards", "gifts"].includes(category.getName()));
    expect(service.filterCategoryList(wanted)).toHaveLength(1);
    expect(service.filterCategoryList(wanted)[0]).toBe(outer?.getSubCategories()?.[0]);
  });

  it("tell their listeners of every setting, also of none", async () => {
    const { service } = createService();
    const heard: unknown[] = [];
    service.onCategoryChanged().add((category) => heard.push(category?.getName() ?? null));
    for (const name of ["gifts", "nothing", null]) await service.setActiveCategory(name);
    expect(heard).toEqual([null, "gifts", null, null]);
  });

  it.each([
    ["prints", ["/printsClient", { category: "prints" }]],
    ["canvas", ["/shop/products", "canvas"]],
    ["books", ["/shop/products", "books", { layout: "large" }]],
  ])("open their screens: %s", async (name, commands) => {
    const { service, navigate } = createService();
    (await service.getCategoryById(name))!.open();
    expect(navigate).toHaveBeenCalledExactlyOnceWith(commands);
  });

  it("are built anew after a reset", async () => {
    const { service } = createService();
    const before = await service.getCategories();
    service.resetLoadedState();
    expect(service.isLoaded()).toBe(false);
    const after = await service.getCategories();
    expect(after).not.toBe(before);
    expect(names(after)).toEqual(names(before));
  });
});

describe("the entries of a list", () => {
  it("are the subcategories, then the products", async () => {
    const { service } = createService();
    const items = await service.getProductListItems(await service.getCategoryById("canvas"));
    expect(items.map((item) => [item.getType(), item.getId(), item.getPresentationType()])).toEqual(
      [
        ["category", "posters", "category_posters"],
        ["product", 1001, "canvas"],
        ["product", 1006, "collage"],
        ["product", 1010, "photo-grid"],
      ],
    );
    expect(items[0]?.getPrice()?.isFixed()).toBe(false);
  });

  it("are the shop's own products when it splits them, which nobody has loaded before", async () => {
    qem.shopportfolio.shopPortfolio.clear();
    const { service, navigate } = createService({
      featureToggles: { enableShopPortfolioSplitting: true },
    });
    const items = await service.getProductListItems(await service.getCategoryById("cards"));
    items.find((item) => item.getName() === "8 cartes")!.open();
    const optionPresets = '{"itemCount":"8"}';
    expect(navigate).toHaveBeenCalledWith(["/shop/product", 1002, { optionPresets }]);
  });

  it("lead a print to the prints screen", async () => {
    const { service, navigate } = createService();
    const print = await service.getProduct(1013);
    const [mixed] = qem.portfolio.portfolio.getCategories();
    const products = vi.spyOn(mixed!, "getProducts");
    products.mockReturnValue([print, await service.getProduct(1016)]);
    new ProductListItemData(print, { navigate }).open();
    new ProductListItemData(print, { navigate }, (category) => category === mixed).open();
    products.mockRestore();
    const category = mixed!.getName();
    expect(navigate.mock.calls).toEqual([
      [["/printsClient", { category: "prints" }]],
      [["/printsClient", { category }]],
    ]);
  });

  it.each([
    [1, 5, "android", [1, 2, 3, 4]],
    [1, 3, "android", [1, 2, 3, 3]],
    [2, Infinity, "osx", [2, 2, 2, 5]],
  ])("fill a line, from %d to %d on %s", (min, max, platform, expected) => {
    expect(getTilesPerLine(min, max, platform)).toEqual(expected);
  });
});

describe("the shop's navigation", () => {
  it("has a menu only where it is switched on", async () => {
    expect(await createService().service.getNavTreeItems()).toEqual([]);
    const { service } = createService({ featureToggles: { enableShopNavigation: true } });
    expect(names(await service.getNavTreeItems())).toContain("books");
  });

  it("is at a page or at a product, never at both", async () => {
    const { service } = createService();
    expect((await service.setActiveNavPage("books"))?.getPageId()).toBe("books");
    const product = (await service.getShopNavigation())!.getShopProduct(1003);
    expect(await service.setActiveNavPage(product)).toBeNull();
    expect(service.activeShopProduct?.getProductId()).toBe(1003);
  });
});
