import { randomUUID } from "node:crypto";
import { isDeepStrictEqual } from "node:util";
import type { AddressRecord } from "../../src/qem/records/account";
import type { CartPriceRecord } from "../../src/qem/records/cart";
import { ProductTag } from "../../src/qem/records/catalogue";
import type {
  OrderedCartRecord,
  OrderHistoryDetailsRecord,
  OrderHistoryItemRecord,
  OrderStateRecord,
  ShopLocationRecord,
} from "../../src/qem/records/checkout";
import { type Carts, idsOf, priceCartOf, type StoredCart } from "../cart/Carts";
import { priceCart } from "../cart/priceCart";
import { Failure, notFound } from "../http/Failure";
import type { Catalogue } from "../shop/Catalogue";
import { payments, shippings } from "../shop/checkout";
import type { Records } from "../storage/Records";

/** Where an order goes, and its bill, as its summary has shown it. */
export interface Destination {
  readonly shop: ShopLocationRecord | null;
  readonly shippingAddress: AddressRecord;
  readonly billingAddress: AddressRecord;
}

export interface StoredOrder {
  readonly id: string;
  /** Opens the payment page without a login, and tells how far the order is. */
  readonly key: string;
  readonly clientId: string;
  readonly userId: string;
  readonly cart: StoredCart;
  readonly price: CartPriceRecord;
  /** A partner's shop has its own. */
  readonly destination: Destination | null;
  readonly paid: boolean;
  readonly finished: number | null;
}

const FIRST_NUMBER = 1001;

export class Orders {
  constructor(
    private readonly records: Records<StoredOrder>,
    private readonly carts: Carts,
    private readonly catalogue: Catalogue,
  ) {}

  get(id: string): StoredOrder {
    const order = this.records.get(id);
    if (!order) throw notFound(`La commande ${id} n’existe pas.`);
    return order;
  }

  /** For whoever has started the order: the session may be over, or another browser's. */
  withKey(id: string | null, key: string | null): StoredOrder {
    const order = this.get(id ?? "");
    if (order.key !== key) throw notFound(`La commande ${id} n’existe pas.`);
    return order;
  }

  async stateOf(id: string | null, key: string | null): Promise<OrderStateRecord> {
    const { paid, finished } = await this.#confirm(this.withKey(id, key));
    return { paid, placed: finished !== null };
  }

  /** Orders of other customers don't exist for this one, nor does what was started and given up. */
  getOf(userId: string, id: string): StoredOrder {
    const order = this.startedBy(userId, id);
    if (!order || order.finished === null) throw notFound(`La commande ${id} n’existe pas.`);
    return order;
  }

  startedBy(userId: string, id: string | null): StoredOrder | undefined {
    const order = id === null ? undefined : this.records.get(id);
    return order?.userId === userId ? order : undefined;
  }

  latest(userId: string): StoredOrder | undefined {
    const own = [...this.records.values()].filter(
      (order) => order.userId === userId && order.finished !== null,
    );
    return own.reduce<StoredOrder | undefined>(
      (last, order) => (!last || Number(order.id) > Number(last.id) ? order : last),
      undefined,
    );
  }

  /** What a partner's shop has made of the cart that held these items, whatever is in it now. */
  soldFrom(clientId: string | null, itemIds: string | null): StoredOrder | undefined {
    return [...this.records.values()].find(
      (order) =>
        order.clientId === clientId &&
        order.finished !== null &&
        String(idsOf(order.cart)) === itemIds,
    );
  }

  /**
   * An uploaded cart is one order, however often it is started. Any other cart is another order, since the
   * payment page of the first may still be open.
   */
  async start(
    clientId: string,
    userId: string,
    ordered: OrderedCartRecord,
    destination: Destination,
  ): Promise<StoredOrder> {
    const cart = this.carts.get(clientId);
    const { items, shipping, payment } = cart;
    if (!isAsOrdered(cart, ordered)) {
      // Another window has changed it, or the session has ended.
      const message = "Notre serveur n’a plus le panier que vous avez vu. Réessayez.";
      throw new Failure(409, "OTHER_CART", message);
    }
    const isKnown = (methods: readonly { id: number }[], chosen: { id: number } | null) =>
      methods.some(({ id }) => id === chosen?.id);
    if (items.length > 0 && !(isKnown(shippings, shipping) && isKnown(payments, payment))) {
      const message = "Choisissez un mode de livraison et un moyen de paiement.";
      throw new Failure(409, "NO_METHOD", message);
    }
    return await this.#make(clientId, userId, destination);
  }

  /** For a partner, whose shop has ways of its own to ship and to pay. */
  async sell(clientId: string, userId: string): Promise<StoredOrder> {
    const { id } = await this.#make(clientId, userId, null);
    await this.pay(id);
    return this.get(id);
  }

