import { Injectable, inject } from "@angular/core";
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  Router,
  type RouterStateSnapshot,
  type UrlTree,
} from "@angular/router";
import { CartService } from "../cart/CartService";
import { UpdateService } from "../update/UpdateService";
import { UserService } from "../user/UserService";
import { CartOrder } from "./CartOrder";
import { CheckoutService } from "./CheckoutService";

/** Opens a page of the checkout only after those before it, and leads to the first one that is missing. */
@Injectable({ providedIn: "root" })
export class CheckoutGuard implements CanActivate {
  private readonly cart = inject(CartService).getCart();
  private readonly users = inject(UserService);
  private readonly checkout = inject(CheckoutService);
  private readonly order = inject(CartOrder);
  private readonly updates = inject(UpdateService);
  private readonly router = inject(Router);

  async canActivate(
    route: Pick<ActivatedRouteSnapshot, "url">,
    { url }: Pick<RouterStateSnapshot, "url">,
  ): Promise<true | UrlTree> {
    const detour = this.findDetour(route.url.map(({ path }) => path).join("/"));
    if (!detour) return true;
    if (detour === "/user/login") this.users.setTargetUrl(url, true);
    return this.router.parseUrl(detour);
  }

  private findDetour(path: string): string | undefined {
    const { checkout, order } = this;
    const isOneOf = (...pages: string[]) => pages.some((page) => path.includes(page));

    // That page empties the cart, and needs no login: a partner's shop sells to visitors, too.
    if (isOneOf("finish")) {
      const isAll = this.cart.isEmpty() || order.isSame();
      return order.stage === "placed" && isAll ? undefined : "/checkout/cart";
    }
    if (this.cart.isEmpty() || !this.updates.isUpToDate()) return "/checkout/cart";
    if (isOneOf("redirect") && !(order.stage === "uploaded" && order.isSame())) {
      return "/checkout/cart";
    }

    if (!this.users.getSessionStatus()) return "/user/login";

    if (isOneOf("payment", "address", "summary", "upload") && !checkout.getSelectedShipping()) {
      return "/checkout/shipping";
    }
    if (isOneOf("address", "summary", "upload") && !checkout.getSelectedPayment()) {
      return "/checkout/payment";
    }
    return undefined;
  }
}
