import { register } from "@/nuvel/core/registry";
import { get, type OnFailure, type OnSuccess, post } from "../core/ajax";
import { paths } from "../core/paths";
import { NotFoundError } from "../core/server-errors";
import type {
  CheckoutOptionsRecord,
  OrderedCartRecord,
  OrderResultRecord,
  OrderStateRecord,
  ShopLocationRecord,
} from "../records/checkout";

/** How the server took an order. */
export class OrderResult {
  static {
    register(this, "qem.checkout.OrderResult");
  }

  constructor(private readonly record: OrderResultRecord) {}

  isSuccessful(): boolean {
    return this.record.successful;
  }

  getOrderId(): string | null {
    return this.record.orderId;
  }

  getKey(): string | null {
    return this.record.key ?? null;
  }

  /** The server's reason for a refusal, in the user's language. */
  getError(): string | null {
    return this.record.error;
  }
}

/** Turns the cart on the server into an order. */
export class CheckoutService {
  static {
    register(this, "qem.checkout.CheckoutService");
  }

  /** After everything is uploaded. */
  startOrder(cart: OrderedCartRecord = {}): Promise<OrderResult> {
    return sendOrder(paths.checkout.startOrder, cart);
  }

  /**
   * After the payment, where there is one. Without an id it is the order of the server's cart, of which another window
   * of the shop may have made one of its own meanwhile.
   */
  finishOrder(orderId?: string | null): Promise<OrderResult> {
    return sendOrder(paths.checkout.finishOrder, orderId ? { orderId } : {});
  }

  /** Needs the key with which the order was started, but no session. Null for an order that the server doesn't know. */
  async loadOrderState(orderId: string, key: string): Promise<OrderStateRecord | null> {
    try {
      return await get(paths.checkout.orderState(orderId, key));
    } catch (error) {
      // A bare 404 may come from a proxy that doesn't reach the server.
      if (error instanceof NotFoundError) return null;
      throw error;
    }
  }

  /** Loads the URL on which the started order is paid. */
  loadPaymentUrl(
    onSuccess: OnSuccess<string>,
    onFailure?: OnFailure,
    orderId?: string | null,
  ): void {
    const map = ({ url }: { readonly url: string }) => url;
    answer(get(paths.checkout.paymentUrl(orderId ?? ""), { map }), onSuccess, onFailure);
  }

  /** Loads the number of the user's latest order. */
  loadOrderNumber(onSuccess: OnSuccess<string>, onFailure?: OnFailure): void {
    const map = ({ orderNumber }: { readonly orderNumber: string }) => orderNumber;
    answer(get(paths.checkout.orderNumber, { map }), onSuccess, onFailure);
  }

  /**
   * The number of the order that a cart with these items has become; null when that order isn't the user's. By now the
   * session may be another, or its cart that of another window: the client id tells whose cart it was.
   */
  async loadCartOrderNumber(itemIds: readonly number[], clientId: string): Promise<string | null> {
    const answer = await get<{ readonly orderNumber: string | null }>(
      paths.checkout.cartOrderNumber(itemIds, clientId),
    );
    return answer.orderNumber;
  }

  /** Whether a cart with these items has become an order. Needs no login. */
  async isCartOrdered(itemIds: readonly number[], clientId: string): Promise<boolean> {
    const { ordered } = await get<{ readonly ordered: boolean }>(
      paths.checkout.cartOrdered(itemIds, clientId),
    );
    return ordered;
  }

  loadCheckoutOptions(onSuccess: OnSuccess<CheckoutOptionsRecord>, onFailure?: OnFailure): void {
    answer(get<CheckoutOptionsRecord>(paths.checkout.options), onSuccess, onFailure);
  }

  setCheckoutOptions(
    options: CheckoutOptionsRecord,
    onSuccess: OnSuccess<boolean>,
    onFailure?: OnFailure,
  ): void {
    answer(post<boolean>(paths.checkout.options, options), onSuccess, onFailure);
  }

  /** The shop in which the customer collects the order; null before one is chosen. */
  loadShopLocation(onSuccess: OnSuccess<ShopLocationRecord | null>, onFailure?: OnFailure): void {
    answer(get<ShopLocationRecord | null>(paths.checkout.shopLocation), onSuccess, onFailure);
  }

  searchShopLocation(
    text: string,
    onSuccess: OnSuccess<readonly ShopLocationRecord[]>,
    onFailure?: OnFailure,
  ): void {
    answer(
      get<readonly ShopLocationRecord[]>(paths.checkout.shopLocations(text)),
      onSuccess,
      onFailure,
    );
  }

  setShopLocation(
    id: string,
    onSuccess: OnSuccess<ShopLocationRecord>,
    onFailure?: OnFailure,
  ): void {
    answer(post<ShopLocationRecord>(paths.checkout.shopLocation, { id }), onSuccess, onFailure);
  }
}

function sendOrder(path: string, body: unknown): Promise<OrderResult> {
  return post(path, body, { map: (record: OrderResultRecord) => new OrderResult(record) });
}

/** A failure that nobody takes reaches the global handler. */
function answer<T>(request: Promise<T>, onSuccess: OnSuccess<T>, onFailure?: OnFailure): void {
  request.done(onSuccess, onFailure);
}

export const checkoutService = new CheckoutService();
