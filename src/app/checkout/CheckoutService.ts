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
import { CartOrder } from "./CartOrder";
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
export type OrderAddresses = readonly [Address | ShopLocation | null, Address];

/** What the checkout's pages share: the customer's choices, and the requests that order and pay. */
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
  readonly externalCheckout = inject(ExternalCheckoutService);
  private readonly order = inject(CartOrder);

  private termsAccepted = false;
  private checkoutOptions?: CheckoutOptions;
  /** The account as it was when they were changed on the summary: its own form changes some of them, too. */
  private optionsOwner?: qem.user.User;
  private agreement?: string;
  /** Retailers count orders by their own thank-you page, so it opens once for each. */
  thankedOrderId?: number | string;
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
    if (this.order.stage === "placed") this.order.forget();
    this.externalCheckout.handedOver = new Map();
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
      const way = (await this.findWayPastOrder()) ?? (await this.sellInPopup(cart));
      if (way) await this.router.navigateByUrl(way);
    } catch (reason) {
      // Without an answer nobody knows whether the partner has sold the cart. The next press asks again first.
      const isUnknown = qem.error.isNetworkFailure(reason);
      const key = isUnknown ? "app.checkout.order.inDoubt" : "app.cart.externalCheckout.failed";
      this.showPopupFailure(key, "app.cart.startCheckout");
      console.log(`external checkout failed: ${reason}`);
    }
  }

  /** The retailer's own page takes the order from the uploaded cart. Returns the page that follows. */
  private async sellInPopup(cart: qem.cart.Cart): Promise<string | null> {
    const { order } = this;
    const url = await this.users.addExternalUserHandleIdToUrl(this.shadowCartUrl);
    try {
      await this.uploads.uploadCartWithDialog(cart);
    } catch {
      // The upload's dialog speaks for itself.
      return null;
    }
    // The cart is known by its session, which may have ended since.
    await this.users.openSession();
    order.setUploaded();
    try {
      await this.popupPromiseGenerator(url, this.shadowCartTriggerRegexes);
      order.place();
    } catch (reason) {
      await order.settle();
      if (order.stage !== "placed") throw reason;
    }
    return this.thank();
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
      // It belongs to another account.
      if (qem.error.isNotFound(error)) this.order.agreement = undefined;
      throw error;
    }
  }

  /** Rejects unless the bank has said that the order is paid. */
  async openFormbasedPaymentPopup(): Promise<void> {
    const url = (await this.loadPaymentUrl()).replaceAll("&amp;", "&");
    const end = await this.runPopup(url, this.paymentTriggerRegexes);
    if (end === "success") this.order.stage = "paid";
    else {
      // A customer who closes the window may have paid before.
      if (end !== "failure") this.order.stage = "mayBePaid";
      throw new Error(`The payment has ended as "${end}"`);
    }
  }

  /** Likewise. */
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
    return this.cart.getShipping();
  }

  getSelectedPayment(): qem.cart.Payment | null {
    return this.cart.getPayment();
  }

  getSelectedShippingId(): number | null {
    return this.getSelectedShipping()?.getId() ?? null;
  }

  getSelectedPaymentId(): number | null {
    return this.getSelectedPayment()?.getId() ?? null;
  }

  /** The ways of paying depend on it, so that choice is to be made again. */
  setShippingMethod(shipping: qem.cart.Shipping): void {
    this.cart.setPayment(null);
    this.cart.setShipping(shipping);
  }

  setPaymentMethod(payment: qem.cart.Payment): void {
    this.cart.setPayment(payment);
  }

  /** Without an answer it is taken for granted: the next request will report the failure. */
  isLoggedIn(): Promise<boolean> {
    return this.users.isStillLoggedIn().catch(() => true);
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
    return this.getSelectedShipping()?.getName() === "SHOP";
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
      else this.loadBillingAddress().then(resolve, reject);
    });
    return this.fixSalutationValue(address, true);
  }

  /** Rejects while another window has logged somebody else in. Pages load both addresses, but should tell it once. */
  private async loadBillingAddress(): Promise<Address> {
    const address = await new Promise<Address>((resolve, reject) =>
      qem.user.userAddressService.getUserBillingAddress(resolve, reject),
    );
    const isOwn = address.id === this.users.user.address.id || (await this.users.isStillLoggedIn());
    if (!isOwn) throw nuvel.message("app.user.otherAccount");
    return address;
  }

  loadOrderAddresses(): Promise<OrderAddresses> {
    return Promise.all([
      this.isShippingShop() ? this.getShopLocation() : this.getAddress("shipping"),
      this.getAddress("billing"),
    ]);
  }

  /** At the press of the order button. The upload page takes it, so that nothing else leads to an order. */
  agree(total?: number, addresses?: OrderAddresses): void {
    hideFailure();
    this.agreement = this.describeAgreement(total, addresses);
  }

  takeAgreement(): string | undefined {
    const { agreement } = this;
    this.agreement = undefined;
    return agreement;
  }

  private describeAgreement(total?: number, addresses?: OrderAddresses): string {
    const methods = [this.getSelectedShippingId(), this.getSelectedPaymentId()];
    // Where the summary shows no prices, nobody has agreed to one.
    const isShown = this.vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
    return JSON.stringify([isShown ? total : undefined, addresses, methods]);
  }

  /**
   * The page on which the customer looks again, after a word why, when they would get something else than they have
   * agreed to: prices, products and addresses may change at any time, also in another window.
   */
  async findWayBack(agreement: string): Promise<string | null> {
    const [isValid, price, addresses] = await Promise.all([
      this.carts.validateCartItems().then((valid) => valid || this.tellOfWithdrawal()),
      qem.cart.cartService.loadCartPrice(this.cart.getPriceCart()),
      this.loadOrderAddresses(),
    ]);
    if (!isValid) return "/checkout/cart";
    // A code that nobody could check yet would end the order after the upload. The summary says why it is refused.
    if (price.getRejectedCoupons().length > 0) return "/checkout/summary";
    if (this.describeAgreement(price.totalPrice, addresses) === agreement) return null;
    showFailure(this.toaster, nuvel.message("app.checkout.order.changed"));
    return "/checkout/summary";
  }

  /** At once: by the next answer the customer may have left the page, or another request have failed. */
  tellOfWithdrawal(): false {
    showFailure(this.toaster, nuvel.message("app.cart.item.productNotAvailable"));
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
    return new Promise((resolve, reject) => {
      if (type === "shipping") service.saveUserAddress(copy, resolve, reject);
      else service.saveUserBillingAddress(copy, resolve, reject);
    });
  }

  fixSalutationValue(userAddress: Address, fromServer: boolean): Address {
    return swapSalutation(userAddress, fromServer);
  }

  removeDeviatingShipping(): Promise<Address> {
    return new Promise((resolve, reject) =>
      qem.user.userAddressService.setDeviatingShippingAddressActive(false, resolve, reject),
    );
  }

  /** Rejects when the chosen way of shipping doesn't reach the customer's country. */
  async checkCountries(): Promise<void> {
    await getSecurely(qem.core.paths.checkout.validateCountryUsage(this.getSelectedShippingId()));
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

  /** What was changed on the summary holds until it is ordered, unless somebody logs in or the account changes. */
  async loadCheckoutOptions(): Promise<CheckoutOptions> {
    if (this.checkoutOptions && this.optionsOwner === this.users.user) return this.checkoutOptions;
    this.checkoutOptions = await new Promise<CheckoutOptions>((resolve, reject) =>
      qem.checkout.checkoutService.loadCheckoutOptions(resolve, () =>
        reject(nuvel.message("app.checkout.checkoutOptions.loading.error")),
      ),
    );
    return this.checkoutOptions;
  }

  setCheckoutOptions(checkoutOptions: CheckoutOptions): void {
    this.checkoutOptions = checkoutOptions;
    this.optionsOwner = this.users.user;
  }

  /** Options that never arrived are not saved: that would switch off all that the customer had chosen. */
  saveCheckoutOptions(): Promise<boolean> {
    const options = this.checkoutOptions;
    this.optionsOwner = undefined;
    return new Promise((resolve, reject) => {
      if (!options) resolve(false);
      else qem.checkout.checkoutService.setCheckoutOptions(options, resolve, () => reject());
    });
  }

  /** An uploaded cart stays one order. Like `finishOrder`, rejects with a text when the server refuses. */
  async startOrder(agreement?: string): Promise<string | null> {
    if (this.order.isSame(agreement)) return this.order.id;
    const ordered = {
      itemIds: qem.cart.cartService.getUploadedItemIds(),
      shippingId: this.getSelectedShippingId(),
      paymentId: this.getSelectedPaymentId(),
    };
    return this.withLogin((resolve, reject) =>
      this.order.start(ordered, agreement).then(resolve, reject),
    );
  }

  finishOrder(): Promise<string | null> {
    return this.withLogin((resolve, reject) => this.order.finish().then(resolve, reject));
  }

  /** Where the customer goes on in place of ordering once more what has become an order meanwhile. */
  async findWayPastOrder(agreement?: string): Promise<string | null> {
    const { order } = this;
    // The thank-you page has emptied the cart since.
    if (order.stage === "placed" && !order.isSame()) return null;
    await order.settle();
    if (order.stage === "paid") {
      await this.finishOrder().catch((reason) => {
        // A refusal must not stop an order of something else, or of somebody else.
        if (order.isSame(agreement) || typeof reason !== "string") throw reason;
      });
    }
    if (order.stage === "placed") return this.thank(agreement);
    const isAnother = order.stage === "mayBePaid" && !order.isSame(agreement);
    return isAnother && !(await this.confirmUnpaid()) ? "/checkout/summary" : null;
  }

  /** Only the customer knows what the bank has done. */
  private confirmUnpaid(): Promise<boolean> {
    const question = nuvel.message("app.checkout.order.mayBePaid", this.order.id);
    const answer = nuvel.message("app.checkout.order.mayBePaid.goOn");
    return this.confirms.confirm(question, undefined, answer).catch(() => false);
  }

  /** The order is placed. Returns the page that says so, or the cart's where that wouldn't be all that was wanted. */
  private async thank(agreement?: string): Promise<string> {
    const { order } = this;
    if (order.isSame(agreement)) return "/checkout/finish";
    this.carts.clearCart(order.items);
    order.forget();
    await this.confirms.alert(nuvel.message("app.checkout.order.placed"));
    return "/checkout/cart";
  }

  setOrderId(newOrderId: number): void {
    this.order.place(String(newOrderId));
  }

  /** Null when a partner's shop has placed the order for an account of its own. */
  async getLatestOrderId(): Promise<number | string | null> {
    const { id, key } = this.order;
    if (id) return Number.parseInt(id, 10);
    const itemIds = qem.cart.cartService.getUploadedItemIds();
    const { checkoutService } = qem.checkout;
    try {
      return await checkoutService.loadCartOrderNumber(itemIds, key ?? "");
    } catch (error) {
      if (!qem.error.isNotFound(error)) throw error;
      // At least the customer's latest order is known to every server.
      return new Promise((resolve, reject) => checkoutService.loadOrderNumber(resolve, reject));
    }
  }

  askUserToLogin(): Promise<boolean> {
    return this.users.askUserToLogin();
  }

  /** Details without a password serve one order, as their form says: the browser's next user must not find them. */
  logOutGuest(): Promise<true> {
    return this.users.logout(false);
  }

  async getOrderHistoryInfo(orderId: number | string): Promise<OrderHistory> {
    return {
      orderData: await getSecurely(qem.core.paths.checkout.orderHistoryDetails(orderId)),
      itemData: await getSecurely(qem.core.paths.checkout.orderHistoryItems(orderId)),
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
