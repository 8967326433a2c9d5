import { promiseCallbacks } from "@/nuvel/core/async/cancelable-promise";
import { queue, waitAtMost } from "@/nuvel/core/defer";
import { IllegalArgumentError } from "@/nuvel/core/errors";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import { get, type OnFailure, type OnSuccess, post } from "../core/ajax";
import { paths } from "../core/paths";
import { session } from "../core/session";
import { SharedLoad } from "../core/shared-load";
import type { CatalogueRecord, ProductRecord } from "../records/catalogue";
import type { OptionChoice } from "../records/values";
import { Category } from "./category";
import { localPortfolioLoader } from "./local-loader";
import { PriceRefresh } from "./price-refresh";
import { priceportfolio } from "./priceportfolio/price-portfolio";
import { Product } from "./product";

type TagProductIds = Readonly<Record<string, readonly number[]>>;

/** Milliseconds. The shop opens without the newest prices; on a slow line they follow. */
const LONGEST_WAIT_FOR_PRICES = 10_000;

/** The catalogue of the shop, with its current prices. */
export class Portfolio {
  static {
    register(this, "qem.portfolio.Portfolio");
  }

  private readonly loading = new SharedLoad<this>();
  private products = new Map<number, Product>();
  /** In the catalogue's order; null until a whole catalogue is there. */
  private allProducts: readonly Product[] | null = null;
  private productsByTag: ReadonlyMap<string, readonly Product[]> = new Map();
  private categories: readonly Category[] = [];
  private metaData: Readonly<Record<string, unknown>> = {};
  private readonly priceRefresh = new PriceRefresh(() => queue(this.announceChange, this));

  /** Triggered after prices have changed. */
  onChanged(): ListenerList<this> {
    return listOf(this, "onChanged");
  }

  load(): Promise<this> {
    return this.loading.get((isCurrent) => this.read(isCurrent));
  }

  /** What is known stays until the newest catalogue is there. */
  reload(): Promise<this> {
    this.loading.clear();
    return this.load();
  }

  clear(): this {
    this.loading.clear();
    this.products = new Map();
    this.allProducts = null;
    this.productsByTag = new Map();
    this.categories = [];
    this.metaData = {};
    this.priceRefresh.cancel();
    return this;
  }

  /** Asks the server for newer prices. Resolves with whether there were some. */
  update(): Promise<boolean> {
    return this.priceRefresh.run();
  }

  getMetaData(): Readonly<Record<string, unknown>> {
    return this.metaData;
  }

  getCategories(): readonly Category[] {
    return this.categories;
  }

  getCategoriesForProduct(product: Product): readonly Category[] {
    const id = product.getId();
    return this.categories.filter((category) =>
      category.getProducts().some((other) => other.getId() === id),
    );
  }

  /** The tag may be given without its group: "print" for "product_type.print". */
  getProductsByTag(tag: string): readonly Product[] {
    return this.productsByTag.get(tag) ?? [];
  }

  loadProduct(id: number, onSuccess?: OnSuccess<Product>, onFailure?: OnFailure): Promise<Product> {
    if (onSuccess || onFailure) {
      console.warn("Deprecation warning! Please convert call to loadProduct to Promise API");
    }
    return promiseCallbacks(this.findOrLoadProduct(id), onSuccess, onFailure);
  }

  /** Resolves with the products by their ids; ids that the shop doesn't know are missing. */
  loadProductList(
    ids: readonly number[],
    onSuccess?: OnSuccess<Record<number, Product>>,
    onFailure?: OnFailure,
  ): Promise<Record<number, Product>> {
    return promiseCallbacks(this.findOrLoadProducts(ids), onSuccess, onFailure);
  }

  /** All products, asked from the server unless a catalogue is loaded. */
  loadProducts(
    onSuccess?: OnSuccess<readonly Product[]>,
    onFailure?: OnFailure,
  ): Promise<readonly Product[]> {
    return promiseCallbacks(this.findOrLoadAllProducts(), onSuccess, onFailure);
  }

  /** Of the products of a group the one with the lowest id decides. */
  getProductByGroupIdAndOptions(groupId: number, options: OptionChoice | null): Product {
    let first: Product | null = null;
    for (const product of this.products.values()) {
      const isBefore = !first || product.getId() < first.getId();
      if (product.getGroupId() === groupId && isBefore) first = product;
    }
    if (!first) {
      throw new IllegalArgumentError(
        `Product with groupId ${groupId} is not yet loaded or not present in portfolio`,
      );
    }
    if (!first.isValidOptionsConfig(options ?? {})) {
      throw new IllegalArgumentError(
        `Options ${JSON.stringify(options)} are not valid for the product with groupId ${groupId}. ` +
          "Target product is not present in portfolio any more.",
      );
    }
    return first;
  }

