import { getLocale, toLanguageTag } from "@/nuvel/core/text/messages";
import { Runtime } from "../core/runtime";
import { localPricePortfolioLoader } from "./priceportfolio/local-loader";
import { priceportfolio } from "./priceportfolio/price-portfolio";

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
/** So long after the expiry the server surely has the next price list. */
const REFRESH_DELAY = 3 * MINUTE;

/** Keeps the prices, and the shop's pages that show them, as new as those of the server. */
export class PriceRefresh {
  /** Reload what is built on the catalogue and holds prices of its own. */
  static readonly followers: (() => Promise<void>)[] = [];

  private timer: ReturnType<typeof setTimeout> | null = null;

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
    const isRefreshed = await this.loadNewer();
    this.schedule();
    if (isRefreshed) this.onRefreshed();
    return isRefreshed;
  }

  /** Forgets the planned time. */
  cancel(): void {
    if (this.timer !== null) clearTimeout(this.timer);
    this.timer = null;
  }

  private async loadNewer(): Promise<boolean> {
    if (!(await localPricePortfolioLoader.isVersionChanged(priceportfolio.getVersion()))) {
      console.log("price portfolio has not changed, no need to update it from the server");
      return false;
    }
    console.log("trying to update price portfolio from the server");
    localPricePortfolioLoader.clear();
    try {
      await priceportfolio.clear().load();
      console.log("price portfolio was updated from the server");
    } catch (error) {
      console.error("failed to update price portfolio from the server", error);
      return false;
    }
    for (const reload of PriceRefresh.followers) await reload();
    return true;
  }

  private schedule(): void {
    this.cancel();
    const now = Date.now();
    const expiry = priceportfolio.getExpirationTime();
    if (!expiry || expiry <= now) return;
    const delay = Math.min(expiry - now + REFRESH_DELAY, DAY);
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
