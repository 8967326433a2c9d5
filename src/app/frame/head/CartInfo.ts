import type { CartService } from "../../cart/CartService";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** The button that leads to the cart and tells what is in it. */
@component({ templateUrl: "CartInfo.ng.html" })
@inject("$scope", "vrxApp", "CartService", "WorkflowService")
export class CartInfo {
  readonly showPriceInfo = this.vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
  /** What is in a cart of the retailer's own isn't known here. */
  readonly isExternal = Boolean(this.workflow.externalCartUrl);
  quantity = 0;
  /** The style sheet makes room for them. */
  digits = 0;
  price = "";

  constructor(
    private readonly scope: angular.IScope,
    readonly vrxApp: Pick<VistrelXApp, "device" | "platform" | "getBrandingValue">,
    private readonly carts: Pick<CartService, "cartChangedListeners">,
    private readonly workflow: Pick<WorkflowService, "externalCartUrl" | "gotoCart" | "isInCart">,
  ) {}

  $postLink(): void {
    this.carts.cartChangedListeners.add(this.showCart, this, this.scope);
  }

  goToCart(): void {
    if (!this.isInCart()) this.workflow.gotoCart();
  }

  isInCart(): boolean {
    return this.workflow.isInCart();
  }

  private showCart(cart: qem.cart.Cart): void {
    this.quantity = cart.getTotalQuantity();
    this.digits = String(this.quantity).length;
    this.price = nuvel.formatter.formatPrice(cart.getPriceCart().getPrice());
    this.scope.$applyAsync();
  }
}
