import { Injectable, inject } from "@angular/core";
import { CartService } from "../cart/CartService";

/** What the cart was when it became an order. */
interface Order {
  /** Null when a partner's shop makes it. */
  readonly id: string | null;
  /**
   * Whoever has it may ask how far the order is, also without a session. Not every server gives one. For a partner's shop
   * it is the client id, which names the cart.
   */
  readonly key: string | null;
  /** The server's ids of what it has. */
  readonly itemIds: readonly number[];
  /** How many of each. They are the cart's own objects: an edited design is another one. */
  readonly items: ReadonlyMap<qem.cart.CartItem, number>;
  /** The total, the addresses, the coupons and the ways of shipping and paying. */
  readonly terms: string;
  readonly payment: qem.cart.Payment | null;
}

/** "perhaps": a bank's page was open, and hasn't said how that ended. */
export type Money = "none" | "perhaps" | "paid";

/** "pay" comes before "finish" where a payment is due. */
export type NextStep = "order" | "pay" | "finish" | "thank";

/** The order that the cart has become last. As long as the cart stays as it is, no other is made of it. */
@Injectable({ providedIn: "root" })
export class CartOrder {
  private readonly carts = inject(CartService);
  private order?: Order;
  /** As the bank's window has ended, or the customer says. */
  money: Money = "none";
  /** A logout has come since. Whoever is here now may be somebody else. */
  isLeft = false;
  private placed?: Order;
  /** Whether the thank-you page is still to be shown. */
  isToThank = false;

  get id(): string | null {
    return this.order?.id ?? null;
  }

  /** Whether the server tells how far the order is. Otherwise only its payment page knows. */
  get hasState(): boolean {
    return Boolean(this.order?.key);
  }

  /** Whether a partner's shop may get the cart as it stands. */
  get isUploaded(): boolean {
    return this.order?.id === null && this.isSame(this.order);
  }

  private isSame({ items, terms }: Order, present = ""): boolean {
    const inCart = this.carts.getCart().getItems();
    const isKept = inCart.every((item) => items.get(item) === item.getQuantity());
    return isKept && inCart.length === items.size && terms === present;
  }

  /** The cart may now go to a partner's shop. */
  setUploaded(): void {
    this.begin(null, qem.core.session.getClientId());
  }

  private begin(id: string | null, key: string | null, terms = ""): void {
    const cart = this.carts.getCart();
    const items = new Map(cart.getItems().map((item) => [item, item.getQuantity()]));
    const itemIds = qem.cart.cartService.getUploadedItemIds();
    this.order = { id, key, itemIds, items, terms, payment: cart.getPayment() };
    this.money = "none";
    this.isLeft = false;
  }

  forget(): void {
    this.order = undefined;
    this.money = "none";
  }

  /** Has the server make an order of the uploaded cart. Rejects with a text when it refuses. */
  async start(ordered: qem.checkout.OrderedCartRecord, terms?: string): Promise<string | null> {
    const result = await qem.checkout.checkoutService.startOrder(ordered);
    const id = idOf(result);
    this.begin(id, result.getKey(), terms);
    return id;
  }

  /** Rejects with a text when the server refuses. */
  async finish(): Promise<string | null> {
    try {
      return idOf(await qem.checkout.checkoutService.finishOrder(this.id));
    } catch (reason) {
      // That must not stop an order of other things, or of somebody else.
      if (typeof reason === "string" && (this.isLeft || !this.isInCart())) this.forget();
      throw reason;
    }
  }

  /** `terms`: what the customer has agreed to for the cart as it stands. Rejects when the server doesn't answer. */
  async findNextStep(terms?: string): Promise<NextStep> {
    const { order } = this;
    if (!order?.id) return "order";
    const state = order.key
      ? await qem.checkout.checkoutService.loadOrderState(order.id, order.key)
      : undefined;
    if (state?.placed) return "thank";
    if (state?.paid || this.money === "paid") return "finish";
    if (state === null || !this.isInCart()) this.forget();
    return this.order && this.isSame(order, terms) ? "pay" : "order";
  }

  /** Be it in part, or edited since. */
  private isInCart(): boolean {
    const cart = this.carts.getCart();
    return [...(this.order?.items.keys() ?? [])].some((item) => cart.hasCartItem(item.getId()));
  }

  /** Whether a partner's shop has sold the cart that went up last. Its own last page may have been lost. */
  async isSold(): Promise<boolean> {
    if (this.order?.id !== null) return false;
    const { itemIds, key } = this.order;
    try {
      return await qem.checkout.checkoutService.isCartOrdered(itemIds, key ?? "");
    } catch (error) {
      const isAnswer = error instanceof qem.error.ServerException || qem.error.isNotFound(error);
      // A proxy's page says as little as a lost connection.
      if (!isAnswer) throw new qem.error.NetworkError("Was the cart sold? No answer", error);
      console.warn("The server can't tell what a partner's shop has sold:", error);
      return false;
    }
  }

  /** What was ordered leaves the cart, and what came in since stays. The thank-you page may open, once. */
  place(): void {
    if (!this.order) return;
    this.carts.clearCart(this.order.items);
    this.placed = this.order;
    this.forget();
    this.isToThank = true;
  }

  /** For that page. */
  thank(): Order | undefined {
    this.isToThank = false;
    return this.placed;
  }
}

function idOf(result: qem.checkout.OrderResult): string | null {
  if (!result.isSuccessful()) throw result.getError();
  return result.getOrderId();
}
