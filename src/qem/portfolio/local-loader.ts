import { register } from "@/nuvel/core/registry";
import { get } from "../core/ajax";
import { paths } from "../core/paths";
import { StoredRecord } from "../core/stored-record";
import type { CatalogueRecord } from "../records/catalogue";
import { localShopPortfolioLoader } from "./shopportfolio/local-loader";

/** Reads the catalogue from the device. */
export class LocalPortfolioLoader {
  static {
    register(this, "qem.portfolio.LocalPortfolioLoader");
  }

  /** A catalogue in local storage under this key wins over the container's. */
  static readonly PORTFOLIO_LS_KEY = "qem.portfolio";

  private readonly stored = new StoredRecord<CatalogueRecord>(
    LocalPortfolioLoader.PORTFOLIO_LS_KEY,
  );

  async tryLoad(): Promise<CatalogueRecord> {
    console.debug("Loading local portfolio");
    const stored = this.stored.read();
    if (stored) {
      console.log("Local portfolio found in storage");
      return stored;
    }
    console.log("No local portfolio available. Loading container portfolio.");
    return get(paths.portfolio.catalogue, { local: true });
  }

  /** Newer data has come to the device; the shop's pages are part of it. */
  clear(): void {
    this.stored.remove();
    localShopPortfolioLoader.clear();
  }
}

export const localPortfolioLoader = new LocalPortfolioLoader();
