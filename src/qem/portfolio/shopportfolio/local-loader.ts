import { register } from "@/nuvel/core/registry";
import { get } from "../../core/ajax";
import { paths } from "../../core/paths";
import { StoredRecord } from "../../core/stored-record";
import { hasOfflineData } from "../../core/urls";
import type { ShopPortfolioRecord } from "../../records/presentation";

/**
 * Reads the shop's pages. Beside its offline data a device keeps those of the last price refresh; without
 * such data the server is asked each time, and always has the newest.
 */
export class LocalShopPortfolioLoader {
  static {
    register(this, "qem.shopportfolio.LocalShopPortfolioLoader");
  }

  private readonly stored = new StoredRecord<ShopPortfolioRecord>("qem.shopportfolio");

  async tryLoad(): Promise<ShopPortfolioRecord> {
    const stored = hasOfflineData() ? this.stored.read() : null;
    return stored ?? get(paths.portfolio.shop, { local: true });
  }

  async update(): Promise<ShopPortfolioRecord> {
    const record = await get<ShopPortfolioRecord>(paths.portfolio.shop);
    if (hasOfflineData()) this.stored.write(record);
    return record;
  }

  clear(): void {
    this.stored.remove();
  }
}

export const localShopPortfolioLoader = new LocalShopPortfolioLoader();
