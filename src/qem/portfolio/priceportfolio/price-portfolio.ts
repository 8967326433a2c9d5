import { register } from "@/nuvel/core/registry";
import { SharedLoad } from "../../core/shared-load";
import type { PricePortfolioRecord } from "../../records/catalogue";
import { localPricePortfolioLoader } from "./local-loader";
import { PricePortfolioProduct } from "./product";

/** The shop's price list, which changes more often than its catalogue. */
export class PricePortfolio {
  static {
    register(this, "qem.priceportfolio.PricePortfolio");
  }

  private products: ReadonlyMap<number, PricePortfolioProduct> = new Map();
  private version: string | null = null;
  private expirationTime: number | null = null;
  private readonly loading = new SharedLoad<this>();

  load(): Promise<this> {
    return this.loading.get(async (isCurrent) => {
      const record = await localPricePortfolioLoader.tryLoad();
      if (isCurrent()) this.take(record);
      return this;
    });
  }

  /** The last known prices hold until the next list is there: a failed refresh must not take them away. */
  clear(): this {
    this.loading.clear();
    this.version = null;
    return this;
  }

  getProduct(id: number): PricePortfolioProduct | undefined {
    return this.products.get(id);
  }

  getVersion(): string | null {
    return this.version;
  }

  /** Milliseconds since 1970; null when the prices hold until the next list. */
  getExpirationTime(): number | null {
    return this.expirationTime;
  }

  take(record: PricePortfolioRecord): void {
    const products = record.products.map(PricePortfolioProduct.fromObject);
    this.products = new Map(products.map((product) => [product.id, product]));
    this.version = record.version;
    this.expirationTime = record.expirationTime ?? null;
  }
}

export const priceportfolio = new PricePortfolio();
