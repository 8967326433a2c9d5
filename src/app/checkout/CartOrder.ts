import { Injectable, inject } from "@angular/core";
import { CartService } from "../cart/CartService";
import { ConfirmService } from "../services/dialog/ConfirmService";
import { keepInTab, readFromTab } from "../utils/tabStorage";
import { UnpaidOrders } from "./unpaid/UnpaidOrders";

/** How far the cart is on its way to an order. */
export type OrderStage =
  | "none"
  /** The server has the cart, and a partner's shop may sell it at any time. */
  | "uploaded"
  /** The server has made an order of it, which a payment may place at any time. */
  | "started"
  /** It was to be finished, and nobody knows whether the server has done so. */
  | "inDoubt"
  /** The bank has taken the money: the order must be finished, never uploaded or paid again. */
  | "paid"
  | "placed";

interface OrderRecord {
  readonly stage: OrderStage;
  /** Null when a partner's shop has placed the order. */
  readonly id: string | null;
  /**
   * Whoever has it may ask how far the order is, also without a session. Not every server gives one. For a partner's shop
   * it is the client id, which names the cart.
   */
  readonly key: string | null;
  /** Servers may name the payment page of any order, also of one that the bank has been paid for. */
  readonly isPaidAfterwards?: boolean;
}

const KEY = "vrx.order";

const noOrder: OrderRecord = { stage: "none", id: null, key: null };

/**
 * The order that the cart becomes. Like the cart it outlives a logout; after a reload it still knows the number, since
 * a payment places the order without this page.
 */
@Injectable({ providedIn: "root" })
export class CartOrder {
  private readonly carts = inject(CartService);
  private readonly confirms = inject(ConfirmService);
  private readonly unpaidOrders = inject(UnpaidOrders);
  private record = readFromTab<OrderRecord>(KEY) ?? noOrder;
  /** What is ordered, and how many of each. */
  private items: ReadonlyMap<qem.cart.CartItem, number> = new Map();

  constructor() {
    // The thank-you page empties the cart. Only the number is left, for that page, and for a reload until it shows.
    this.carts.cartChangedListeners.add((cart) => {
      if (this.items.size === 0 || !cart.isEmpty() || !this.isPlaced()) return;
      this.record = { ...this.record, stage: "none" };
      this.items = new Map();
      // That page has nothing to load for it.
      if (!this.record.id) this.noteShown();
    });
  }

  /** The thank-you page has shown it. */
  noteShown(): void {
    if (this.record.stage === "none") keepInTab(KEY, null);
  }

  /** "none" also for a cart that has changed since: it would be another order. */
  get stage(): OrderStage {
    const items = this.carts.getCart().getItems();
    const isSame =
      items.length === this.items.size &&
      items.every((item) => this.items.get(item) === item.getQuantity());
    return isSame ? this.record.stage : "none";
  }

  /** Also once the cart is empty. */
  get id(): string | null {
    return this.record.id;
  }

  get key(): string | null {
    return this.record.key;
  }

  /** Whatever the customer has chosen since. */
  get isPaidAfterwards(): boolean {
    return this.record.isPaidAfterwards ?? false;
  }

  /** All that is left is to finish it: it may be placed already. */
  get mustBeFinished(): boolean {
    return this.stage === "inDoubt" || this.stage === "paid";
  }

  /** Also when the cart has changed since. */
  get isPaid(): boolean {
    return this.record.stage === "paid";
  }

  /** The cart may now go to a partner's shop. */
  setUploaded(): void {
    this.begin({ ...noOrder, stage: "uploaded", key: qem.core.session.getClientId() });
  }

  setPaid(): void {
    this.change({ ...this.record, stage: "paid" });
  }

  place(id: string | null): void {
    const placed: OrderRecord = { ...this.record, stage: "placed", id };
    if (this.record.stage === "none") this.begin(placed);
    else this.change(placed);
  }

  forget(): void {
    this.change(noOrder);
  }

  /** Has the server make an order of the uploaded cart. Rejects with a text when it refuses. */
  async start(ordered: qem.checkout.OrderedCartRecord): Promise<string | null> {
    const result = await qem.checkout.checkoutService.startOrder(ordered);
    const id = idOf(result);
    this.begin({ stage: "started", id, key: result.getKey() });
    return id;
  }

  /** Rejects with a text when the server refuses. */
  async finish(): Promise<string | null> {
    if (this.record.stage === "started") this.change({ ...this.record, stage: "inDoubt" });
    if (!this.isPlaced()) {
      await this.requestFinish().catch(async (reason) => {
        const { isPaid } = this;
        const isRefused = typeof reason === "string";
        // Be it refused or unanswered, the order may be placed: a payment does that without any session.
        await this.settle(isRefused).catch(() => undefined);
        if (this.isPlaced()) return;
        if (isRefused && this.record.stage === "inDoubt") this.reopen();
        throw isPaid && !this.isPaid ? nuvel.message("app.checkout.order.notPaid", reason) : reason;
      });
    }
    return this.record.id;
  }

