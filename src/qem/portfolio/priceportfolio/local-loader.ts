import { register } from "@/nuvel/core/registry";
import { get } from "../../core/ajax";
import { paths } from "../../core/paths";
import { Runtime } from "../../core/runtime";
import { StoredRecord } from "../../core/stored-record";
import type { PricePortfolioRecord } from "../../records/catalogue";

/** Keeps the last price list that the server sent, so that the next start shows prices at once. */
export class LocalPricePortfolioLoader {
  static {
    register(this, "qem.priceportfolio.LocalPricePortfolioLoader");
  }

  private readonly stored = new StoredRecord<PricePortfolioRecord>("qem.priceportfolio");

  /** Without a stored list that of the server; without a connection that of the offline data. */
  async tryLoad(): Promise<PricePortfolioRecord> {
    const stored = this.stored.read();
    if (stored) return stored;
    if (!Runtime.get().isOnline()) return get(paths.portfolio.prices, { local: true });
    const record = await this.loadNewest();
    this.store(record);
    return record;
  }

  loadNewest(): Promise<PricePortfolioRecord> {
    return get(paths.portfolio.prices);
  }

  store(record: PricePortfolioRecord): void {
    this.stored.write(record);
  }

  async isVersionChanged(version: string | null): Promise<boolean> {
    type Answer = Pick<PricePortfolioRecord, "version">;
    return (await get<Answer>(paths.portfolio.pricesVersion)).version !== version;
  }

  clear(): void {
    this.stored.remove();
  }
}

export const localPricePortfolioLoader = new LocalPricePortfolioLoader();
