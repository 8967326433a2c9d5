import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { CartService } from "../cart/CartService";
import { UploadService } from "../cart/upload/UploadService";
import { ConfirmService } from "../services/dialog/ConfirmService";
import {
  dropPopup,
  openAtPress,
  type PopupEnd,
  type PopupTriggers,
  popupTriggers,
  preparePopup,
  runPopup,
} from "../services/platform/popup";
import { ToasterService } from "../services/ToasterService";
import { getCheckoutSteps, usesExternalCheckout } from "../shared/header/checkoutSteps";
import { swapSalutation } from "../user/salutation";
import { UserService } from "../user/UserService";
import { downgradeInjectable } from "../utils/bridge/marks";
import { ScopedListenerList } from "../utils/bridge/ScopedListenerList";
import { escapeRegExp } from "../utils/escapeRegExp";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { CartOrder, type Money } from "./CartOrder";
import { ExternalCheckoutService } from "./external/ExternalCheckoutService";
import { hideFailure, showFailure } from "./parts/failure";
import { getPaymentTriggers } from "./paymentTriggers";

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

/** Where the order goes, and its bill. */
type OrderAddresses = readonly [Address | ShopLocation | null, Address];

/** What the customer has typed on the addresses' page, for when they come back to it. */
export interface EnteredAddresses {
  /** What the server had then. When that has changed, it holds. */
  readonly stored: string;
  readonly billingAddress?: Address;
  readonly shippingAddress?: Address;
  readonly deviatingShipping: boolean;
}

/** What the summary has shown when the customer pressed the order button. */
export interface Agreement {
  /** Nothing where the shop shows no prices. */
  readonly total?: number;
  readonly addresses?: OrderAddresses;
  /** All of it, by which an order is known that was begun with the same. */
  readonly terms: string;
}

