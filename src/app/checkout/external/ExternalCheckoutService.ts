import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { CartService } from "../../cart/CartService";
import { UploadService } from "../../cart/upload/UploadService";
import { ErrorService } from "../../services/error/ErrorService";
import { popupTriggers, runPopup } from "../../services/platform/popup";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { UserService } from "../../user/UserService";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { escapeRegExp } from "../../utils/escapeRegExp";
import { addUrlParameter } from "../../utils/urlParameter";
import { openExternalLink } from "../../vrx/externalLink";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { CartOrder } from "../CartOrder";
import { hideFailure, showFailure } from "../parts/failure";

const SUCCESS_TRIGGER_BRANDING_PARAMETER = "externalCheckoutSuccessTrigger";
const FAILURE_TRIGGER_BRANDING_PARAMETER = "externalCheckoutFailureTrigger";
const TOASTER_FAILURE_MESSAGE = "app.cart.externalCheckout.failed";
const CONTINUE_BUTTON_TEXT = "app.externalCheckout.checkout";
const CHECKOUT_SOFT_URL = "/checkout/redirect";

/** Hands the cart over to the retailer's own shop, which takes the order. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class ExternalCheckoutService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly carts = inject(CartService);
  private readonly users = inject(UserService);
  private readonly uploads = inject(UploadService);
  private readonly workflow = inject(WorkflowService);
  private readonly errors = inject(ErrorService);
  private readonly toaster = inject(ToasterService);
  private readonly order = inject(CartOrder);

  readonly checkoutTrigger = popupTriggers(
    this.getTrigger(SUCCESS_TRIGGER_BRANDING_PARAMETER),
    this.getTrigger(FAILURE_TRIGGER_BRANDING_PARAMETER),
  );
  /** What the shop has, which may end without an order: nobody hears of it. */
  handedOver: CartOrder["items"] = new Map();
  private postponePostPageUrl = "";
  private hasSuccessfullyCalledBackend = false;
  private isStoringCart = false;

  /** Matches the URLs with a parameter of that value. Without a value it would match the shop's first page. */
  private getTrigger(key: string): string {
    const value = this.vrxApp.getBrandingValue(["checkout", key], "");
    return value ? `.*=${escapeRegExp(value)}.*` : "";
  }

  async startProcess(cart: qem.cart.Cart): Promise<void> {
    await this.updateVeltSsoSession();
    await this.uploadCart(cart);
  }

  /** Keeps the session in step with the retailer's single sign-on. No failure stops the checkout. */
  async updateVeltSsoSession(): Promise<void> {
    try {
      const { externalUserHandleId } = await this.users.getUser();
      if (externalUserHandleId === null || !this.users.getSessionStatus()) return;
      await qem
        .post(qem.core.paths.user.syncSsoUser, {})
        .catch((error) => this.handleSessionError(error));
    } catch (error) {
      this.delegateError(error);
    }
  }

  async uploadCart(cart: qem.cart.Cart): Promise<void> {
    if (await this.sendCart(cart)) this.goNext();
  }

  private async sendCart(cart: qem.cart.Cart): Promise<boolean> {
    try {
      await this.uploads.uploadCartWithDialog(cart);
    } catch {
      this.goBack();
      this.displayFailureMessageInToaster();
      return false;
    }
    this.order.setUploaded();
    return true;
  }

  /**
   * The login before this page opens another session when the first has ended, and another window may have uploaded a
   * cart of its own: the shop would get that one, or nothing.
   */
  private async isUploadLost(): Promise<boolean> {
    // Without an answer the next request fails as well, and tells the customer.
    return !(await qem.cart.cartService.hasOnlyUploadedItems().catch(() => true));
  }

  async startExternalCheckout(): Promise<void> {
    hideFailure();
    this.hasSuccessfullyCalledBackend = false;
    this.isStoringCart = true;
    try {
      if ((await this.isUploadLost()) && !(await this.sendCart(this.carts.getCart()))) return;
      const url = await this.retrievePostponePostUrlFromApi();
      // From here on the shop has it: nobody hears what is sold in another window.
      this.handedOver = this.order.items;
      this.carts.clearCart(this.order.items);
      this.postponePostPageUrl = await this.addSsowsidToUrl(url);
      this.openZ5UrlDependingOnDevice();
      this.hasSuccessfullyCalledBackend = true;
    } catch (error) {
      this.delegateError(error);
    } finally {
      this.isStoringCart = false;
    }
  }

  /** What was added since for another laboratory would have to leave the cart. */
  canTakeCartBack(): boolean {
    const [item] = this.handedOver.keys();
    return item !== undefined && this.carts.getCart().allowsProduct(item.getProduct());
  }

  /** Designs that nobody has saved would be gone with what the shop has. */
  takeCartBack(): void {
    const cart = this.carts.getCart();
    cart.update(() => {
      for (const item of this.handedOver.keys()) cart.addItem(item);
    });
    this.handedOver = new Map();
  }

  /** Opens the shop's page again, or makes another attempt to get there. */
  checkout(): void {
    hideFailure();
    if (this.hasSuccessfullyCalledBackend) this.openZ5UrlDependingOnDevice();
    // An impatient press would hand the same cart over twice.
    else if (!this.isStoringCart) this.startExternalCheckout();
  }

  async retrievePostponePostUrlFromApi(): Promise<string> {
    const answer = await qem.post<{ readonly postponePostPageUrl: string }>(
      qem.core.paths.checkout.storeExternalCart,
      {},
    );
    return answer.postponePostPageUrl;
  }

  async addSsowsidToUrl(url: string): Promise<string> {
    const { externalUserHandleId } = await this.users.getUser();
    return externalUserHandleId
      ? this.addRequestParameterToUrl(url, "ssowsid", externalUserHandleId)
      : url;
  }

  addRequestParameterToUrl(url: string, name: string, value: string): string {
    return addUrlParameter(url, name, value);
  }

  openZ5UrlDependingOnDevice(): void {
    const url = this.postponePostPageUrl;
    if (this.vrxApp.device === "desktop") this.openZ5InBrowser(url);
    else this.openZ5InPopup(this.addRequestParameterToUrl(url, "embed", "1"));
  }

  openZ5InBrowser(url: string): void {
    openExternalLink(url, this.vrxApp);
  }

  async openZ5InPopup(url: string): Promise<void> {
    const end = await runPopup(url, this.checkoutTrigger);
    if (end === "success") {
      this.handedOver = new Map();
      await this.workflow.goToStartPage(true);
      // The page itself tells how to open a popup that the browser has refused.
    } else if (end === "failure" || end === "closed") {
      this.displayFailureMessageInToaster();
    }
  }

  async handleSessionError(error: unknown): Promise<void> {
    const isFromServer = error instanceof qem.error.ServerException;
    const status = isFromServer ? error.getErrorData().responseStatus : undefined;
    if (status === 409) await this.users.logout();
    else if (status === 401) console.warn("The single sign-on has no session:", error);
    else this.delegateError(error);
  }

  delegateError(error: unknown): void {
    console.error(error);
    const data = error instanceof qem.error.ServerException ? error.getErrorData() : undefined;
    const message = data
      ? `ServerException in external checkout service: ${data.message}`
      : "Error in external checkout service";
    const context = data && "garrow";
    this.errors.handleError(
      new qem.error.UncaughtError(
        message,
        "",
        0,
        0,
        error,
        Date.now(),
        null,
        context,
        null,
        0,
        data?.code,
      ),
    );
  }

  displayFailureMessageInToaster(): void {
    const text = nuvel.message(TOASTER_FAILURE_MESSAGE, nuvel.message(CONTINUE_BUTTON_TEXT));
    showFailure(this.toaster, text);
  }

  goNext(): void {
    this.router.navigateByUrl(CHECKOUT_SOFT_URL);
  }

  goBack(): void {
    this.router.navigateByUrl("/checkout/cart");
  }
}
