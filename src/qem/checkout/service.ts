import { register } from "@/nuvel/core/registry";
import { get, type OnFailure, type OnSuccess, post } from "../core/ajax";
import { paths } from "../core/paths";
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

  /** The later requests name the order: another window of the shop may start one of its own meanwhile. */
  private orderId = "";

  /** After everything is uploaded. */
  async startOrder(cart: OrderedCartRecord = {}): Promise<OrderResult> {
    const result = await sendOrder(paths.checkout.startOrder, cart);
    this.orderId = result.getOrderId() ?? this.orderId;
    return result;
  }

  /** After the payment, where there is one. */
  finishOrder(): Promise<OrderResult> {
    return sendOrder(paths.checkout.finishOrder, { orderId: this.orderId });
  }

  /** Needs the key with which the order was started, but no session. */
  loadOrderState(orderId: string, key: string): Promise<OrderStateRecord> {
    return get(paths.checkout.orderState(orderId, key));
  }

  /** Loads the URL on which the started order is paid. */
  loadPaymentUrl(onSuccess: OnSuccess<string>, onFailure?: OnFailure): void {
    const map = ({ url }: { readonly url: string }) => url;
    answer(get(paths.checkout.paymentUrl(this.orderId), { map }), onSuccess, onFailure);
  }

  /** Loads the number of the user's latest order. */
  loadOrderNumber(onSuccess: OnSuccess<string>, onFailure?: OnFailure): void {
    const map = ({ orderNumber }: { readonly orderNumber: string }) => orderNumber;
    answer(get(paths.checkout.orderNumber, { map }), onSuccess, onFailure);
  }

  /** The number of the order that the server's cart has become; null when that order isn't the user's. */
  async loadCartOrderNumber(): Promise<string | null> {
    const answer = await get<{ readonly orderNumber: string | null }>(
      paths.checkout.cartOrderNumber,
    );
    return answer.orderNumber;
  }

  /** Whether the server's cart, if it still holds these items alone, has become an order. Needs no login. */
  async isCartOrdered(itemIds: readonly number[]): Promise<boolean> {
    const { ordered } = await get<{ readonly ordered: boolean }>(
      paths.checkout.cartOrdered(itemIds),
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
