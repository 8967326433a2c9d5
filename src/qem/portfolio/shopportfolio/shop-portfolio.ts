import { config } from "@/nuvel/core/config";
import { IllegalStateError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { SharedLoad } from "../../core/shared-load";
import type { ShopPortfolioRecord } from "../../records/presentation";
import { portfolio } from "../portfolio";
import { PriceRefresh } from "../price-refresh";
import { localShopPortfolioLoader } from "./local-loader";
import { ShopNavigation } from "./shop-navigation";
import { ShopProduct } from "./shop-product";

type Order = Readonly<Record<string, readonly (string | number)[]>>;

/** The shop front as its operator has arranged it. */
export class ShopPortfolio {
  static {
    register(this, "qem.shopportfolio.ShopPortfolio");
  }

  private readonly loading = new SharedLoad<this>();
  private metaData: Readonly<Record<string, unknown>> = {};
  private shopProducts: readonly ShopProduct[] = [];
  private tagProductIds: Readonly<Record<string, readonly number[]>> = {};
  private optionValues: Readonly<Record<string, readonly string[]>> = {};
  private shopNavigation: ShopNavigation | null = null;

  load(): Promise<this> {
    return this.loading.get(async (isCurrent) => {
      const record = await localShopPortfolioLoader.tryLoad();
      // The shop was cleared meanwhile: whoever waits gets the new one.
      if (!isCurrent()) return this.load();
      this.take(record);
      return this;
    });
  }

  /** The last pages stay until the server's newest are there. */
  async update(): Promise<this> {
    const record = await localShopPortfolioLoader.update();
    this.loading.clear();
    return this.loading.get(async () => {
      this.take(record);
      return this;
    });
  }

  clear(): this {
    this.loading.clear();
    this.metaData = {};
    this.shopProducts = [];
    this.tagProductIds = {};
    this.optionValues = {};
    this.shopNavigation = null;
    return this;
  }

  getMetaData(): Readonly<Record<string, unknown>> {
    return this.metaData;
  }

  getShopNavigation(): ShopNavigation | null {
    return this.shopNavigation;
  }

  getTagProductIds(): Readonly<Record<string, readonly number[]>> {
    return this.tagProductIds;
  }

  getOptionValues(): Readonly<Record<string, readonly string[]>> {
    return this.optionValues;
  }

  /** In the order of the tag's products; one product with several presets in the order of its option values. */
  getProductsByTag(tag: string): readonly ShopProduct[] {
    if (this.shopProducts.length === 0) {
      throw new IllegalStateError("Products are not loaded yet.");
    }
    return this.shopProducts
      .filter((product) => product.hasTag(tag))
      .sort((a, b) => this.compare(a, b, tag));
  }

  /** In the order of the category's products. */
  getProductsByCategory(name: string): readonly ShopProduct[] {
    const category = portfolio.getCategories().find((other) => other.getName() === name);
    return (category?.getProducts() ?? []).flatMap((product) =>
      this.shopProducts.filter((shopProduct) => shopProduct.getProductId() === product.getId()),
    );
  }

  private take(record: ShopPortfolioRecord): void {
    this.metaData = record.metaData;
    this.shopProducts = ShopProduct.fromObjects(record.items);
    this.tagProductIds = record.tagProductIds;
    this.optionValues = record.optionValues;
    this.shopNavigation = record.shopNavigation
      ? ShopNavigation.fromObject(record.shopNavigation)
      : null;
  }

  private compare(a: ShopProduct, b: ShopProduct, tag: string): number {
    const byProduct =
      positionOf(this.tagProductIds, tag, a.getProductId()) -
      positionOf(this.tagProductIds, tag, b.getProductId());
    if (byProduct !== 0) return byProduct;
    const [ofA, ofB] = [a.getPreselectedOptions(), b.getPreselectedOptions()];
    const differing = Object.keys(ofA).find((id) => ofA[id] !== ofB[id]);
    if (differing === undefined) return 0;
    return (
      positionOf(this.optionValues, differing, ofA[differing]) -
      positionOf(this.optionValues, differing, ofB[differing])
    );
  }
}

/** What the list doesn't know comes first. */
function positionOf(lists: Order, key: string, entry: string | number | undefined): number {
  return entry === undefined ? -1 : (lists[key]?.indexOf(entry) ?? -1);
}

export const shopPortfolio = new ShopPortfolio();

PriceRefresh.followers.push(async () => {
  if (config.getBoolean("vrx.featureToggles.enableShopNavigation", false)) {
    await shopPortfolio.update();
  }
});
