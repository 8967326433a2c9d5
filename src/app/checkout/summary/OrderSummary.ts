import type { Router } from "@angular/router";
import type { CartService } from "../../cart/CartService";
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import type { LoaderService } from "../../services/LoaderService";
import { stepBack } from "../../services/routing/stepBack";
import { formatPrice } from "../../shared/filters/formatPrice";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { CheckoutService, OrderAddresses, ShopLocation } from "../CheckoutService";
import type { CartTable } from "../cart/CartTable";
import { whenOnline } from "../parts/whenOnline";

/** The last look at the order, with the server's prices, and the button that places it. */
@component({ templateUrl: "OrderSummary.ng.html" })
@inject(
  "$scope",
  "CartService",
  "CheckoutService",
  "DeviceStatusService",
  "LoaderService",
  "Router",
  "vrxApp",
)
export class OrderSummary {
  readonly cart = this.carts.getCart();
  readonly deliveryPeriod = this.cart.getDeliveryPeriod();
  readonly showPriceInfo = this.vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
  readonly showOptions = Boolean(this.vrxApp.getBrandingValue(["checkout", "showCheckoutOptions"]));
  cartProducts: qem.cart.GroupedCartItem[] = [];
  cartPrice?: qem.cart.CartPrice;
  cartTable?: CartTable | null;
  shipping?: qem.cart.Shipping;
  payment?: qem.cart.Payment;
  shippingAddress?: qem.user.UserAddress | ShopLocation | null;
  billingAddress?: qem.user.UserAddress;
  deviatingBilling = true;
  priceFailed = false;
  detailsFailed = false;
  private addresses?: OrderAddresses;
  private isOrdering = false;
  private isLoadingPrice = false;
  private isDestroyed = false;

  constructor(
    scope: angular.IScope,
    private readonly carts: CartService,
    private readonly checkout: CheckoutService,
    private readonly deviceStatus: DeviceStatusService,
    private readonly loader: LoaderService,
    private readonly router: Router,
    private readonly vrxApp: VistrelXApp,
  ) {
    checkout.setTermsAccepted(false);
    whenOnline(deviceStatus, scope, () => Promise.all([this.loadPrice(), this.loadDetails()]));
  }

  $onDestroy(): void {
    this.isDestroyed = true;
    if (this.isLoadingPrice) this.loader.hideLoader();
  }

  get termsAccepted(): boolean {
    return this.checkout.hasTermsAccepted();
  }

  set termsAccepted(accepted: boolean) {
    this.checkout.setTermsAccepted(accepted);
  }

  get deviceOnline(): boolean {
    return this.deviceStatus.getDeviceOnline();
  }

  /** Nobody orders without having seen the amount, and where the order goes. */
  get canOrder(): boolean {
    const isPriced = this.cartPrice !== undefined || !this.showPriceInfo;
    const isShown = isPriced && this.billingAddress !== undefined;
    const isBusy = this.isOrdering || this.cartTable?.isCheckingCoupon;
    return this.termsAccepted && this.deviceOnline && isShown && !isBusy;
  }

  get orderLabel(): string {
    return this.showPriceInfo && this.cartPrice
      ? nuvel.message("app.checkout.order.button", formatPrice(this.cartPrice.totalPrice).trim())
      : nuvel.message("app.checkout.order.hiddenPrice.button");
  }

  async loadPrice(): Promise<void> {
    this.priceFailed = false;
    this.isLoadingPrice = true;
    this.loader.showLoader(nuvel.message("app.checkout.summary.loadingCartPrice"));
    let isValid = true;
    try {
      // What was withdrawn meanwhile would count as free.
      [this.cartPrice, isValid] = await Promise.all([
        this.carts.loadOnlinePrices(),
        this.carts.validateCartItems().then((valid) => valid || this.checkout.tellOfWithdrawal()),
      ]);
    } catch (error) {
      console.error("The price of the cart could not be loaded:", error);
      this.priceFailed = this.showPriceInfo;
    }
    this.isLoadingPrice = false;
    if (this.isDestroyed) return;
    this.loader.hideLoader();
    this.cartProducts = this.carts.getCartProducts();
    if (!isValid || this.cartProducts.length === 0) this.router.navigateByUrl("/checkout/cart");
  }

  async loadDetails(): Promise<void> {
    const { checkout } = this;
    this.detailsFailed = false;
    const loadShipping = async () => {
      this.shipping = await checkout.getShippingById(checkout.getSelectedShippingId());
    };
    const loadPayment = async () => {
      this.payment = await checkout.getPaymentById(checkout.getSelectedPaymentId());
    };
    try {
      await Promise.all([this.loadAddresses(), loadShipping(), loadPayment()]);
    } catch (error) {
      console.error("The details of the order could not be loaded:", error);
      this.detailsFailed = true;
    }
  }

  private async loadAddresses(): Promise<void> {
    const { checkout } = this;
    this.addresses = await checkout.loadOrderAddresses();
    const [shipping, billing] = this.addresses;
    // The choice of the shop was lost with the session.
    if (!shipping) this.editAddress();
    this.shippingAddress = shipping;
    this.billingAddress = billing;
    this.deviatingBilling = !(
      shipping instanceof qem.user.UserAddress && checkout.addressesAreEqual(shipping, billing)
    );
  }

  setTermsAccepted(accepted: boolean): boolean {
    return this.checkout.setTermsAccepted(accepted);
  }

  getCartTotalPrice(): string {
    return this.carts.getCartTotalPrice();
  }

  async checkoutContinue(): Promise<void> {
    if (!this.canOrder) return;
    this.isOrdering = true;
    if (!(await this.checkout.isLoggedIn())) {
      // By way of the login.
      this.isOrdering = false;
      this.editAddress();
      return;
    }
    const isSaved = await this.checkout.saveCheckoutOptions().catch(() => false);
    if (!isSaved) console.warn(nuvel.message("app.checkout.checkoutOptions.setting.error"));
    if (this.isDestroyed) return;
    this.checkout.agree(this.cartPrice?.totalPrice, this.addresses);
    try {
      await this.router.navigateByUrl("/checkout/upload");
    } finally {
      // Where a guard has led elsewhere, the customer looks at the order again first.
      this.checkout.takeAgreement();
      this.isOrdering = false;
    }
  }

  checkoutBack(): void {
    this.editAddress();
  }

  editShipping(): void {
    this.router.navigateByUrl("/checkout/shipping");
  }

  editPayment(): void {
    this.router.navigateByUrl("/checkout/payment");
  }

  editAddress(): void {
    const url = "/checkout/address";
    stepBack(url, () => this.router.navigateByUrl(url));
  }
}
