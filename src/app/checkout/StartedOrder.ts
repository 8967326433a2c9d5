import { Injectable, inject } from "@angular/core";
import { ConfirmService } from "../services/dialog/ConfirmService";

interface Started {
  readonly id: string;
  readonly key: string;
}

/**
 * The order that was started last in this tab, until the customer knows that it is placed. A payment places it
 * even when the bank's answer or the session is lost, or when the shop's page has been loaded anew meanwhile.
 */
@Injectable({ providedIn: "root" })
export class StartedOrder {
  static readonly KEY = "vrx.startedOrder";

  private readonly confirms = inject(ConfirmService);

  remember(order: Started): void {
    sessionStorage.setItem(StartedOrder.KEY, JSON.stringify(order));
  }

  forget(): void {
    sessionStorage.removeItem(StartedOrder.KEY);
  }

  /** Its id, if the server has placed it by now. */
  async findPlaced(): Promise<string | null> {
    const started = sessionStorage.getItem(StartedOrder.KEY);
    if (!started) return null;
    const { id, key }: Started = JSON.parse(started);
    return (await qem.checkout.checkoutService.isOrderPlaced(id, key)) ? id : null;
  }

  /** Tells of the order as soon as the customer comes back to this page from paying it. */
  async watch(): Promise<void> {
    const started = sessionStorage.getItem(StartedOrder.KEY);
    if (!started) return;
    const look = async () => {
      // Without a connection, the next look may tell.
      const id = await this.findPlaced().catch(() => null);
      if (!id) return;
      removeEventListener("focus", look);
      if (sessionStorage.getItem(StartedOrder.KEY) === started) await this.tellPlaced(id);
    };
    addEventListener("focus", look);
    await look();
  }

  async tellPlaced(id: string): Promise<void> {
    this.forget();
    const title = nuvel.message("app.checkout.startedOrder.title");
    await this.confirms.alert(nuvel.message("app.checkout.startedOrder.placed", id), title);
  }
}