  /** Stored designs outlive their products: then another product of the group takes over. */
  getProductWithFallbackToGroupIdAndOptions(
    productId: number,
    groupId: number | null | undefined,
    options: OptionChoice | null,
  ): Product {
    const product = this.products.get(productId);
    if (product) return product;
    if (groupId == null) {
      throw new IllegalArgumentError(
        `Product with id ${productId} is not yet loaded or not present in portfolio`,
      );
    }
    return this.getProductByGroupIdAndOptions(groupId, options);
  }

  getPricePortfolioVersion(): string | null {
    return priceportfolio.getVersion();
  }

  /** Milliseconds since 1970; null when the prices don't expire. */
  getExpirationTime(): number | null {
    return priceportfolio.getExpirationTime();
  }

  private async read(isCurrent: () => boolean): Promise<this> {
    const record = await localPortfolioLoader.tryLoad();
    if (isCurrent()) {
      this.takeCatalogue(record);
      const prices = this.loadPrices();
      // Until they come the products have those of the catalogue, or the last known ones.
      const areThere = await waitAtMost(prices, LONGEST_WAIT_FOR_PRICES);
      if (!areThere) prices.then(() => this.announceChange());
    }
    // When the catalogue was cleared meanwhile, whoever waits gets the new one.
    return isCurrent() ? this : this.load();
  }

  private async loadPrices(): Promise<void> {
    await priceportfolio.load().catch(reportMissingPrices);
    await this.update().catch(reportMissingPrices);
  }

  private takeCatalogue({ metaData, products, tagProductIds, categories }: CatalogueRecord): void {
    this.metaData = metaData;
    this.takeProducts(Product.fromObjects(products), tagProductIds);
    this.categories = Category.fromObjects(categories ?? []);
    for (const category of this.categories) category.assignProducts(this.products);
  }

  private takeProducts(products: readonly Product[], tagProductIds?: TagProductIds | null): void {
    this.products = new Map(products.map((product) => [product.getId(), product]));
    this.allProducts = products;
    this.productsByTag = tagProductIds ? this.readTags(tagProductIds) : indexByTag(products);
  }

  private readTags(tagProductIds: TagProductIds): ReadonlyMap<string, readonly Product[]> {
    return new Map(
      Object.entries(tagProductIds).map(([tag, ids]) => [
        tag,
        ids.flatMap((id) => this.products.get(id) ?? []),
      ]),
    );
  }

  private async findOrLoadProduct(id: number): Promise<Product> {
    const known = this.products.get(id);
    if (known) return known;
    const product = await get(paths.portfolio.product(id), { map: Product.fromObject });
    this.products.set(product.getId(), product);
    return product;
  }

  private async findOrLoadProducts(ids: readonly number[]): Promise<Record<number, Product>> {
    const missing = [...new Set(ids)].filter((id) => !this.products.has(id));
    const found = new Map(ids.flatMap((id) => [[id, this.products.get(id)] as const]));
    if (missing.length > 0) {
      const path = paths.portfolio.products;
      for (const product of await post(path, missing, { map: Product.fromObjects })) {
        this.products.set(product.getId(), product);
        found.set(product.getId(), product);
      }
    }
    const entries = [...found].filter((entry): entry is [number, Product] => !!entry[1]);
    return Object.fromEntries(entries);
  }

  private async findOrLoadAllProducts(): Promise<readonly Product[]> {
    if (this.allProducts) return this.allProducts;
    const tagProductIds = await get<TagProductIds>(paths.portfolio.tagProductIds);
    const map = (records: readonly ProductRecord[]) => Product.fromObjects(records);
    const products = await get(paths.portfolio.products, { map });
    this.takeProducts(products, tagProductIds);
    this.categories = [];
    return products;
  }

  private announceChange(): void {
    this.onChanged().trigger(this);
  }
}

function reportMissingPrices(error: unknown): void {
  console.warn("Unable to load the newest prices:", error);
}

/** A product tagged "product_type.print" is found under "print" too. */
function indexByTag(products: readonly Product[]): ReadonlyMap<string, readonly Product[]> {
  const index = new Map<string, Product[]>();
  for (const product of products) {
    const names = product.getTags().flatMap((tag) => [tag, tag.slice(tag.indexOf(".") + 1)]);
    for (const name of new Set(names)) {
      const list = index.get(name);
      if (list) list.push(product);
      else index.set(name, [product]);
    }
  }
  return index;
}

export const portfolio = new Portfolio();
session.renewPrices = () => portfolio.update();
