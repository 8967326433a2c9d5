import { Injectable, inject } from "@angular/core";
import { ConfirmService } from "../services/dialog/ConfirmService";

/**
 * The order that was started last in this tab, until the customer knows that it is placed. A payment places it
 * even when the bank's answer is lost, or when the shop's page has been loaded anew meanwhile.
 */
@Injectable({ providedIn: "root" })
export class StartedOrder {
  static readonly KEY = "vrx.startedOrder";

  private readonly confirms = inject(ConfirmService);

  remember(id: string): void {
    sessionStorage.setItem(StartedOrder.KEY, id);
  }

  forget(): void {
    sessionStorage.removeItem(StartedOrder.KEY);
  }

  /** Its id, if the server has placed it by now. */
  async findPlaced(): Promise<string | null> {
    const id = sessionStorage.getItem(StartedOrder.KEY);
    return id && (await isPlaced(id)) ? id : null;
  }

  /** Tells of the order as soon as the customer comes back to this page from paying it. */
  async watch(): Promise<void> {
    const id = sessionStorage.getItem(StartedOrder.KEY);
    if (!id) return;
    const look = async () => {
      // Without a connection, or after the session's end, the next look may tell.
      if (!(await isPlaced(id).catch(() => false))) return;
      removeEventListener("focus", look);
      if (sessionStorage.getItem(StartedOrder.KEY) === id) await this.tellPlaced(id);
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

async function isPlaced(id: string): Promise<boolean> {
  try {
    await qem.get(`${qem.getSecureBaseUrl()}qem/user/orderHistoryDetails/${id}`);
    return true;
  } catch (error) {
    if (error instanceof qem.error.NotFoundError) return false;
    throw error;
  }
}
