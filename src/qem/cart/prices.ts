import { RuntimeException } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { fromObjectMap } from "@/nuvel/core/values";
import { sumPrices } from "../core/price";
import { DeliveryPeriod } from "../portfolio/quantity";
import type { CartItemPriceRecord, CartPriceRecord, RejectedCouponRecord } from "../records/cart";

/** What the server asks for one item. */
export class CartItemPrice {
  static {
    register(this, "qem.cart.CartItemPrice");
  }

  constructor(private readonly record: CartItemPriceRecord) {}

  static fromObject(record: CartItemPriceRecord): CartItemPrice {
    return new CartItemPrice(record);
  }

  /** One price for several items, whose pieces count as alike. */
  static sum(prices: readonly [CartItemPrice, ...CartItemPrice[]]): CartItemPrice {
    if (prices.length === 1) return prices[0];
    const price = sumPrices(prices.map((each) => each.getPrice()));
    const fullPrice = sumPrices(prices.map((each) => each.getOriginalPrice() ?? each.getPrice()));
    return new CartItemPrice({
      price,
      unitPrice: prices[0].getUnitPrice(),
      originalPrice: fullPrice > price ? fullPrice : null,
      promotion: prices.some((each) => each.isPromotion()),
      reductionInPercent: fullPrice > price ? 100 * (1 - price / fullPrice) : 0,
    });
  }

  /** Of the whole quantity. */
  getPrice(): number {
    return this.record.price;
  }

  /** Null where one piece has no price of its own. */
  getUnitPrice(): number | null {
    return this.record.unitPrice;
  }

  /** Before a reduction; null without one. */
  getOriginalPrice(): number | null {
    return this.record.originalPrice;
  }

  isPromotion(): boolean {
    return this.record.promotion;
  }

  getReductionInPercent(): number {
    return this.record.reductionInPercent;
  }
}

export class TaxComponent {
  static {
    register(this, "qem.cart.TaxComponent");
  }

  constructor(
    /** Percent. */
    readonly rate: number,
    readonly amount: number,
  ) {}

  static fromObject({ rate, amount }: CartPriceRecord["taxComponents"][number]): TaxComponent {
    return new TaxComponent(rate, amount);
  }
}

/** A coupon that the shop doesn't take, with the server's reason. */
export class RejectedCoupon {
  static {
    register(this, "qem.cart.RejectedCoupon");
  }

  constructor(
    private readonly couponCode: string,
    private readonly message: string,
  ) {}

  static fromObject({ couponCode, message }: RejectedCouponRecord): RejectedCoupon {
    return new RejectedCoupon(couponCode, message);
  }

  getCouponCode(): string {
    return this.couponCode;
  }

  getMessage(): string {
    return this.message;
  }
}

/** Ends an order whose coupon the shop doesn't take. */
export class CouponRejectedError extends RuntimeException {
  static {
    register(this, "qem.cart.CouponRejectedError");
  }
}

/** What the server asks for a whole cart. */
export class CartPrice {
  static {
    register(this, "qem.cart.CartPrice");
  }

  constructor(
    /** What the customer pays. */
    readonly totalPrice: number,
    /** Of the items. */
    readonly price: number,
    readonly baseFee: number,
    readonly shippingFee: number,
    readonly paymentFee: number,
    readonly itemPrices: Readonly<Record<string, CartItemPrice>>,
    readonly productPrices: Readonly<Record<string, number>>,
    readonly netTotalPrice: number,
    readonly netPrice: number,
    readonly couponValue: number,
    readonly totalTax: number,
    readonly taxComponents: readonly TaxComponent[],
    readonly reductionValue: number,
    readonly deliveryPeriod: DeliveryPeriod,
    readonly rejectedCoupons: readonly RejectedCoupon[],
  ) {}

  /**
   * The server may price prints apart that stand in one row of the cart. Given the item ids of the rows, each row
   * has one price, under the id of its first item.
   */
  static fromObject(record: CartPriceRecord, rows?: readonly (readonly number[])[]): CartPrice {
    const itemPrices = fromObjectMap(record.itemPrices, CartItemPrice);
    return new CartPrice(
      Number(record.totalPrice),
      Number(record.price),
      Number(record.baseFee),
      Number(record.shippingFee),
      Number(record.paymentFee),
      rows ? sumUpRows(itemPrices, rows) : itemPrices,
      Object.fromEntries(
        Object.entries(record.productPrices).map(([id, price]) => [id, Number(price)]),
      ),
      Number(record.netTotalPrice),
      Number(record.netPrice),
      Number(record.couponValue),
      Number(record.totalTax),
      record.taxComponents.map(TaxComponent.fromObject),
      Number(record.reductionValue),
      DeliveryPeriod.fromObject(record.deliveryPeriod ?? { minimum: 0, maximum: 0 }),
      record.rejectedCoupons.map(RejectedCoupon.fromObject),
    );
  }

  /** By the id that the item, or the first one of its row, had when the cart was priced. */
  getItemPrice(id: number): CartItemPrice | undefined {
    return this.itemPrices[id];
  }

  getRejectedCoupons(): readonly RejectedCoupon[] {
    return this.rejectedCoupons;
  }
}

function sumUpRows(
  prices: Readonly<Record<string, CartItemPrice>>,
  rows: readonly (readonly number[])[],
): Record<string, CartItemPrice> {
  const rowPrices: Record<string, CartItemPrice> = {};
  for (const ids of rows) {
    const [first, ...others] = ids.flatMap((id) => prices[id] ?? []);
    if (first) rowPrices[ids[0]!] = CartItemPrice.sum([first, ...others]);
  }
  return rowPrices;
}
