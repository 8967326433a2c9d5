import { Injectable, inject, signal } from "@angular/core";
import { UserService } from "../../user/UserService";
import { keepInTab, readFromTab } from "../../utils/tabStorage";

export interface UnpaidOrder {
  readonly id: string;
  readonly paymentUrl: string;
  /** As for the cart's order. */
  readonly key?: string | null;
}

const KEY = "vrx.unpaidOrders";

export const loadOrderDetails = (id: number | string) =>
  qem.get<qem.checkout.OrderHistoryDetailsRecord>(
    `${qem.getSecureBaseUrl()}qem/user/orderHistoryDetails/${id}`,
  );

/** Orders that are placed, but still to be paid. No cart leads to them any more. */
@Injectable({ providedIn: "root" })
export class UnpaidOrders {
  private readonly users = inject(UserService);
  /** All that a reload leaves. The rest is for the customer whose orders they are, and who may log out. */
  private ids = readFromTab<readonly string[]>(KEY) ?? [];
  readonly list = signal<readonly UnpaidOrder[]>([]);

  add(order: UnpaidOrder): void {
    this.remove(order.id);
    this.list.update((orders) => [...orders, order]);
    this.keep([...this.ids, order.id]);
  }

  /** The order may be paid already. */
  check(id: string): void {
    this.keep([...new Set([...this.ids, id])]);
    this.load();
  }

  /** Shows those of the customer who is logged in. */
  async load(): Promise<void> {
    const { ids } = this;
    if (ids.length === 0) return;
    const isLoggedIn = this.users.getSessionStatus();
    const found = await Promise.allSettled(isLoggedIn ? ids.map((id) => this.find(id)) : []);
    // The customer has logged out meanwhile.
    if (isLoggedIn && !this.users.getSessionStatus()) return;
    const isPaid = (_: string, i: number) => found[i]?.status === "fulfilled" && !found[i].value;
    const paidIds = ids.filter(isPaid);
    this.keep(this.ids.filter((id) => !paidIds.includes(id)));
    this.list.set(found.flatMap((each) => (each.status === "fulfilled" && each.value) || []));
  }

  /** At the logout. The next to log in would see them until the server has answered. */
  hide(): void {
    this.list.set([]);
  }

  /** Nothing once it is paid. Rejects for another customer's. */
  private async find(id: string): Promise<UnpaidOrder | undefined> {
    const { paymentUrl } = (await loadOrderDetails(id)).order;
    return paymentUrl ? { id, paymentUrl } : undefined;
  }

  /** `isEnded`: the bank has said so. Otherwise the server is asked: a payment is good without the bank's last page. */
  async isPaid(paymentUrl: string, isEnded: boolean): Promise<boolean> {
    const order = this.list().find((each) => each.paymentUrl === paymentUrl);
    if (!order) return isEnded;
    const isPaid = isEnded || (await this.ask(order));
    if (isPaid) this.remove(order.id);
    return isPaid;
  }

  private async ask({ id, key }: UnpaidOrder): Promise<boolean> {
    if (!key) return !(await this.find(id));
    return (await qem.checkout.checkoutService.loadOrderState(id, key))?.paid ?? false;
  }

  private remove(id: string): void {
    this.list.update((orders) => orders.filter((order) => order.id !== id));
    this.keep(this.ids.filter((each) => each !== id));
  }

  private keep(ids: readonly string[]): void {
    this.ids = ids;
    keepInTab(KEY, ids.length > 0 ? ids : null);
  }
}
