import type {
  CartItemPriceRecord,
  CartPriceRecord,
  PriceCartItemRecord,
  PriceCartRecord,
  RejectedCouponRecord,
} from "../../src/qem/records/cart";
import type { Catalogue } from "../shop/Catalogue";
import { coupons, payments, shippings, taxRate } from "../shop/checkout";

const cents = (amount: number) => Math.round(amount * 100) / 100;

/** The share of the price that a coupon takes off; customers may write its code as they like. */
const shareOf = (couponCode: string) => coupons[couponCode.trim().toUpperCase()];

/** Why the shop doesn't take a coupon; null when it does. */
export function rejectionOf(couponCode: string): RejectedCouponRecord | null {
  if (shareOf(couponCode) !== undefined) return null;
  return { couponCode, message: `Le code «\u00a0${couponCode}\u00a0» n’est pas valable.` };
}

export function priceItem(catalogue: Catalogue, item: PriceCartItemRecord): CartItemPriceRecord {
  const { price, unitPrice, originalPrice } = catalogue.priceOf(item);
  return {
    price,
    unitPrice,
    originalPrice,
    promotion: originalPrice !== null,
    reductionInPercent: originalPrice === null ? 0 : 100 * (1 - price / originalPrice),
  };
}

/** Items that the shop no longer knows have no price and add nothing to the total. */
export function priceCart(catalogue: Catalogue, cart: PriceCartRecord): CartPriceRecord {
  const known = cart.items.filter(({ productId }) => catalogue.find(productId));
  const itemPrices: Record<string, CartItemPriceRecord> = {};
  const productPrices: Record<string, number> = {};
  let price = 0;
  for (const item of known) {
    const itemPrice = priceItem(catalogue, item);
    price = cents(price + itemPrice.price);
    itemPrices[item.id] = itemPrice;
    productPrices[item.productId] = cents((productPrices[item.productId] ?? 0) + itemPrice.price);
  }

  const rejectedCoupons = cart.couponCodes.map(rejectionOf).filter((rejection) => !!rejection);
  // Only the best of several coupons counts.
  const share = Math.max(0, ...cart.couponCodes.map((code) => shareOf(code) ?? 0));
  const couponValue = cents(price * share);

  const shipping = shippings.find(({ id }) => id === cart.shipping?.id);
  const shippingFee = known.length > 0 ? (shipping?.fee ?? 0) : 0;
  const paymentFee = payments.find(({ id }) => id === cart.payment?.id)?.fee ?? 0;
  const totalPrice = cents(price - couponValue + shippingFee + paymentFee);
  const totalTax = cents(totalPrice - totalPrice / (1 + taxRate / 100));
  const periods = known.map(({ productId }) => catalogue.get(productId).deliveryPeriod);
  const days = (bound: "minimum" | "maximum") =>
    Math.max(0, ...periods.map((period) => period[bound])) + (shipping?.deliveryPeriod ?? 0);

  return {
    totalPrice,
    price,
    baseFee: 0,
    shippingFee,
    paymentFee,
    itemPrices,
    productPrices,
    netTotalPrice: cents(totalPrice - totalTax),
    netPrice: cents(price / (1 + taxRate / 100)),
    couponValue,
    totalTax,
    taxComponents: [{ rate: taxRate, amount: totalTax }],
    reductionValue: 0,
    deliveryPeriod: { minimum: days("minimum"), maximum: days("maximum") },
    rejectedCoupons,
  };
}
