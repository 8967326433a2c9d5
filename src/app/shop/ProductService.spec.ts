/*
 * Checks the shop's category tree against a made-up catalogue and branding. The category helper
 * builds objects with just the methods that the tree calls, and each test gets a fresh
 * ProductService whose branding and navigate are stubs. The tests read the tree through
 * getCategories, look up the path to a category, or open one and compare what navigate received.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ProductService } from "./ProductService";

const { PRINT, PHOTOBOOK } = qem.portfolio.ProductTag;

/** A category of the catalogue with one product for each price. */
function category(name: string, tag: string, ...prices: readonly number[]): qem.portfolio.Category {
  const products = prices.map((price) => ({
    hasTag: (searched: string) => searched === tag,
    getProductPrice: () => ({ getPrice: () => price }),
  }));
  return {
    getName: () => name,
    getTitle: () => name,
    getProducts: () => products,
  } as unknown as qem.portfolio.Category;
}

/**
 * "unlisted" is missing from the branding, so it must not appear. "empty" has no products and must
 * vanish both at the top level and below "wall".
 */
const catalogue = [
  category("books", PHOTOBOOK, 24.95, 39.95),
  category("prints", PRINT, 0.15),
  category("posters", PRINT, 9.95),
  category("wall", PHOTOBOOK, 19.95),
  category("empty", PHOTOBOOK),
  category("unlisted", PHOTOBOOK, 1),
];

/**
 * "shop.wall" has to be matched by the part after its dot, and "unknown" has no counterpart in the
 * catalogue.
 */
const branding = [
  { id: "shop.wall", subCategories: [{ id: "posters" }, { id: "empty" }] },
  { id: "prints" },
  { id: "empty" },
  { id: "unknown" },
  { id: "books", workflow: ["startPage", "productOverview.large"] },
];

describe("the shop's categories", () => {
  const navigate = vi.fn();
  let service: ProductService;

  beforeEach(() => {
    // The tests share this mock, and the check for exactly one call needs its count back at zero.
    navigate.mockClear();
    const portfolio = { getCategories: () => catalogue };
    vi.spyOn(qem.portfolio.portfolio, "load").mockResolvedValue(portfolio as never);
    // Only the first part of the key counts here. Other questions get their standard, so a
    // category without a workflow has the layout "small".
    const getBrandingValue = ([key]: readonly string[], standard: unknown) =>
      key === "productCategories" ? branding : standard;
    service = new ProductService({ getBrandingValue } as never, { navigate });
  });
  afterEach(() => vi.restoreAllMocks());

  it("are those of the branding that hold something, with the lowest price of each", async () => {
    const categories = await service.getCategories();
    // "wall" costs 19.95 itself but takes the 9.95 of "posters" below it.
    expect(categories.map((entry) => [entry.getName(), entry.price])).toEqual([
      ["wall", 9.95],
      ["prints", 0.15],
      ["books", 24.95],
    ]);
  });

  it("tell the way down to the active one", async () => {
    const active = await service.setActiveCategory("posters");
    const path = service.getCategorySubtree(active!, await service.getCategories());
    expect(path.map((entry) => entry.getName())).toEqual(["wall", "posters"]);
  });

  it.each([
    ["prints", ["/printsClient", { category: "prints" }]],
    ["wall", ["/shop/products", "wall"]],
    ["books", ["/shop/products", "books", { layout: "large" }]],
  ])("open their screens: %s", async (name, commands) => {
    (await service.setActiveCategory(name))!.open();
    expect(navigate).toHaveBeenCalledExactlyOnceWith(commands);
  });
});