  private async requestFinish(): Promise<void> {
    const id = idOf(await qem.checkout.checkoutService.finishOrder(this.record.id));
    if (!id) throw new Error("The server has finished the order without a number");
    this.place(id);
  }

  /** It is still to be paid or finished. */
  private reopen(): void {
    this.change({ ...this.record, stage: "started" });
  }

  private isPlaced(): boolean {
    return this.record.stage === "placed";
  }

  /**
   * Has the server say how far the order is. Rejects when it doesn't answer. After a refusal it is believed also when it
   * knows of no payment that the bank has confirmed.
   */
  async settle(isRefused = false): Promise<void> {
    const { record } = this;
    const { stage, id, key } = record;
    const { checkoutService } = qem.checkout;
    if (stage === "uploaded") {
      const itemIds = qem.cart.cartService.getUploadedItemIds();
      const isOrdered = await checkoutService.isCartOrdered(itemIds, key ?? "").catch((error) => {
        const isAnswer = error instanceof qem.error.ServerException || qem.error.isNotFound(error);
        // A proxy's page says as little as a lost connection.
        if (!isAnswer) throw new qem.error.NetworkError("Was the cart sold? No answer", error);
        console.warn("The server can't tell what a partner's shop has sold:", error);
        return false;
      });
      if (isOrdered) this.place(null);
    } else if (id && key && stage !== "none" && stage !== "placed") {
      const state = await checkoutService.loadOrderState(id, key);
      // The answer came too late for another order, or for one that is finished by now.
      if (this.record !== record) return;
      if (!state) this.forget();
      else if (state.placed) this.place(id);
      else if (state.paid) this.setPaid();
      else if (isRefused) this.reopen();
      // Whoever has changed the cart meanwhile wants another order.
      else if (stage === "inDoubt" && this.stage === "none") this.forget();
    }
  }

  /**
   * Where the customer goes on in place of ordering, since the last order has been placed without their knowing. What
   * was ordered leaves the cart; what they have added or changed since stays.
   */
  async findWayPast(): Promise<string | null> {
    await this.settle();
    if (this.record.stage === "inDoubt" || this.record.stage === "paid") {
      await this.finish().catch((reason) => {
        // After a reload nothing of it is in the cart, so its refusal stands in no other order's way.
        if (typeof reason !== "string" || this.items.size > 0) throw reason;
        console.warn(`The order ${this.record.id} can't be finished:`, reason);
      });
    }
    if (!this.isPlaced()) return null;
    if (this.stage === "placed") return "/checkout/finish";
    await this.tell();
    return "/checkout/cart";
  }

  /** After a reload: tells of the order as soon as the customer comes back to this page from paying it. */
  async watch(): Promise<void> {
    const { id } = this.record;
    if (!id) return;
    // Not the pictures' own: whichever fails would have the other asked for, too, or keep it waiting.
    const retry = new nuvel.LoadRetry();
    const look = async () => {
      const isWatched = () => this.record.id === id && this.items.size === 0;
      if (isWatched()) {
        await this.finishPaid().catch((error) => {
          console.warn("Nobody knows how far the last order is:", error);
          if (!qem.error.isNetworkFailure(error)) return;
          retry.onRetry().addOnce(look);
          retry.noteFailure();
        });
      }
      if (isWatched() && this.isPlaced()) await this.tell();
      if (!isWatched()) removeEventListener("focus", look);
    };
    addEventListener("focus", look);
    await look();
  }

  /** Not every server places an order as soon as it is paid. */
  private async finishPaid(): Promise<void> {
    await this.settle();
    if (this.record.stage === "paid") await this.finish();
  }

  private async tell(): Promise<void> {
    const { items, record } = this;
    this.forget();
    if (items.size > 0) this.carts.clearCart(items);
    // No thank-you page asks for the payment.
    if (record.id && record.isPaidAfterwards) this.unpaidOrders.check(record.id);
    await this.confirms.alert(
      record.id
        ? nuvel.message("app.checkout.startedOrder.placed", record.id)
        : nuvel.message("app.checkout.startedOrder.sold"),
      nuvel.message("app.checkout.startedOrder.title"),
    );
  }

  /** The cart as it stands is what the order is made of. */
  private begin(record: OrderRecord): void {
    const cart = this.carts.getCart();
    this.items = new Map(cart.getItems().map((item) => [item, item.getQuantity()]));
    const isPaidAfterwards = cart.getPayment()?.getCheckoutType() === "AFTER_FINISHING";
    this.change({ ...record, isPaidAfterwards });
  }

  private change(record: OrderRecord): void {
    this.record = record;
    if (record.stage === "none") this.items = new Map();
    keepInTab(KEY, record.stage === "none" ? null : record);
  }
}

function idOf(result: qem.checkout.OrderResult): string | null {
  if (!result.isSuccessful()) throw result.getError();
  return result.getOrderId();
}
