import { inject } from "@angular/core";
import type { ActivatedRouteSnapshot } from "@angular/router";
import { CartItemService } from "../cart/CartItemService";
import { LoaderService } from "../services/LoaderService";
import { StartPageService } from "../services/routing/StartPageService";

/**
 * The older item that a wizard's URL means, if there is one, behind the loader. The customer is told when it
 * can't be loaded. Needs an injection context.
 */
export async function loadRouteItem(
  route: ActivatedRouteSnapshot,
): Promise<qem.cart.CompositionCartItem | undefined> {
  const [cartItems, loader] = [inject(CartItemService), inject(LoaderService)];
  const startPage = inject(StartPageService);
  loader.showLoader();
  try {
    return await cartItems.getLegacyCartItemForActivatedRoute(route);
  } catch (error) {
    console.warn("The wizard has no product to design:", error);
    startPage.reportFailedOpening(error);
    return undefined;
  } finally {
    loader.hideLoader();
  }
}
