import type { DeliveryPeriodRecord } from "./catalogue";
import type { OptionChoice } from "./values";

/** Every kind of cart item; further members belong to the kind and are kept as they are. */
export interface CartItemRecord {
  readonly id: number;
  readonly productId: number;
  readonly groupId?: number;
  readonly quantity: number;
  readonly options: OptionChoice;
  readonly [member: string]: unknown;
}

export interface PriceCartItemRecord {
  readonly id: number;
  readonly productId: number;
  readonly quantity: number;
  readonly options: OptionChoice;
}

export interface PriceCartRecord {
  readonly items: readonly PriceCartItemRecord[];
  readonly options: Readonly<Record<string, unknown>>;
  readonly couponCodes: readonly string[];
  readonly shipping: { readonly id: number } | null;
  readonly payment: { readonly id: number } | null;
}

export interface CartItemPriceRecord {
  readonly price: number;
  readonly unitPrice: number | null;
  readonly originalPrice: number | null;
  readonly promotion: boolean;
  readonly reductionInPercent: number;
}

export interface RejectedCouponRecord {
  readonly couponCode: string;
  readonly message: string;
}

export interface CartPriceRecord {
  readonly totalPrice: number;
  readonly price: number;
  readonly baseFee: number;
  readonly shippingFee: number;
  readonly paymentFee: number;
  /** By the ids of the posted items. */
  readonly itemPrices: Readonly<Record<string, CartItemPriceRecord>>;
  readonly productPrices: Readonly<Record<string, number>>;
  readonly netTotalPrice: number;
  readonly netPrice: number;
  readonly couponValue: number;
  readonly totalTax: number;
  /** Rates in percent. */
  readonly taxComponents: readonly { readonly rate: number; readonly amount: number }[];
  readonly reductionValue: number;
  readonly deliveryPeriod: DeliveryPeriodRecord | null;
  readonly rejectedCoupons: readonly RejectedCouponRecord[];
}

export interface ReservationStatusRecord {
  readonly error: boolean;
  /** Pictures that the server still fetches. */
  readonly pending: number;
}
