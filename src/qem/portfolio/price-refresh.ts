import { getLocale, toLanguageTag } from "@/nuvel/core/text/messages";
import { Runtime } from "../core/runtime";
import type { PricePortfolioRecord } from "../records/catalogue";
import { localPricePortfolioLoader } from "./priceportfolio/local-loader";
import { priceportfolio } from "./priceportfolio/price-portfolio";

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
/** Time after the expiry by which the server surely has the next price list. */
const REFRESH_DELAY = 3 * MINUTE;
/** Time after which a refresh that has failed is tried again. */
const RETRY_DELAY = 5 * MINUTE;

/** Keeps the prices, and the shop's pages that show them, as new as those of the server. */
export class PriceRefresh {
  /** Functions that update whatever holds prices of its own, such as the shop's pages. */
  static readonly followers: (() => Promise<void>)[] = [];

  private timer: ReturnType<typeof setTimeout> | null = null;
  /** Whether the last refresh got all it asked for. */
  private isComplete = true;

  constructor(private readonly onRefreshed: () => void) {}

  /**
   * Asks the server for newer prices and plans the next time to ask. Resolves with whether there were some;
   * without a connection it asks again as soon as there is one.
   */
  async run(): Promise<boolean> {
    const runtime = Runtime.get();
    if (!runtime.isOnline()) {
      console.log("device is offline, postponing price portfolio check");
      runtime
        .onOnlineStateChange()
        .remove(this.handleOnlineState, this)
        .add(this.handleOnlineState, this);
      return false;
    }
    this.isComplete = false;
    try {
      return await this.loadNewer();
    } finally {
      this.schedule();
    }
  }

  /** Forgets the planned time. */
  cancel(): void {
    if (this.timer !== null) clearTimeout(this.timer);
    this.timer = null;
  }

  private async loadNewer(): Promise<boolean> {
    if (!(await localPricePortfolioLoader.isVersionChanged(priceportfolio.getVersion()))) {
      console.log("price portfolio has not changed, no need to update it from the server");
      this.isComplete = true;
      return false;
    }
    console.log("trying to update price portfolio from the server");
    let prices: PricePortfolioRecord;
    try {
      prices = await localPricePortfolioLoader.loadNewest();
      priceportfolio.take(prices);
      console.log("price portfolio was updated from the server");
    } catch (error) {
      console.error("failed to update price portfolio from the server", error);
      return false;
    }
    try {
      for (const update of PriceRefresh.followers) await update();
    } catch (error) {
      // Without its version the list is asked for again, and all that shows its prices with it.
      priceportfolio.clear();
      throw error;
    } finally {
      this.onRefreshed();
    }
    localPricePortfolioLoader.store(prices);
    this.isComplete = true;
    return true;
  }

  private schedule(): void {
    this.cancel();
    const now = Date.now();
    const expiry = priceportfolio.getExpirationTime() ?? 0;
    if (this.isComplete && expiry <= now) return;
    const delay = this.isComplete ? Math.min(expiry - now + REFRESH_DELAY, DAY) : RETRY_DELAY;
    const time = new Date(now + delay).toLocaleString(toLanguageTag(getLocale()));
    console.log(`scheduling update for portfolio on ${time}`);
    this.timer = setTimeout(() => {
      console.log("triggering update for portfolio prices");
      this.runInBackground();
    }, delay);
  }

  private handleOnlineState(isOnline: boolean): void {
    if (!isOnline) return;
    Runtime.get().onOnlineStateChange().remove(this.handleOnlineState, this);
    this.runInBackground();
  }

  private runInBackground(): void {
    this.run().catch((error) => console.warn("Unable to update the prices:", error));
  }
}
