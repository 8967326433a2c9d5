import { Injectable } from "@angular/core";

/** Leads cart items to their editors and back. */
@Injectable({ providedIn: "root" })
export class CartItemService {
  getCartItem(): qem.cart.CartItem | undefined {
    return undefined;
  }

  async getCartItemById(id: number): Promise<qem.cart.CartItem | undefined> {
    if (!(id > 0)) throw new Error("Can only find cart items with id > 0");
    return undefined;
  }
}