/** The state of the one checkout that runs, and the server's part in it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class CheckoutService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly carts = inject(CartService);
  private readonly cart = this.carts.getCart();
  private readonly users = inject(UserService);
  private readonly uploads = inject(UploadService);
  private readonly toaster = inject(ToasterService);
  private readonly confirms = inject(ConfirmService);
  private readonly externalCheckout = inject(ExternalCheckoutService);
  private readonly order = inject(CartOrder);

  private selectedShipping: qem.cart.Shipping | null = null;
  private selectedPayment: qem.cart.Payment | null = null;
  private termsAccepted = false;
  private checkoutOptions?: CheckoutOptions;
  private agreement?: Agreement;
  enteredAddresses?: EnteredAddresses;
  readonly termsPopupListener = new ScopedListenerList<TermsType>();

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
    this.termsAccepted = false;
    this.checkoutOptions = undefined;
    this.enteredAddresses = undefined;
    this.order.isLeft = true;
    this.selectedShipping = null;
    this.selectedPayment = null;
    this.cart.setShipping(null);
    this.cart.setPayment(null);
    this.cart.clearCouponCodes();
  }

  getCheckoutSteps(): readonly string[] {
    return getCheckoutSteps(this.vrxApp);
  }

  async startCheckout(cart: qem.cart.Cart): Promise<void> {
    if (usesExternalCheckout(this.vrxApp)) await this.externalCheckout.startProcess(cart);
    else if (this.shadowCartUrl) await this.runShadowCartCheckout(cart);
    else await this.router.navigateByUrl("/checkout/shipping");
  }

  private async runShadowCartCheckout(cart: qem.cart.Cart): Promise<void> {
    try {
      // The retailer's last page may have been lost, but not the order.
      if (!(await this.order.isSold()) && !(await this.sellInPopup(cart))) return;
      await this.router.navigateByUrl(await this.thank());
    } catch (reason) {
      // Without an answer nobody knows whether the partner has sold the cart. The next press asks again first.
      const isUnknown = qem.error.isNetworkFailure(reason);
      const key = isUnknown ? "app.checkout.order.inDoubt" : "app.cart.externalCheckout.failed";
      this.showPopupFailure(key, "app.cart.startCheckout");
      console.log(`external checkout failed: ${reason}`);
    }
  }

  /** The retailer's own page takes the order from the uploaded cart. Returns whether it did. */
  private async sellInPopup(cart: qem.cart.Cart): Promise<boolean> {
    const url = await this.users.addExternalUserHandleIdToUrl(this.shadowCartUrl);
    try {
      await this.uploads.uploadCartWithDialog(cart);
    } catch {
      // The upload's dialog speaks for itself.
      return false;
    }
    this.order.setUploaded();
    await this.popupPromiseGenerator(url, this.shadowCartTriggerRegexes).catch(async (reason) => {
      if (!(await this.order.isSold())) throw reason;
    });
    return true;
  }

  /** Names the button that tries again. */
  showPopupFailure(key: string, buttonKey: string): void {
    showFailure(this.toaster, nuvel.message(key, nuvel.message(buttonKey)));
  }

  /** Rejects unless the popup has reached the page that means success. */
  async popupPromiseGenerator(url: string, triggerRegexes: PopupTriggers): Promise<void> {
    const end = await this.runPopup(url, triggerRegexes);
    if (end !== "success") throw new Error(`The popup has ended as "${end}"`);
  }

  private runPopup(url: string, triggerRegexes: PopupTriggers): Promise<PopupEnd> {
    hideFailure();
    return openAtPress(
      () => runPopup(url, triggerRegexes, this.getPopupBounds()),
      () =>
        this.confirms.confirm(
          nuvel.message("app.checkout.popup.refused"),
          nuvel.message("app.externalCheckout.headerText"),
          nuvel.message("app.checkout.popup.open"),
        ),
    );
  }

  private getPopupBounds(): nuvel.Dimension | nuvel.Insets {
    const fillsWindow =
      this.vrxApp.device !== "desktop" ||
      this.vrxApp.getBrandingValue(["checkout", "open-fullscreen-popup"], false);
    return fillsWindow ? nuvel.Insets.NONE : new nuvel.Dimension(1000, 700);
  }

  /** Opens the payment's window with the press itself, and closes it unless `steps` lead to the bank. */
  async withPopupAtPress(steps: () => Promise<void>): Promise<void> {
    hideFailure();
    preparePopup(this.getPopupBounds());
    try {
      await steps();
    } finally {
      dropPopup();
    }
  }

  async loadPaymentUrl(): Promise<string> {
    try {
      return await this.withLogin((resolve, reject) =>
        qem.checkout.checkoutService.loadPaymentUrl(resolve, reject, this.order.id),
      );
    } catch (error) {
      // It belongs to another account. The next attempt makes another order.
      if (qem.error.isNotFound(error)) this.order.forget();
      throw error;
    }
  }

  /** Resolves with how the bank's window has ended. */
  async openFormbasedPaymentPopup(): Promise<Money> {
    const url = (await this.loadPaymentUrl()).replaceAll("&amp;", "&");
    // The customer may decline to open the window.
    const end = await this.runPopup(url, this.paymentTriggerRegexes).catch(() => "refused");
    if (end === "success") return "paid";
    return end === "closed" || end === "replaced" ? "perhaps" : "none";
  }

  /** Rejects unless the bank has said that the order is paid. */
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
    return !session || session.isAuthenticated();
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
      if (await this.isLoggedIn()) throw reason;
      // It would lie above the login.
      dropPopup();
      if (!(await this.users.askUserToLogin())) throw reason;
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

  loadOrderAddresses(): Promise<OrderAddresses> {
    return Promise.all([
      this.isShippingShop() ? this.getShopLocation() : this.getAddress("shipping"),
      this.getAddress("billing"),
    ]);
  }

  /** At the press of the order button. The upload page takes it, so that nothing else leads to an order. */
  agree(agreement: Omit<Agreement, "terms">): void {
    hideFailure();
    const methods = [this.getSelectedShippingId(), this.getSelectedPaymentId()];
    const terms = JSON.stringify([agreement, methods, this.cart.getCouponCodes()]);
    this.agreement = { ...agreement, terms };
  }

  takeAgreement(): Agreement | undefined {
    const { agreement } = this;
    this.agreement = undefined;
    return agreement;
  }

  /**
   * The page on which the customer looks again, after a word why, when they would get something else than they have
   * agreed to. Prices and products may change at any time, and the addresses belong to the account: another window may
   * have changed them, or a login there.
   */
  async findWayBack({ total, addresses }: Agreement): Promise<string | null> {
    const lookAgain = (key: string) => {
      showFailure(this.toaster, nuvel.message(key));
      return "/checkout/summary";
    };
    const [isValid, price, present] = await Promise.all([
      this.carts.validateCartItems().then((valid) => valid || this.tellOfWithdrawal()),
      qem.cart.cartService.loadCartPrice(this.cart.getPriceCart()),
      this.loadOrderAddresses(),
    ]);
    if (!isValid) return "/checkout/cart";
    if (JSON.stringify(present) !== JSON.stringify(addresses)) {
      return lookAgain("app.checkout.order.addressChanged");
    }
    if (total !== undefined && total !== price.totalPrice) {
      return lookAgain("app.checkout.order.priceChanged");
    }
    // A code that nobody could check yet would end the order after the upload. The summary says why it is refused.
    return price.getRejectedCoupons().length > 0 ? "/checkout/summary" : null;
  }

  /** At once: by the next answer the customer may have left the page, or another request have failed. */
  tellOfWithdrawal(): false {
    showFailure(
      this.toaster,
      nuvel.message("app.cart.item.productNotAvailable", this.carts.withdrawn),
    );
    return false;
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
  startOrder({ total, terms }: Partial<Agreement> = {}): Promise<string | null> {
    const ordered = {
      itemIds: qem.cart.cartService.getUploadedItemIds(),
      shippingId: this.getSelectedShippingId(),
      paymentId: this.getSelectedPaymentId(),
      total,
    };
    return this.withLogin((resolve, reject) =>
      this.order.start(ordered, terms).then(resolve, reject),
    );
  }

  finishOrder(): Promise<string | null> {
    return this.withLogin((resolve, reject) => this.order.finish().then(resolve, reject));
  }

  /** The cart may have changed since, and only the customer knows what the bank has done. */
  confirmUnpaid(): Promise<boolean> {
    const question = nuvel.message("app.checkout.order.mayBePaid", this.order.id);
    const answer = nuvel.message("app.checkout.order.mayBePaid.goOn");
    return this.confirms.confirm(question, undefined, answer).catch(() => false);
  }

  /** The order is placed. Returns the page that says so, or the cart's where that wouldn't be all. */
  async thank(): Promise<string> {
    this.order.place();
    if (this.cart.isEmpty() && !this.order.isLeft) return "/checkout/finish";
    await this.confirms.alert(nuvel.message("app.checkout.order.placed"));
    return "/checkout/cart";
  }

  /** Null when a partner's shop has placed the order for an account of its own. */
  async getLatestOrderId(): Promise<number | string | null> {
    const order = this.order.thank();
    if (order?.id) {
      // The page asks how it is paid, whatever was chosen since.
      this.selectedPayment = order.payment;
      return Number.parseInt(order.id, 10);
    }
    const { checkoutService } = qem.checkout;
    return checkoutService.loadCartOrderNumber(order?.itemIds ?? [], order?.key ?? "");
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
