import { inject } from "@angular/core";
import type { ActivatedRouteSnapshot } from "@angular/router";
import { CartItemService } from "../cartItem/CartItemService";
import { LoaderService } from "../common/services/LoaderService";

/** The older item that a wizard's address means, if there is one, behind the loader. Needs an injection context. */
export async function loadRouteItem(
  route: ActivatedRouteSnapshot,
): Promise<qem.cart.CompositionCartItem | undefined> {
  const [cartItems, loader] = [inject(CartItemService), inject(LoaderService)];
  loader.showLoader();
  try {
    return await cartItems.getLegacyCartItemForActivatedRoute(route);
  } catch (error) {
    console.warn("The wizard has no product to design:", error);
    return undefined;
  } finally {
    loader.hideLoader();
  }
}
