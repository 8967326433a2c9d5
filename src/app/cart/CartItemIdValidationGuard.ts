import { Injectable, inject } from "@angular/core";
import { type ActivatedRouteSnapshot, type CanActivate, Router } from "@angular/router";
import { StartPageService } from "../services/routing/StartPageService";
import { CartItemService } from "./CartItemService";
import { OpenDesigns } from "./OpenDesigns";

/**
 * An editor's URL that names an item which the cart doesn't hold leads to the start page. Who comes back to a design that
 * is also a saved project gets that: a reload empties the cart.
 */
@Injectable({ providedIn: "root" })
export class CartItemIdValidationGuard implements CanActivate {
  private readonly cartItems = inject(CartItemService);
  private readonly startPage = inject(StartPageService);
  private readonly router = inject(Router);
  private readonly designs = inject(OpenDesigns);

  async canActivate({ paramMap }: Pick<ActivatedRouteSnapshot, "paramMap">): Promise<boolean> {
    const id = paramMap.get("cartItemId");
    if (!(Number(id) > 0)) return true;
    const navigation = this.router.currentNavigation()?.id;
    if (this.isReturn() && this.designs.findProject()) return true;
    try {
      if (await this.cartItems.getCartItemById(Number(id))) return true;
      console.warn(`Invalid cartItemId=${id}. No cartItem with this ID is found in cart.`);
    } catch (error) {
      console.warn(`Invalid cartItemId=${id}`, error);
    }
    // The user may have gone elsewhere while the item was looked for.
    if (this.router.currentNavigation()?.id === navigation) this.navigateToStartPage();
    return false;
  }

  /** The browser shows the editor's entry already. On the way to a new one it still shows the screen before. */
  private isReturn(): boolean {
    const navigation = this.router.currentNavigation();
    return navigation?.trigger === "popstate" || navigation?.previousNavigation === null;
  }

  navigateToStartPage(): void {
    this.startPage.navigateToStartPage();
  }
}
