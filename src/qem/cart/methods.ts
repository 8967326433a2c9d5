import { register } from "@/nuvel/core/registry";
import type { PaymentRecord, ShippingRecord } from "../records/checkout";

/** A way in which the order reaches the customer. */
export class Shipping {
  static {
    register(this, "qem.cart.Shipping");
  }

  readonly id: number;
  readonly name: string;
  readonly title: string;

  constructor(private readonly record: ShippingRecord) {
    this.id = record.id;
    this.name = record.name;
    this.title = record.title;
  }

  static fromObject(record: ShippingRecord): Shipping {
    return new Shipping(record);
  }

  getId(): number {
    return this.id;
  }

  /** "SHOP" for a pick-up in a shop. */
  getName(): string {
    return this.name;
  }

  getFee(): number {
    return this.record.fee;
  }

  /** Working days added to the products' own. */
  getDeliveryPeriod(): number {
    return this.record.deliveryPeriod;
  }

  toObject(): ShippingRecord {
    return this.record;
  }
}

/** A way in which the customer pays. */
export class Payment {
  static {
    register(this, "qem.cart.Payment");
  }

  readonly id: number;
  readonly name: string;
  readonly title: string;

  constructor(private readonly record: PaymentRecord) {
    this.id = record.id;
    this.name = record.name;
    this.title = record.title;
  }

  static fromObject(record: PaymentRecord): Payment {
    return new Payment(record);
  }

  getId(): number {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getFee(): number {
    return this.record.fee;
  }

  /** At which moment of the checkout the payment page opens. */
  getCheckoutType(): PaymentRecord["checkoutType"] {
    return this.record.checkoutType;
  }

  toObject(): PaymentRecord {
    return this.record;
  }
}
