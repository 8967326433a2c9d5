import { type PlayedShop, Refusal } from "../../testing/PlayedShop";

export const [INVOICE, CARD, TRANSFER] = [1, 2, 3] as const;

export const payments = [
  { id: INVOICE, name: "INVOICE", title: "Facture", fee: 0, checkoutType: "NONE" },
  { id: CARD, name: "CARD", title: "Carte bancaire", fee: 0, checkoutType: "AFTER_UPLOAD" },
  { id: TRANSFER, name: "TRANSFER", title: "Virement", fee: 0, checkoutType: "AFTER_FINISHING" },
] as const;

export const shippings = [
  { id: 1, name: "STANDARD", title: "Livraison à domicile", fee: 0, deliveryPeriod: 3 },
];

export interface PlayedOrder {
  readonly id: string;
  readonly clientId: string;
  /** Nobody's when a partner's shop has sold it to a visitor. */
  readonly userId: string | null;
  readonly items: readonly string[];
  readonly itemIds: string;
  readonly payment: number | null;
  /** The total and the address that it was started with. */
  readonly bill: string;
  /** How often the bank has taken its money. */
  taken: number;
  /** The shop has heard of it. */
  paid: boolean;
  placed: boolean;
}

/** What is ordered, piece by piece. */
export const describeItems = (
  items: readonly {
    readonly quantity: number;
    readonly options: Readonly<Record<string, string>>;
  }[],
) =>
  items.flatMap(({ quantity, options }) => Array<string>(quantity).fill(options["amount"]!)).sort();

/** The part of a played server that takes orders, and the bank behind it. */
export class PlayedCheckout {
  readonly orders: PlayedOrder[] = [];

  constructor(
    private readonly shop: PlayedShop,
    private readonly rules: {
      readonly placesPaidOrders: boolean;
      readonly namesAllPaymentPages: boolean;
      readonly isKeyless?: boolean;
      readonly isTrusting?: boolean;
    },
  ) {
    const stateOf = ({ paid, placed }: PlayedOrder) => ({ paid, placed });
    const soldFrom = (query: URLSearchParams) =>
      this.orders.find(
        (order) =>
          order.placed &&
          order.clientId === query.get("clientId") &&
          order.itemIds === query.get("itemIds"),
      );
    Object.assign(shop.routes, {
      "POST qem/checkout/shippings": () => shippings,
      "POST qem/checkout/payments": () => payments,
      "POST qem/checkout/startOrder": ({ body }) => this.start(shop.requireUser(), body),
      "POST qem/checkout/finishOrder": ({ body }) => this.finish(shop.requireUser(), body.orderId),
      "GET qem/checkout/paymentUrl": ({ query }) => {
        return { url: this.findOwn(query.get("orderId")).id };
      },
      "GET qem/checkout/orderState": ({ query }) => stateOf(this.find(query.get("orderId"))),
      "GET qem/checkout/cartOrdered": ({ query }) => ({ ordered: soldFrom(query) !== undefined }),
      "GET qem/checkout/cartOrderNumber": ({ query }) => {
        const order = soldFrom(query);
        return { orderNumber: order?.userId === shop.requireUser() ? order.id : null };
      },
      "GET qem/user/orderHistoryDetails": (_, id) => {
        const order = this.findOwn(id);
        if (!order.placed) throw new Refusal(404, "NOT_FOUND");
        const isDue =
          this.rules.namesAllPaymentPages || (order.payment === TRANSFER && !order.paid);
        return { order: { ...(isDue && { paymentUrl: order.id }) } };
      },
      "GET qem/user/orderHistoryItems": () => [],
    } satisfies PlayedShop["routes"]);
  }

  find(id: string | null): PlayedOrder {
    const order = this.orders.find((each) => each.id === id);
    if (!order) throw new Refusal(404, "NOT_FOUND");
    return order;
  }

  private findOwn(id: string | null): PlayedOrder {
    const order = this.find(id);
    if (order.userId !== this.shop.requireUser()) throw new Refusal(404, "NOT_FOUND");
    return order;
  }

  private start(userId: string, ordered: qem.checkout.OrderedCartRecord) {
    const { cart } = this.shop;
    const isSeen =
      String(cart.items.map(({ id }) => id)) === String(ordered.itemIds) &&
      cart.shipping === ordered.shippingId &&
      cart.payment === ordered.paymentId;
    if (!isSeen) return { successful: false, orderId: null, error: "Un autre panier." };
    cart.orderId ??= this.make(userId).id;
    return { successful: true, orderId: cart.orderId, key: this.key, error: null };
  }

  private get key(): string | undefined {
    return this.rules.isKeyless ? undefined : "key";
  }

  private make(userId: string | null): PlayedOrder {
    const { cart, session } = this.shop;
    const order: PlayedOrder = {
      id: String(1001 + this.orders.length),
      clientId: session.clientId,
      userId,
      items: describeItems(cart.items),
      itemIds: String(cart.items.map(({ id }) => id)),
      payment: cart.payment,
      bill: `${this.shop.addPrices(cart.items)} ${this.shop.street}`,
      taken: 0,
      paid: false,
      placed: false,
    };
    this.orders.push(order);
    return order;
  }

  private finish(userId: string, id: string) {
    const order = this.orders.find((each) => each.id === id);
    const refuse = (error: string) => ({ successful: false, orderId: null, error });
    if (order?.userId !== userId) return refuse("Cette commande n’a pas été commencée.");
    const isDue = order.payment === CARD && !order.paid;
    if (isDue && !this.rules.isTrusting) return refuse("Pas encore payée.");
    order.placed = true;
    return { successful: true, orderId: id, key: this.key, error: null };
  }

  /** For a partner, whose page has shown the cart. */
  sell(): PlayedOrder | undefined {
    if (this.shop.cart.items.length === 0) return undefined;
    const order = this.make(this.shop.session.userId);
    return Object.assign(order, { taken: 1, paid: true, placed: true });
  }

  takeMoney(order: PlayedOrder, isHeard: boolean): void {
    order.taken++;
    if (isHeard) this.hear(order);
  }

  private hear(order: PlayedOrder): void {
    order.paid = true;
    if (this.rules.placesPaidOrders) order.placed = true;
  }

  /** The bank's late messages arrive. */
  catchUp(): void {
    for (const order of this.orders) if (order.taken > 0 && !order.paid) this.hear(order);
  }
}
