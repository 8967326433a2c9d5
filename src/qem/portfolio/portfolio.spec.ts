import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { config } from "@/nuvel/core/config";
import { get } from "../core/ajax";
import { paths } from "../core/paths";
import type { CatalogueRecord, PricePortfolioRecord } from "../records/catalogue";
import { useRuntime } from "../testing/runtime";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { LocalPortfolioLoader, localPortfolioLoader } from "./local-loader";
import { Portfolio, portfolio } from "./portfolio";
import { localPricePortfolioLoader } from "./priceportfolio/local-loader";
import { priceportfolio } from "./priceportfolio/price-portfolio";
import { shopPortfolio } from "./shopportfolio/shop-portfolio";

useShop();
const runtime = useRuntime();
const open = vi.spyOn(XMLHttpRequest.prototype, "open");
const requestsOf = (path: string) =>
  open.mock.calls.filter(([, url]) => new URL(String(url)).pathname === `/${path}`).length;

beforeEach(() => {
  open.mockClear();
  localPortfolioLoader.clear();
  localPricePortfolioLoader.clear();
  portfolio.clear();
  priceportfolio.clear();
  runtime.setOnline(true);
});
afterEach(clearFaults);

async function readCatalogue(): Promise<CatalogueRecord> {
  return get(paths.portfolio.catalogue);
}

/** Answers the next question for the prices with this list. */
async function offerPrices(change: Partial<PricePortfolioRecord>): Promise<void> {
  const body = { version: "next", products: [], ...change };
  await addFault({ path: "qem/priceportfolio", status: 200, body });
}

describe("loading the catalogue", () => {
  it("happens once for all who ask, until it is cleared", async () => {
    const promise = portfolio.load();
    expect(portfolio.load()).toBe(promise);
    await promise;
    expect(requestsOf("qem/portfolio")).toBe(1);
    await portfolio.clear().load();
    expect(requestsOf("qem/portfolio")).toBe(2);
  });

  it("can be tried again", async () => {
    const body = { error: { type: "UNEXPECTED", message: "" } };
    await addFault({ path: "qem/portfolio", status: 500, body });
    await expect(portfolio.load()).rejects.toThrow();
    await expect(portfolio.load()).resolves.toBe(portfolio);
  });

  it.each([
    ["the price list", "qem/priceportfolio"],
    ["the version of the prices", "qem/priceportfolio/version"],
  ])("does without %s, and plans to ask again", async (_, path) => {
    await addFault({ path, drop: "before", times: 2 });
    const later = vi.spyOn(globalThis, "setTimeout");
    await portfolio.load();
    expect((await portfolio.loadProduct(1003)).getProductPrice()).not.toBeNull();
    expect(later.mock.calls.map(([, delay]) => delay)).toContain(5 * 60_000);
    later.mockRestore();
  });

  it("opens before prices that take long, and tells when they have come", async () => {
    vi.useFakeTimers({ toFake: ["setTimeout"] });
    onTestFinished(() => void vi.useRealTimers());
    await addFault({ path: "qem/priceportfolio", delay: 1000 });
    const loading = portfolio.load();
    await expect.poll(() => requestsOf("qem/priceportfolio")).toBe(1);
    vi.advanceTimersByTime(10_000);
    await loading;
    expect(portfolio.getPricePortfolioVersion()).toBeNull();
    await new Promise((resolve) => portfolio.onChanged().addOnce(resolve));
    expect(portfolio.getPricePortfolioVersion()).not.toBeNull();
  });

  it("gives the new catalogue to those who waited for the old one", async () => {
    const catalogue = await readCatalogue();
    const old = { ...catalogue, products: [], categories: [] };
    await addFault({ path: "qem/portfolio", delay: 100, status: 200, body: old });
    const early = portfolio.load();
    await portfolio.clear().load();
    await early;
    expect(portfolio.getCategories()).not.toHaveLength(0);
  });

  it("takes a copy from the storage before it asks", async () => {
    const catalogue = await readCatalogue();
    const categories = catalogue.categories.slice(0, 1);
    const copy = JSON.stringify({ ...catalogue, categories });
    localStorage.setItem(LocalPortfolioLoader.PORTFOLIO_LS_KEY, copy);
    open.mockClear();
    await portfolio.load();
    expect(requestsOf("qem/portfolio")).toBe(0);
    expect(portfolio.getCategories()).toHaveLength(1);
  });
});

