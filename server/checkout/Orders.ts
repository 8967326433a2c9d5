import { randomUUID } from "node:crypto";
import { isDeepStrictEqual } from "node:util";
import type { CartPriceRecord } from "../../src/qem/records/cart";
import { ProductTag } from "../../src/qem/records/catalogue";
import type {
  OrderHistoryDetailsRecord,
  OrderHistoryItemRecord,
} from "../../src/qem/records/checkout";
import { type Carts, priceCartOf, type StoredCart } from "../cart/Carts";
import { priceCart } from "../cart/priceCart";
import { Failure, notFound } from "../http/Failure";
import type { Catalogue } from "../shop/Catalogue";
import { payments } from "../shop/checkout";
import type { Records } from "../storage/Records";

export interface StoredOrder {
  readonly id: string;
  /** Opens the payment page without a login: in containers it runs in another browser. */
  readonly key: string;
  readonly clientId: string;
  readonly userId: string;
  readonly cart: StoredCart;
  readonly price: CartPriceRecord;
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
    if (!order) throw notFound(`La commande ${id} n'existe pas.`);
    return order;
  }

  /** Orders of other customers don't exist for this one. */
  getOf(userId: string, id: string): StoredOrder {
    const order = this.records.get(id);
    if (!order || order.userId !== userId) throw notFound(`La commande ${id} n'existe pas.`);
    return order;
  }

  /** What was started and given up is no order to the customer. */
  latest(userId: string): StoredOrder | undefined {
    const own = [...this.records.values()].filter(
      (order) => order.userId === userId && order.finished !== null,
    );
    return own.reduce<StoredOrder | undefined>(
      (last, order) => (!last || Number(order.id) > Number(last.id) ? order : last),
      undefined,
    );
  }

  isFinished(id: string | null): boolean {
    return id !== null && (this.records.get(id)?.finished ?? null) !== null;
  }

  /** Starting the same cart again, as after a failed payment, keeps the order's number. */
  async start(clientId: string, userId: string): Promise<StoredOrder> {
    const cart = this.carts.get(clientId);
    const started = cart.orderId === null ? undefined : this.get(cart.orderId);
    const known = isOrderOf(started, cart, userId) ? started : undefined;
    if (known && known.finished !== null) return await this.#confirm(known);
    if (cart.items.length === 0) throw new Failure(409, "EMPTY_CART", "Le panier est vide.");
    const gone = cart.items.find((item) => !this.catalogue.isOrderable(item));
    if (gone) {
      const name = this.catalogue.find(gone.productId)?.name ?? `Le produit ${gone.productId}`;
      throw new Failure(409, "NOT_ORDERABLE", `« ${name} » n'est plus proposé ainsi.`);
    }
    const id = known?.id ?? this.#nextNumber();
    const price = priceCart(this.catalogue, priceCartOf(cart));
    const order: StoredOrder = {
      id,
      key: known?.key ?? randomUUID(),
      clientId,
      userId,
      cart,
      price,
      // A cart that costs something else by now has to be paid anew.
      paid: known?.price.totalPrice === price.totalPrice && known.paid,
      finished: null,
    };
    await this.records.put(id, order);
    await this.carts.change(clientId, () => ({ orderId: id }));
    return order;
  }

  /** May come again when its answer was lost. */
  async finish(clientId: string, userId: string): Promise<StoredOrder> {
    const cart = this.carts.get(clientId);
    const order = cart.orderId === null ? undefined : this.records.get(cart.orderId);
    if (!order || !isOrderOf(order, cart, userId)) {
      throw new Failure(409, "NO_ORDER", "Aucune commande n'a été commencée.");
    }
    if (order.finished !== null) return await this.#confirm(order);
    if (checkoutType(order) === "AFTER_UPLOAD" && !order.paid) {
      throw new Failure(409, "NOT_PAID", "La commande n'est pas encore payée.");
    }
    const finished = { ...order, finished: Date.now() };
    await this.records.put(order.id, finished);
    return finished;
  }

  async pay(id: string): Promise<void> {
    await this.records.put(id, { ...this.get(id), paid: true });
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

/** A finished order stands for its cart only as long as nothing in that has changed. */
function isOrderOf(order: StoredOrder | undefined, cart: StoredCart, userId: string): boolean {
  if (order?.userId !== userId) return false;
  return order.finished === null || isDeepStrictEqual(priceCartOf(order.cart), priceCartOf(cart));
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

/** Options by their names, as they were shown to the customer. Prints that would read alike share a line. */
export function linesOf(
  order: StoredOrder,
  catalogue: Catalogue,
): readonly OrderHistoryItemRecord[] {
  const lines = new Map<string | number, OrderHistoryItemRecord>();
  for (const { id, productId, options, quantity } of order.cart.items) {
    const [product, price] = [catalogue.find(productId), order.price.itemPrices[id]];
    const names: Record<string, string> = {};
    for (const option of product?.options ?? []) {
      const value = option.values.find((value) => value.id === options[option.id]);
      if (value) names[option.name] = value.name;
    }
    const unitPrice = amount(price?.unitPrice ?? 0);
    const isPrint = product?.tags.includes(ProductTag.PHOTO_PRODUCT);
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
