import { Injectable, inject } from "@angular/core";
import type { ActivatedRouteSnapshot, CanActivate } from "@angular/router";
import { StartPageService } from "../services/routing/StartPageService";
import { CartItemService } from "./CartItemService";

/** An editor's URL that names an item which the cart doesn't hold leads to the start page. */
@Injectable({ providedIn: "root" })
export class CartItemIdValidationGuard implements CanActivate {
  private readonly cartItems = inject(CartItemService);
  private readonly startPage = inject(StartPageService);

  async canActivate({ paramMap }: Pick<ActivatedRouteSnapshot, "paramMap">): Promise<boolean> {
    const id = paramMap.get("cartItemId");
    if (!(Number(id) > 0)) return true;
    try {
      if (await this.cartItems.getCartItemById(Number(id))) return true;
      console.warn(`Invalid cartItemId=${id}. No cartItem with this ID is found in cart.`);
    } catch (error) {
      console.warn(`Invalid cartItemId=${id}`, error);
    }
    this.navigateToStartPage();
    return false;
  }

  navigateToStartPage(): void {
    this.startPage.navigateToStartPage();
  }
}
