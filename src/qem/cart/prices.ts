import { RuntimeException } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { fromObjectMap } from "@/nuvel/core/values";
import type { CartItemPriceRecord, CartPriceRecord, RejectedCouponRecord } from "../core/paths";
import { DeliveryPeriod } from "../portfolio/quantity";

/** What the server asks for one item. */
export class CartItemPrice {
  static {
    register(this, "qem.cart.CartItemPrice");
  }

  constructor(private readonly record: CartItemPriceRecord) {}

  static fromObject(record: CartItemPriceRecord): CartItemPrice {
    return new CartItemPrice(record);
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

  static fromObject(record: CartPriceRecord): CartPrice {
    return new CartPrice(
      Number(record.totalPrice),
      Number(record.price),
      Number(record.baseFee),
      Number(record.shippingFee),
      Number(record.paymentFee),
      fromObjectMap(record.itemPrices, CartItemPrice),
      Object.fromEntries(
        Object.entries(record.productPrices).map(([id, price]) => [id, Number(price)]),
      ),
      Number(record.netTotalPrice),
      Number(record.netPrice),
      Number(record.couponValue),
      Number(record.totalTax),
      record.taxComponents.map(TaxComponent.fromObject),
      Number(record.reductionValue),
      DeliveryPeriod.fromObject(record.deliveryPeriod),
      record.rejectedCoupons.map(RejectedCoupon.fromObject),
    );
  }

  /** By the id that the item had when the cart was priced. */
  getItemPrice(id: number): CartItemPrice | undefined {
    return this.itemPrices[id];
  }

  getRejectedCoupons(): readonly RejectedCoupon[] {
    return this.rejectedCoupons;
  }
}
