import { register } from "@/nuvel/core/registry";
import { get } from "../../core/ajax";
import { paths } from "../../core/paths";
import { StoredRecord } from "../../core/stored-record";
import type { ShopPortfolioRecord } from "../../records/presentation";

/** Reads the shop's pages from the device, where those of the last price refresh are kept. */
export class LocalShopPortfolioLoader {
  static {
    register(this, "qem.shopportfolio.LocalShopPortfolioLoader");
  }

  private readonly stored = new StoredRecord<ShopPortfolioRecord>("qem.shopportfolio");

  async tryLoad(): Promise<ShopPortfolioRecord> {
    return this.stored.read() ?? get(paths.portfolio.shop, { local: true });
  }

  async update(): Promise<void> {
    this.stored.write(await get<ShopPortfolioRecord>(paths.portfolio.shop));
  }

  clear(): void {
    this.stored.remove();
  }
}

export const localShopPortfolioLoader = new LocalShopPortfolioLoader();
