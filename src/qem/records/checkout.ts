export interface ShippingRecord {
  readonly id: number;
  /** Ends the key of the message that describes the method. */
  readonly name: string;
  readonly title: string;
  readonly fee: number;
  /** Working days added to the products' own. */
  readonly deliveryPeriod: number;
}

/** The sample shop also shows a sign for each: `server/shop/drawings/paymentLogos.ts`. */
export interface PaymentRecord {
  readonly id: number;
  /** Ends the key of the message that describes the method, `app.checkout.payment.description.NAME`. */
  readonly name: string;
  readonly title: string;
  readonly fee: number;
  /** When the bank's page comes. BEFORE_UPLOAD isn't supported: such an order leads back to its summary. */
  readonly checkoutType: "NONE" | "BEFORE_UPLOAD" | "AFTER_UPLOAD" | "AFTER_FINISHING";
}

/** What the customer has seen and ordered. The server refuses when another window has changed its cart since. */
export interface OrderedCartRecord {
  readonly itemIds?: readonly number[];
  readonly shippingId?: number | null;
  readonly paymentId?: number | null;
}

export interface OrderResultRecord {
  readonly successful: boolean;
  /** Decimal digits without leading zeros. */
  readonly orderId: string | null;
  /** Whoever has the key may ask how far the order is, also without a session. */
  readonly key?: string;
  readonly error: string | null;
}

export interface OrderStateRecord {
  readonly paid: boolean;
  /** A payment places the order, too. */
  readonly placed: boolean;
}

export interface CheckoutOptionsRecord {
  readonly acceptNewsletters: boolean;
  readonly acceptPromotion: boolean;
  readonly imageEnhancement: boolean;
  readonly intoAlbum: boolean;
}

export interface ShopLocationRecord {
  readonly id: string;
  readonly summary: string;
}

/** Amounts are decimal texts; exactly "0" hides a row. */
export interface OrderHistoryDetailsRecord {
  readonly order: {
    readonly paymentUrl?: string;
    readonly productTotalGross: string;
    readonly shippingFeeGross: string;
    readonly paymentFeeGross: string;
    readonly baseFeeGross: string;
    readonly discountGross: string;
    readonly portfolioPriceReductionGross: string;
    readonly total: string;
  };
}

export interface OrderHistoryItemRecord {
  readonly id: number;
  readonly productId: number;
  /** Option name to value name, not ids. */
  readonly options: Readonly<Record<string, string>>;
  readonly quantity: number;
  readonly unitPrice: string;
  readonly productPrice: string;
}
