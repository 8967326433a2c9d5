import { Injectable, inject } from "@angular/core";
import { CartService } from "../cart/CartService";

export type OrderStage =
  | "none"
  /** The server has the cart, and a partner's shop may sell it at any time. */
  | "uploaded"
  | "started"
  /** Only the customer knows what the bank has done. */
  | "mayBePaid"
  | "paid"
  | "placed";

/**
 * The order that the cart has become last, and how far it is. Pages only ask: `CheckoutService` makes another once the
 * cart or what was agreed to has changed.
 */
@Injectable({ providedIn: "root" })
export class CartOrder {
  private readonly cart = inject(CartService).getCart();
  stage: OrderStage = "none";
  /** Null when a partner's shop makes it. */
  id: string | null = null;
  /**
   * Whoever has it may ask how far the order is, also without a session. Not every server gives one. For a partner's shop
   * it is the client id, which names the cart.
   */
  key: string | null = null;
  /** How many of each. They are the cart's own objects: an edited design is another one. */
  items: ReadonlyMap<qem.cart.CartItem, number> = new Map();
  /** What the customer has agreed to. Without it, the next attempt makes another order. */
  agreement?: string;

  /** Whether it is made of the cart as it stands, and of what the customer agrees to now. */
  isSame(agreement = this.agreement): boolean {
    const items = this.cart.getItems();
    const isKept = items.every((item) => this.items.get(item) === item.getQuantity());
    return isKept && items.length === this.items.size && agreement === this.agreement;
  }

  /** The cart may now go to a partner's shop. */
  setUploaded(): void {
    this.begin("uploaded", null, qem.core.session.getClientId());
  }

  private begin(
    stage: OrderStage,
    id: string | null,
    key: string | null,
    agreement?: string,
  ): void {
    const items = new Map(this.cart.getItems().map((item) => [item, item.getQuantity()]));
    Object.assign(this, { stage, id, key, items, agreement });
  }

  forget(): void {
    Object.assign(this, {
      stage: "none",
      id: null,
      key: null,
      items: new Map(),
      agreement: undefined,
    });
  }

  place(id = this.id): void {
    this.stage = "placed";
    this.id = id;
  }

  /** Has the server make an order of the uploaded cart. Rejects with a text when it refuses. */
  async start(ordered: qem.checkout.OrderedCartRecord, agreement?: string): Promise<string | null> {
    const result = await qem.checkout.checkoutService.startOrder(ordered);
    if (!result.isSuccessful()) throw result.getError();
    this.begin("started", result.getOrderId(), result.getKey(), agreement);
    return this.id;
  }

  /** Rejects with a text when the server refuses. */
  async finish(): Promise<string | null> {
    if (this.stage === "placed") return this.id;
    const result = await qem.checkout.checkoutService.finishOrder(this.id);
    if (!result.isSuccessful()) {
      // The server may hear of a payment later than the customer.
      if (this.stage !== "started") this.stage = "mayBePaid";
      // Without a key nobody knows whether an earlier try has finished it, whose answer was lost.
      else if (this.key) this.forget();
      throw result.getError();
    }
    const id = result.getOrderId();
    if (!id) throw new Error("The server has finished the order without a number");
    this.place(id);
    return id;
  }

  /** Learns what has become of it: the last page of a bank or a partner's shop is easily lost. Rejects without an answer. */
  async settle(): Promise<void> {
    const { stage, id, key } = this;
    if (stage === "uploaded") {
      if (await this.isSold()) this.place();
    } else if (id && key && stage !== "placed") {
      const state = await qem.checkout.checkoutService.loadOrderState(id, key);
      if (id !== this.id) return;
      if (!state) this.forget();
      else if (state.placed) this.place();
      else if (state.paid) this.stage = "paid";
    }
  }

  private async isSold(): Promise<boolean> {
    const itemIds = qem.cart.cartService.getUploadedItemIds();
    try {
      return await qem.checkout.checkoutService.isCartOrdered(itemIds, this.key ?? "");
    } catch (error) {
      const isAnswer = error instanceof qem.error.ServerException || qem.error.isNotFound(error);
      // A proxy's page says as little as a lost connection.
      if (!isAnswer) throw new qem.error.NetworkError("Was the cart sold? No answer", error);
      console.warn("The server can't tell what a partner's shop has sold:", error);
      return false;
    }
  }
}
