import type { CartService } from "../../cart/CartService";
import type { ProductService } from "../../catalogue/ProductService";
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import type { ToasterService } from "../../services/ToasterService";
import { usesExternalCheckout } from "../../shared/header/checkoutSteps";
import type { UpdateService } from "../../update/UpdateService";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { CheckoutService } from "../CheckoutService";
import { hideFailure, showFailure } from "../parts/failure";

/** The cart's page: what is in it, what it costs, and the way to the checkout. */
@component({ templateUrl: "Cart.ng.html" })
@inject(
  "$scope",
  "$element",
  "CartService",
  "CheckoutService",
  "DeviceStatusService",
  "ProductService",
  "ToasterService",
  "UpdateService",
  "WorkflowService",
  "vrxApp",
)
export class Cart {
  readonly showPaymentInfo = this.vrxApp.getBrandingValue(["checkout", "showPaymentInfo"], true);
  readonly showPriceInfo = this.vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
  /** A code is entered on the summary, which partners' shops have in their own way. */
  readonly hasCouponEntry =
    this.vrxApp.getBrandingValue(["isAvailable", "showCoupon"], true) &&
    !usesExternalCheckout(this.vrxApp) &&
    !this.vrxApp.getBrandingValue(["checkout", "shadowCartUrl"], "");
  cartProducts: qem.cart.GroupedCartItem[] = [];
  totalCartPrice = "";
  showOfflineWarning = false;
  /** A second press would start a second upload. */
  isStarting = false;
  private cartValidated = false;
  private isDestroyed = false;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly carts: CartService,
    readonly checkout: CheckoutService,
    private readonly deviceStatus: DeviceStatusService,
    private readonly products: ProductService,
    private readonly toaster: ToasterService,
    private readonly updates: UpdateService,
    private readonly workflow: WorkflowService,
    readonly vrxApp: VistrelXApp,
  ) {}

  $onInit(): void {
    this.products.setActiveCategory(null);
    this.products.setActiveNavPage(null);
    this.carts.removeCartPrice();
    this.carts.cartChangedListeners.add(this.showCart, this, this.scope);
    // Nothing is ordered from an outdated catalogue.
    this.updates.forceIncrementalUpdate = true;
    this.updates.checkForUpdate().catch((error) => console.warn("No update check:", error));
  }

  $onDestroy(): void {
    this.isDestroyed = true;
  }

  private showCart(): void {
    this.cartProducts = this.carts.getCartProducts();
    this.updateCartTotalPrice();
    this.scope.$applyAsync();
  }

  updateCartTotalPrice(): void {
    this.totalCartPrice = this.carts.getCartTotalPrice();
  }

  showStartPage(): void {
    this.workflow.goToStartPage();
  }

  async startCheckout(): Promise<void> {
    if (!this.deviceStatus.getDeviceOnline()) {
      this.showOfflineWarning = true;
      this.element.find("main")[0].scrollTo({ top: 0 });
      return;
    }
    if (!this.updates.isUpToDate()) {
      // Offers the update, or says why there is none.
      this.updates.checkForUpdate(true).catch((error) => console.warn("No update check:", error));
      return;
    }
    if (this.isStarting) return;
    this.isStarting = true;
    hideFailure();
    try {
      const cart = this.carts.getCart();
      const isValid = await this.validate();
      if (!isValid || cart.isEmpty() || this.isDestroyed) return;
      // A partner's checkout may lead back to this page, and products be withdrawn until the next press.
      this.cartValidated = false;
      await this.checkout.startCheckout(cart);
    } finally {
      this.isStarting = false;
    }
  }

  private async validate(): Promise<boolean> {
    const items = this.carts.getCart().getItems();
    const unchecked = items.filter((item) => item.hasUntoldProblems);
    if (unchecked.length > 0) {
      for (const item of unchecked) item.hasUntoldProblems = false;
      this.tell("app.cart.item.unchecked");
      return false;
    }
    for (const item of items) {
      const option = item.findOptionWithLostValue();
      if (!option) continue;
      this.tell("app.cart.item.optionNotAvailable", item.getProductName(), option.getName());
      return false;
    }
    if (this.cartValidated) return true;
    try {
      const isValid = await this.carts.validateCartItems();
      this.cartValidated = true;
      if (!isValid) this.tell("app.cart.item.productNotAvailable");
      return isValid;
    } catch (error) {
      console.error("The cart could not be checked:", error);
      this.tell("app.user.error.serverNotAvalailable");
      return false;
    }
  }

  private tell(key: string, ...args: string[]): void {
    showFailure(this.toaster, nuvel.message(key, ...args));
  }
}
