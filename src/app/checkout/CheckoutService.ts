import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { CartService } from "../cart/CartService";
import { UploadService } from "../cart/upload/UploadService";
import { ConfirmService } from "../services/dialog/ConfirmService";
import {
  openAtPress,
  type PopupTriggers,
  popupTriggers,
  runPopup,
} from "../services/platform/popup";
import { ToasterService } from "../services/ToasterService";
import { usesExternalCheckout } from "../shared/header/checkoutSteps";
import { swapSalutation } from "../user/salutation";
import { UserService } from "../user/UserService";
import { downgradeInjectable } from "../utils/bridge/marks";
import { ScopedListenerList } from "../utils/bridge/ScopedListenerList";
import { escapeRegExp } from "../utils/escapeRegExp";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { CartMark } from "./CartMark";
import { ExternalCheckoutService } from "./external/ExternalCheckoutService";
import { getPaymentTriggers } from "./paymentTriggers";
import { StartedOrder } from "./StartedOrder";

export type AddressType = "shipping" | "billing";
export type TermsType = "termsOfUse" | "cancellationTerms";
export type ShopLocation = qem.checkout.ShopLocationRecord;
export type CheckoutOptions = {
  -readonly [Name in keyof qem.checkout.CheckoutOptionsRecord]: boolean;
};

export interface OrderHistory {
  readonly orderData: qem.checkout.OrderHistoryDetailsRecord;
  readonly itemData: readonly qem.checkout.OrderHistoryItemRecord[];
}

type Address = qem.user.UserAddress;

