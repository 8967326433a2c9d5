import { Injectable, signal } from "@angular/core";
import { keepInTab, readFromTab } from "../tabStorage";

export interface UnpaidOrder {
  readonly id: string;
  /** As for the cart's order. */
  readonly key: string | null;
  readonly paymentUrl: string;
}

const KEY = "vrx.unpaidOrders";

/** Orders that are placed, but still to be paid. No cart leads to them any more. */
@Injectable({ providedIn: "root" })
export class UnpaidOrders {
  readonly list = signal(readFromTab<readonly UnpaidOrder[]>(KEY) ?? []);

  add(order: UnpaidOrder): void {
    this.change([...this.list().filter(({ id }) => id !== order.id), order]);
  }

  remove(paymentUrl: string): void {
    this.change(this.list().filter((order) => order.paymentUrl !== paymentUrl));
  }

  /** As the server has it: the payment is good although the bank's last page was lost. */
  async isPaid(paymentUrl: string): Promise<boolean> {
    const order = this.list().find((each) => each.paymentUrl === paymentUrl);
    if (!order?.key) return false;
    const state = await qem.checkout.checkoutService.loadOrderState(order.id, order.key);
    if (!state || state.paid) this.remove(paymentUrl);
    return state?.paid ?? false;
  }

  private change(orders: readonly UnpaidOrder[]): void {
    this.list.set(orders);
    keepInTab(KEY, orders.length > 0 ? orders : null);
  }
}