  async #make(
    clientId: string,
    userId: string,
    destination: Destination | null,
  ): Promise<StoredOrder> {
    const cart = this.carts.get(clientId);
    const started = this.startedBy(userId, cart.orderId);
    const isSame =
      isDeepStrictEqual(started?.destination, destination) &&
      isDeepStrictEqual(started && priceCartOf(started.cart), priceCartOf(cart));
    if (started && isSame) {
      return await this.#confirm(started);
    }
    if (cart.items.length === 0) throw new Failure(409, "EMPTY_CART", "Le panier est vide.");
    const gone = cart.items.find((item) => !this.catalogue.isOrderable(item));
    if (gone) {
      const name = this.catalogue.find(gone.productId)?.name ?? `Le produit ${gone.productId}`;
      throw new Failure(409, "NOT_ORDERABLE", `«\u00a0${name}\u00a0» n’est plus proposé ainsi.`);
    }
    const price = priceCart(this.catalogue, priceCartOf(cart));
    const order: StoredOrder = {
      id: this.#nextNumber(),
      key: randomUUID(),
      clientId,
      userId,
      cart,
      price,
      destination,
      paid: false,
      finished: null,
    };
    // In one turn: a cart that is emptied meanwhile must know that an order has its designs.
    await Promise.all([
      this.records.put(order.id, order),
      this.carts.change(clientId, () => ({ orderId: order.id })),
    ]);
    return order;
  }

  /** May come again when its answer was lost. */
  async finish(userId: string, id: string | null): Promise<StoredOrder> {
    const order = this.startedBy(userId, id);
    if (!order) throw new Failure(409, "NO_ORDER", "Cette commande n’a pas été commencée.");
    if (order.finished !== null) return await this.#confirm(order);
    if (checkoutType(order) === "AFTER_UPLOAD") {
      throw new Failure(409, "NOT_PAID", "La commande n’est pas encore payée.");
    }
    return await this.#put({ ...order, finished: Date.now() });
  }

  /** Finishes the order as well: the page that has started it may be gone by now. */
  async pay(id: string): Promise<void> {
    const order = this.get(id);
    await this.#put({ ...order, paid: true, finished: order.finished ?? Date.now() });
  }

  async #put(order: StoredOrder): Promise<StoredOrder> {
    await this.records.put(order.id, order);
    return order;
  }

  /** The request that finished the order may still be writing it, and fail. */
  async #confirm(order: StoredOrder): Promise<StoredOrder> {
    await this.records.written(order.id);
    return order;
  }

  #nextNumber(): string {
    const numbers = [...this.records.values()].map(({ id }) => Number(id));
    return String(Math.max(FIRST_NUMBER - 1, ...numbers) + 1);
  }
}

/** Whether the cart still is what the customer has seen. What the client doesn't name isn't compared. */
function isAsOrdered(cart: StoredCart, ordered: OrderedCartRecord): boolean {
  const found = [idsOf(cart), cart.shipping?.id ?? null, cart.payment?.id ?? null];
  const seen = [ordered.itemIds, ordered.shippingId, ordered.paymentId];
  return seen.every((value, i) => value === undefined || isDeepStrictEqual(value, found[i]));
}

const checkoutType = ({ cart }: StoredOrder) =>
  payments.find(({ id }) => id === cart.payment?.id)?.checkoutType ?? "NONE";

/** Exactly "0" hides a row, "0.00" would not. */
const amount = (value: number) => (value === 0 ? "0" : value.toFixed(2));

export function detailsOf(order: StoredOrder, paymentUrl: string): OrderHistoryDetailsRecord {
  const { price, paid } = order;
  const due = checkoutType(order) === "AFTER_FINISHING" && !paid;
  return {
    order: {
      ...(due && { paymentUrl }),
      productTotalGross: amount(price.price),
      shippingFeeGross: amount(price.shippingFee),
      paymentFeeGross: amount(price.paymentFee),
      baseFeeGross: amount(price.baseFee),
      // Shown as they stand: what is taken off is negative.
      discountGross: amount(-price.couponValue),
      portfolioPriceReductionGross: amount(-price.reductionValue),
      total: amount(price.totalPrice),
    },
  };
}

/** As the cart has shown them: options by their names, and all prints of one format and paper on one line. */
export function linesOf(
  order: StoredOrder,
  catalogue: Catalogue,
): readonly OrderHistoryItemRecord[] {
  const lines = new Map<string | number, OrderHistoryItemRecord>();
  for (const { id, productId, options, quantity } of order.cart.items) {
    const [product, price] = [catalogue.find(productId), order.price.itemPrices[id]];
    const isPrint = product?.tags.includes(ProductTag.PHOTO_PRODUCT);
    const names: Record<string, string> = {};
    for (const option of product?.options ?? []) {
      if (isPrint && option.id !== "paperType") continue;
      const value = option.values.find((value) => value.id === options[option.id]);
      if (value) names[option.name] = value.name;
    }
    const unitPrice = amount(price?.unitPrice ?? 0);
    const key = isPrint ? JSON.stringify([productId, names, unitPrice]) : id;
    const line = lines.get(key);
    lines.set(key, {
      id: line?.id ?? id,
      productId,
      options: names,
      quantity: (line?.quantity ?? 0) + quantity,
      unitPrice,
      productPrice: amount(Number(line?.productPrice ?? 0) + (price?.price ?? 0)),
    });
  }
  return [...lines.values()];
}
