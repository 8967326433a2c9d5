import { register } from "@/nuvel/core/registry";
import type { PaymentRecord, ShippingRecord } from "../records/checkout";

/** One of the ways that the customer chooses from in the checkout. */
abstract class Method<Record extends ShippingRecord | PaymentRecord> {
  readonly id: number;
  readonly name: string;
  readonly title: string;

  constructor(protected readonly record: Record) {
    this.id = record.id;
    this.name = record.name;
    this.title = record.title;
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

  toObject(): Record {
    return this.record;
  }
}

/** A way in which the order reaches the customer; the one named "SHOP" is a pick-up in a shop. */
export class Shipping extends Method<ShippingRecord> {
  static {
    register(this, "qem.cart.Shipping");
  }

  static fromObject(record: ShippingRecord): Shipping {
    return new Shipping(record);
  }

  /** Working days added to the products' own. */
  getDeliveryPeriod(): number {
    return this.record.deliveryPeriod;
  }
}

/** A way in which the customer pays. */
export class Payment extends Method<PaymentRecord> {
  static {
    register(this, "qem.cart.Payment");
  }

  static fromObject(record: PaymentRecord): Payment {
    return new Payment(record);
  }

  /** At which moment of the checkout the payment page opens. */
  getCheckoutType(): PaymentRecord["checkoutType"] {
    return this.record.checkoutType;
  }
}
