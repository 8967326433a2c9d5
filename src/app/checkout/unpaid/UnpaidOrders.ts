import { Injectable, inject, signal } from "@angular/core";
import { UserService } from "../../user/UserService";
import { CartOrder } from "../CartOrder";
import type { Order } from "../nextStep";

export interface UnpaidOrder {
  readonly id: string;
  readonly paymentUrl: string;
}

export const loadOrderDetails = (id: number | string) =>
  qem.get<qem.checkout.OrderHistoryDetailsRecord>(
    `${qem.getSecureBaseUrl()}qem/user/orderHistoryDetails/${id}`,
  );

/** The payment pages of the orders that are placed, but still to be paid. No cart leads to them any more. */
@Injectable({ providedIn: "root" })
export class UnpaidOrders {
  private readonly order = inject(CartOrder);
  private readonly users = inject(UserService);
  readonly list = signal<readonly UnpaidOrder[]>([]);

  add(order: UnpaidOrder): void {
    this.list.update((orders) => [...orders.filter(({ id }) => id !== order.id), order]);
  }

  /** Shows those of the customer who is logged in. */
  async load(): Promise<void> {
    const orders = await this.order.loadUnpaid();
    const pages = await Promise.allSettled(orders.map((order) => this.loadPaymentUrl(order)));
    // They may have logged out meanwhile.
    const isLoggedIn = this.users.getSessionStatus();
    this.list.set(
      orders.flatMap(({ id }, i) => {
        const page = pages[i];
        const paymentUrl = page?.status === "fulfilled" && page.value;
        return isLoggedIn && id && paymentUrl ? { id, paymentUrl } : [];
      }),
    );
  }

  /** At the logout. The next to log in would see them until the server has answered. */
  hide(): void {
    this.list.set([]);
  }

  /** Servers may name the payment page of any order, also of one that is paid. Without a page it is. */
  private async loadPaymentUrl(order: Order): Promise<string | undefined> {
    const { paymentUrl } = (await loadOrderDetails(order.id ?? "")).order;
    if (!paymentUrl) this.order.noteMoney("paid", order);
    return paymentUrl;
  }

  find(paymentUrl: string): Order | undefined {
    const id = this.list().find((each) => each.paymentUrl === paymentUrl)?.id;
    return this.order.findUnpaid(id);
  }

  /** Whether a payment may be on its way: the customer decides whether to pay. */
  isUncertain(paymentUrl: string): boolean {
    return this.find(paymentUrl)?.money === "perhaps";
  }

  /** As the server knows it. A payment is good without the bank's last page. */
  async isPaid(order: Order): Promise<boolean> {
    if (!order.key) return !(await this.loadPaymentUrl(order));
    return (await this.order.ask(order))?.money === "paid";
  }

  remove({ id }: Order): void {
    this.list.update((orders) => orders.filter((order) => order.id !== id));
  }
}
