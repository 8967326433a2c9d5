import { Injectable, inject } from "@angular/core";
import { type ActivatedRouteSnapshot, type CanActivate, Router } from "@angular/router";
import { StartPageService } from "../services/routing/StartPageService";
import { CartItemService } from "./CartItemService";

/** An editor's URL that names an item which the cart doesn't hold leads to the start page, unless it also names a project. */
@Injectable({ providedIn: "root" })
export class CartItemIdValidationGuard implements CanActivate {
  private readonly cartItems = inject(CartItemService);
  private readonly startPage = inject(StartPageService);
  private readonly router = inject(Router);

  async canActivate({ paramMap }: Pick<ActivatedRouteSnapshot, "paramMap">): Promise<boolean> {
    const id = paramMap.get("cartItemId");
    if (!(Number(id) > 0) || paramMap.has("projectId")) return true;
    const navigation = this.router.currentNavigation()?.id;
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

  navigateToStartPage(): void {
    this.startPage.navigateToStartPage();
  }
}