describe("products", () => {
  it("are found by category, tag and id", async () => {
    await portfolio.load();
    const [books] = portfolio.getCategories();
    const [book] = books!.getProducts();
    expect(books!.getName()).toBe("books");
    expect(portfolio.getCategoriesForProduct(book!)).toEqual([books]);
    expect(portfolio.getProductsByTag("category.books")).toContain(book);
    expect(portfolio.getProductsByTag("books")).toContain(book);
    expect(await portfolio.loadProduct(book!.getId())).toBe(book);
  });

  it("are asked for once, and only those that are missing", async () => {
    const send = vi.spyOn(XMLHttpRequest.prototype, "send");
    const own = new Portfolio();
    const known = await own.loadProduct(1003);
    const found = await own.loadProductList([1003, 1003, 1001]);
    expect(send.mock.lastCall?.[0]).toBe("[1001]");
    expect(Object.keys(found)).toEqual(["1001", "1003"]);
    expect(found[1003]).toBe(known);
  });

  it("can all come from the server", async () => {
    const own = new Portfolio();
    const products = await own.loadProducts();
    expect(products).not.toHaveLength(0);
    expect(own.getProductsByTag("category.books")).not.toHaveLength(0);
    expect(await own.loadProducts()).toBe(products);
  });

  it("of a group stand in for each other while the options fit the first", async () => {
    const catalogue = await readCatalogue();
    const optional = catalogue.products.find(({ options }) => options.length > 0)!;
    const products = [
      { ...optional, id: 20, groupId: 9, options: [] },
      { ...optional, id: 3, groupId: 9, dependentOption: null },
    ];
    const copy = JSON.stringify({ ...catalogue, products });
    localStorage.setItem(LocalPortfolioLoader.PORTFOLIO_LS_KEY, copy);
    await portfolio.load();
    const { id, values } = optional.options[0]!;
    const find = (options: Record<string, string> | null) =>
      portfolio.getProductWithFallbackToGroupIdAndOptions(77, 9, options).getId();
    expect([find({ [id]: values[0]!.id }), find(null)]).toEqual([3, 3]);
    expect(() => find({ [id]: "unknown" })).toThrow("are not valid for the product with groupId 9");
    expect(() => portfolio.getProductByGroupIdAndOptions(8, {})).toThrow("groupId 8 is not yet");
  });
});

describe("a price refresh", () => {
  it("replaces the prices of products that are in use and tells so", async () => {
    await portfolio.load();
    const product = await portfolio.loadProduct(1003);
    const price = product.getProductPrice()!.getPrice();
    const { products } = await get<PricePortfolioRecord>(paths.portfolio.prices);
    await addFault({ path: "qem/priceportfolio/version", status: 200, body: { version: "next" } });
    await offerPrices({
      products: products.map((entry) => ({
        ...entry,
        productPrice: { ...entry.productPrice!, price: price + 1 },
      })),
    });
    const changed = new Promise((resolve) => portfolio.onChanged().addOnce(resolve));
    expect(await portfolio.update()).toBe(true);
    await changed;
    expect(product.getProductPrice()!.getPrice()).toBe(price + 1);
  });

  it("keeps the last prices when the new ones don't come", async () => {
    await portfolio.load();
    const product = await portfolio.loadProduct(1003);
    const price = product.getProductPrice();
    priceportfolio.clear();
    await addFault({ path: "qem/priceportfolio/version", status: 200, body: { version: "new" } });
    await addFault({ path: "qem/priceportfolio", status: 500, body: "" });
    expect(await portfolio.update()).toBe(false);
    expect(product.getProductPrice()).toBe(price);
  });

  it("is not over before the shop's pages have come too", async () => {
    config.setValue("vrx.featureToggles.enableShopNavigation", true);
    await portfolio.load();
    await shopPortfolio.update();
    const pages = shopPortfolio.getShopNavigation();
    await addFault({ path: "qem/priceportfolio/version", status: 200, body: { version: "next" } });
    await addFault({ path: "qem/shopportfolio", drop: "before" });
    await expect(portfolio.update()).rejects.toThrow();
    expect(shopPortfolio.getShopNavigation()).toBe(pages);
    expect(await portfolio.update()).toBe(true);
    expect(shopPortfolio.getShopNavigation()).not.toBe(pages);
    expect(await portfolio.update()).toBe(false);
    config.setValue("vrx.featureToggles.enableShopNavigation", false);
  });

  it("waits for the connection", async () => {
    await portfolio.load();
    runtime.setOnline(false);
    open.mockClear();
    expect(await portfolio.update()).toBe(false);
    expect(await portfolio.update()).toBe(false);
    expect(requestsOf("qem/priceportfolio/version")).toBe(0);
    runtime.setOnline(true);
    runtime.setOnline(true);
    expect(requestsOf("qem/priceportfolio/version")).toBe(1);
  });

  it("brings the shop's pages along where they are shown", async () => {
    config.setValue("vrx.featureToggles.enableShopNavigation", true);
    priceportfolio.clear();
    await portfolio.update();
    expect(shopPortfolio.getShopNavigation()).not.toBeNull();
  });

  const minutes = (count: number) => count * 60_000;
  it.each([
    ["shortly after the prices expire", minutes(10), minutes(13)],
    ["within a day", minutes(3 * 24 * 60), minutes(24 * 60)],
    ["never for prices of the past", minutes(-1), null],
  ])("is planned %s", async (_, expiresIn, delay) => {
    const now = Date.now();
    const clock = vi.spyOn(Date, "now").mockReturnValue(now);
    const later = vi.spyOn(globalThis, "setTimeout");
    const { version } = await get<PricePortfolioRecord>(paths.portfolio.prices);
    await offerPrices({ version, expirationTime: now + expiresIn });
    await priceportfolio.load();
    await portfolio.update();
    const delays = later.mock.calls.map(([, time]) => time).filter((time) => Number(time) > 60_000);
    clock.mockRestore();
    later.mockRestore();
    expect(delays).toEqual(delay === null ? [] : [delay]);
  });
});
