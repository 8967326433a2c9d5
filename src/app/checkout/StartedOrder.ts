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
  private last: Started | null = null;

  remember(order: Started): void {
    this.last = order;
    sessionStorage.setItem(StartedOrder.KEY, JSON.stringify(order));
  }

  forget(): void {
    sessionStorage.removeItem(StartedOrder.KEY);
  }

  /** Its id, if the server has placed it by now. */
  async findPlaced(): Promise<string | null> {
    const started = sessionStorage.getItem(StartedOrder.KEY);
    if (!started) return null;
    const order: Started = JSON.parse(started);
    return (await loadState(order)).placed ? order.id : null;
  }

  /** Also after the customer knows that it is placed. */
  async isPaid(): Promise<boolean> {
    return this.last !== null && (await loadState(this.last)).paid;
  }

  /** Tells of the order as soon as the customer comes back to this page from paying it. */
  async watch(): Promise<void> {
    const started = sessionStorage.getItem(StartedOrder.KEY);
    if (!started) return;
    const look = async () => {
      const id = await this.findPlaced().catch(() => {
        nuvel.loadRetry.onRetry().addOnce(look);
        nuvel.loadRetry.noteFailure();
        return null;
      });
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

const loadState = ({ id, key }: Started) => qem.checkout.checkoutService.loadOrderState(id, key);