/** The state of the one checkout that runs, and the server's part in it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class CheckoutService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly cart = inject(CartService).getCart();
  private readonly users = inject(UserService);
  private readonly uploads = inject(UploadService);
  private readonly toaster = inject(ToasterService);
  private readonly confirms = inject(ConfirmService);
  private readonly externalCheckout = inject(ExternalCheckoutService);
  private readonly startedOrder = inject(StartedOrder);

  private selectedShipping: qem.cart.Shipping | null = null;
  private selectedPayment: qem.cart.Payment | null = null;
  private termsAccepted = false;
  private checkoutOptions?: CheckoutOptions;
  private orderId?: number;
  private popupFailure?: unknown;
  /** Those of the order, as the summary has shown them. */
  private shownAddresses = "";
  readonly termsPopupListener = new ScopedListenerList<TermsType>();

  /** The customer has pressed the order button. Good for one upload. */
  readonly orderRequested = new CartMark(this.cart);
  /** The cart has been uploaded and made an order of, which a payment may place at any time. */
  private readonly orderStarted = new CartMark(this.cart);
  /** The order may be paid or placed already: it must be finished, never uploaded or paid again. */
  readonly orderInDoubt = new CartMark(this.cart);
  /** The cart has become an order, so the finish page may empty it. */
  readonly orderPlaced = new CartMark(this.cart);

  private readonly shadowCartUrl = this.readCheckoutUrl("shadowCartUrl");
  readonly shadowCartTriggerRegexes = popupTriggers(
    escapeRegExp(this.readCheckoutUrl("shadowCartSuccessUrl")),
    escapeRegExp(this.readCheckoutUrl("shadowCartFailureUrl")),
  );
  readonly paymentTriggerRegexes = getPaymentTriggers(this.vrxApp);

  constructor() {
    this.users.logoutListeners.add(this.forgetCustomer, this);
  }

  private readCheckoutUrl(key: string): string {
    return this.vrxApp.getBrandingValue(["checkout", key], "");
  }

  private forgetCustomer(): void {
    this.selectedShipping = null;
    this.selectedPayment = null;
    this.termsAccepted = false;
    this.checkoutOptions = undefined;
    this.orderId = undefined;
    this.orderInDoubt.clear();
    this.startedOrder.forget();
    this.cart.setShipping(null);
    this.cart.setPayment(null);
    this.cart.clearCouponCodes();
  }

  async startCheckout(cart: qem.cart.Cart): Promise<void> {
    if (usesExternalCheckout(this.vrxApp)) await this.externalCheckout.startProcess(cart);
    else if (this.shadowCartUrl) await this.runShadowCartCheckout(cart);
    else await this.router.navigateByUrl("/checkout/shipping");
  }

  private async runShadowCartCheckout(cart: qem.cart.Cart): Promise<void> {
    if (!this.orderPlaced.holds()) {
      if (!(await this.isSold()) && !(await this.sellInPopup(cart))) return;
      // The number was that of an order in this shop, not in the partner's.
      this.orderId = undefined;
      this.orderPlaced.set();
    }
    await this.router.navigateByUrl("/checkout/finish");
  }

  /** The retailer's own page takes the order from the uploaded cart. Tells of a failure itself. */
  private async sellInPopup(cart: qem.cart.Cart): Promise<boolean> {
    let isUploading = false;
    try {
      const url = await this.users.addExternalUserHandleIdToUrl(this.shadowCartUrl);
      isUploading = true;
      await this.uploads.uploadCartWithDialog(cart);
      isUploading = false;
      this.orderStarted.set();
      await this.popupPromiseGenerator(url, this.shadowCartTriggerRegexes);
      return true;
    } catch (reason) {
      // The upload's dialog speaks for itself.
      if (isUploading) return false;
      if (await this.isSold()) return true;
      this.reportShadowCartFailure(reason);
      return false;
    }
  }

  /** The retailer's last page may be lost, but not the order. */
  private async isSold(): Promise<boolean> {
    if (!this.orderStarted.holds()) return false;
    const itemIds = qem.cart.cartService.getUploadedItemIds();
    return qem.checkout.checkoutService.isCartOrdered(itemIds).catch(() => false);
  }

  private reportShadowCartFailure(reason: unknown): void {
    this.showPopupFailure("app.cart.externalCheckout.failed", "app.cart.startCheckout");
    console.log(`external checkout failed: ${reason}`);
  }

  /** Names the button that tries again, and stays no longer than until then. */
  async showPopupFailure(key: string, buttonKey: string): Promise<void> {
    const text = nuvel.message(key, nuvel.message(buttonKey));
    this.popupFailure = await this.toaster.showFailureToast(text);
  }

  /** Rejects unless the popup has reached the page that means success. */
  async popupPromiseGenerator(url: string, triggerRegexes: PopupTriggers): Promise<void> {
    // A container shows messages of its own, which can't be taken back.
    if (this.popupFailure instanceof nuvel.ui.Toast) this.popupFailure.hide();
    const fillsWindow =
      this.vrxApp.device !== "desktop" ||
      this.vrxApp.getBrandingValue(["checkout", "open-fullscreen-popup"], false);
    const bounds = fillsWindow ? nuvel.Insets.NONE : new nuvel.Dimension(1000, 700);
    const end = await openAtPress(
      () => runPopup(url, triggerRegexes, bounds),
      () =>
        this.confirms.confirm(
          nuvel.message("app.checkout.popup.refused"),
          nuvel.message("app.externalCheckout.headerText"),
          nuvel.message("app.checkout.popup.open"),
        ),
    );
    if (end !== "success") throw new Error(`The popup has ended as "${end}"`);
  }

  loadPaymentUrl(): Promise<string> {
    return new Promise((resolve, reject) =>
      qem.checkout.checkoutService.loadPaymentUrl(resolve, reject),
    );
  }

  async openFormbasedPaymentPopup(): Promise<void> {
    const url = (await this.loadPaymentUrl()).replaceAll("&amp;", "&");
    await this.popupPromiseGenerator(url, this.paymentTriggerRegexes);
  }

  openDeferredPaymentPopup(paymentUrl: string): Promise<void> {
    return this.popupPromiseGenerator(paymentUrl, this.paymentTriggerRegexes);
  }

  getShippingMethods(): Promise<readonly qem.cart.Shipping[]> {
    return qem.cart.cartService.loadShippings(this.cart.getPriceCart());
  }

  getPaymentMethods(): Promise<readonly qem.cart.Payment[]> {
    return qem.cart.cartService.loadPayments(this.cart.getPriceCart());
  }

  async getShippingById(id: number | null): Promise<qem.cart.Shipping> {
    return findMethod(await this.getShippingMethods(), id, "shipping");
  }

  async getPaymentById(id: number | null): Promise<qem.cart.Payment> {
    return findMethod(await this.getPaymentMethods(), id, "payment");
  }

  getSelectedShipping(): qem.cart.Shipping | null {
    return this.selectedShipping;
  }

  getSelectedPayment(): qem.cart.Payment | null {
    return this.selectedPayment;
  }

  getSelectedShippingId(): number | null {
    return this.selectedShipping?.getId() ?? null;
  }

  getSelectedPaymentId(): number | null {
    return this.selectedPayment?.getId() ?? null;
  }

  /** The ways of paying depend on it, so that choice is to be made again. */
  setShippingMethod(shipping: qem.cart.Shipping): void {
    this.cart.setPayment(null);
    this.cart.setShipping(shipping);
    this.selectedShipping = shipping;
    this.selectedPayment = null;
  }

  setPaymentMethod(payment: qem.cart.Payment): void {
    this.cart.setPayment(payment);
    this.selectedPayment = payment;
  }

  /** As the server has it. Without an answer it is taken for granted: the next request will report the failure. */
  async isLoggedIn(): Promise<boolean> {
    const session = await this.users.openSession().catch(() => undefined);
    return session?.isAuthenticated() ?? true;
  }

  /**
   * A cart often waits for longer than the session lasts. The customer then logs in above the page, and the
   * request that was refused is made again.
   */
  private async withLogin<Answer>(
    request: (resolve: (answer: Answer) => void, reject: (reason: unknown) => void) => void,
  ): Promise<Answer> {
    try {
      return await new Promise<Answer>(request);
    } catch (reason) {
      if ((await this.isLoggedIn()) || !(await this.users.askUserToLogin())) throw reason;
      return new Promise<Answer>(request);
    }
  }

  isShippingShop(): boolean {
    return this.selectedShipping?.getName() === "SHOP";
  }

  getShopLocation(): Promise<ShopLocation | null> {
    return this.withLogin((resolve, reject) =>
      qem.checkout.checkoutService.loadShopLocation(resolve, reject),
    );
  }

  searchShopLocation(searchString: string): Promise<readonly ShopLocation[]> {
    return this.withLogin((resolve, reject) =>
      qem.checkout.checkoutService.searchShopLocation(searchString.trim(), resolve, reject),
    );
  }

  setShopLocation(locationId: string): Promise<ShopLocation> {
    return this.withLogin((resolve, reject) =>
      qem.checkout.checkoutService.setShopLocation(locationId, resolve, reject),
    );
  }

  addressesAreEqual(first: Address, second: Address): boolean {
    return first.getId() === second.getId();
  }

  async getAddress(addressType: AddressType): Promise<Address> {
    const service = qem.user.userAddressService;
    const address = await this.withLogin<Address>((resolve, reject) => {
      if (addressType === "shipping") service.loadUserShippingAddress(resolve, reject);
      else service.getUserBillingAddress(resolve, reject);
    });
    return this.fixSalutationValue(address, true);
  }

  /** Where the order goes, and its bill. */
  async loadOrderAddresses(): Promise<readonly [Address | ShopLocation | null, Address]> {
    const addresses = await Promise.all([
      this.isShippingShop() ? this.getShopLocation() : this.getAddress("shipping"),
      this.getAddress("billing"),
    ]);
    this.shownAddresses = JSON.stringify(addresses);
    return addresses;
  }

  /** They belong to the account: an order in another window, or a login there, may have changed them. */
  async haveAddressesChanged(): Promise<boolean> {
    const shown = this.shownAddresses;
    await this.loadOrderAddresses();
    return shown !== this.shownAddresses;
  }

  /** Saves a copy. Rejects with a text, or with the message of each refused field. */
  saveAddress(address: Address, type: AddressType): Promise<Address> {
    if (type !== "shipping" && type !== "billing") throw new Error("adress type must be defined");
    const service = qem.user.userAddressService;
    const copy = Object.assign(qem.user.UserAddress.fromObject(address.toObject()), {
      salutation: address.salutation,
    });
    this.fixSalutationValue(copy, false);
    return this.withLogin((resolve, reject) => {
      if (type === "shipping") service.saveUserAddress(copy, resolve, reject);
      else service.saveUserBillingAddress(copy, resolve, reject);
    });
  }

  fixSalutationValue(userAddress: Address, fromServer: boolean): Address {
    return swapSalutation(userAddress, fromServer);
  }

  removeDeviatingShipping(): Promise<Address> {
    return this.withLogin((resolve, reject) =>
      qem.user.userAddressService.setDeviatingShippingAddressActive(false, resolve, reject),
    );
  }

  /** Rejects when the chosen way of shipping doesn't reach the customer's country. */
  async checkCountries(): Promise<void> {
    await getSecurely(`qem/user/validateCountryUsage?shippingId=${this.getSelectedShippingId()}`);
  }

  submitCoupon(code: string): Promise<readonly qem.cart.RejectedCoupon[]> {
    return qem.cart.cartService.addCouponCode(code);
  }

  hasTermsAccepted(): boolean {
    return this.termsAccepted;
  }

  setTermsAccepted(accepted: boolean): boolean {
    this.termsAccepted = accepted;
    return accepted;
  }

  async loadCheckoutOptions(): Promise<CheckoutOptions> {
    this.checkoutOptions = await new Promise<CheckoutOptions>((resolve, reject) =>
      qem.checkout.checkoutService.loadCheckoutOptions(resolve, () =>
        reject(nuvel.message("app.checkout.checkoutOptions.loading.error")),
      ),
    );
    return this.checkoutOptions;
  }

  setCheckoutOptions(checkoutOptions: CheckoutOptions): void {
    this.checkoutOptions = checkoutOptions;
  }

  /** Options that never arrived are not saved: that would switch off all that the customer had chosen. */
  saveCheckoutOptions(): Promise<boolean> {
    const options = this.checkoutOptions;
    return new Promise((resolve, reject) => {
      if (!options) resolve(false);
      else qem.checkout.checkoutService.setCheckoutOptions(options, resolve, () => reject());
    });
  }

  /** Like `finishOrder`, rejects with a text when the server refuses. */
  async startOrder(): Promise<string | null> {
    const result = await qem.checkout.checkoutService.startOrder({
      itemIds: qem.cart.cartService.getUploadedItemIds(),
      shippingId: this.getSelectedShippingId(),
      paymentId: this.getSelectedPaymentId(),
    });
    const [id, key] = [orderIdOf(result), result.getKey()];
    if (id && key) this.startedOrder.remember({ id, key });
    this.orderStarted.set();
    return id;
  }

  async finishOrder(): Promise<string | null> {
    try {
      return orderIdOf(await qem.checkout.checkoutService.finishOrder());
    } catch (reason) {
      // A payment places the order by itself. Guests whose session is over could never finish it.
      const isRefused = typeof reason === "string";
      const id = isRefused ? null : await this.startedOrder.findPlaced().catch(() => null);
      if (!id) throw reason;
      return id;
    }
  }

  /** The cart is an order now, and the finish page may show it. */
  confirmOrder(id: string): void {
    this.setOrderId(Number.parseInt(id, 10));
    this.startedOrder.forget();
    this.orderInDoubt.clear();
    this.orderPlaced.set();
  }

  /** Whether a payment has placed the started order after all. Rejects when nobody can tell. */
  async isOrderPlaced(): Promise<boolean> {
    return (await this.startedOrder.findPlaced()) !== null;
  }

  isOrderPaid(): Promise<boolean> {
    return this.startedOrder.isPaid();
  }

  /** The page on which a customer goes on whose last order has been placed without a word. */
  async findWayPastOrder(): Promise<string | null> {
    const id = await this.startedOrder.findPlaced();
    if (!id) return null;
    if (this.orderStarted.holds()) {
      this.confirmOrder(id);
      return "/checkout/finish";
    }
    await this.startedOrder.tellPlaced(id);
    return "/checkout/cart";
  }

  setOrderId(newOrderId: number): void {
    this.orderId = newOrderId;
  }

  /** Null when a partner's shop has placed the order for an account of its own. */
  async getLatestOrderId(): Promise<number | string | null> {
    return this.orderId ?? qem.checkout.checkoutService.loadCartOrderNumber();
  }

  askUserToLogin(): Promise<boolean> {
    return this.users.askUserToLogin();
  }

  async getOrderHistoryInfo(orderId: number | string): Promise<OrderHistory> {
    return {
      orderData: await getSecurely(`qem/user/orderHistoryDetails/${orderId}`),
      itemData: await getSecurely(`qem/user/orderHistoryItems/${orderId}`),
    };
  }
}

function getSecurely<Answer>(path: string): Promise<Answer> {
  return qem.get<Answer>(qem.getSecureBaseUrl() + path);
}

function findMethod<Method extends { getId(): number }>(
  methods: readonly Method[],
  id: number | null,
  kind: string,
): Method {
  const method = methods.find((each) => each.getId() === id);
  if (!method) throw new Error(`Unable to find ${kind} by id ${id}`);
  return method;
}

function orderIdOf(result: qem.checkout.OrderResult): string | null {
  if (!result.isSuccessful()) throw result.getError();
  return result.getOrderId();
}
