import { register } from "@/nuvel/core/registry";

/** Wishes about the whole cart, which go to the server with the order. */
export class CartOptions {
  static {
    register(this, "qem.cart.CartOptions");
  }

  constructor(private readonly values: Readonly<Record<string, unknown>> = {}) {}

  static fromObject(record: Readonly<Record<string, unknown>>): CartOptions {
    return new CartOptions(record);
  }

  toObject(): Readonly<Record<string, unknown>> {
    return this.values;
  }
}
