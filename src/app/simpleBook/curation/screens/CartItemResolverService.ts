/*
 * Fetches the cart item for a route before its screen opens.
 */
import { Injectable, inject } from "@angular/core";
import type { ActivatedRouteSnapshot, Resolve } from "@angular/router";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { CartItemService } from "../../../cart/CartItemService";

@Injectable({ providedIn: "root" })
export class CartItemResolverService implements Resolve<CompositionCartItem> {
  private readonly cartItems = inject(CartItemService);

  /**
   * The router waits for this promise; if it is rejected, the navigation fails and the screen
   * doesn't open.
   */
  resolve(route: ActivatedRouteSnapshot): Promise<CompositionCartItem> {
    return this.cartItems.getCartItemForActivatedRoute(route);
  }
}
