import type { CartService } from "../../cart/CartService";
import type { ProductService } from "../../catalogue/ProductService";
import type { ConfirmService } from "../../services/dialog/ConfirmService";
import { openAtPress, type PopupEnd, runPopup } from "../../services/platform/popup";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import { component, inject } from "../../utils/bridge/marks";
import { getPhonePlugins } from "../../utils/globals";
import { addUrlParameter } from "../../utils/urlParameter";
import { openExternalLink } from "../../vrx/externalLink";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { CheckoutService, OrderHistory } from "../CheckoutService";

interface OrderLine extends Omit<qem.checkout.OrderHistoryItemRecord, "options"> {
  productTitle?: string;
  options: readonly { readonly optionName: string; readonly optionValue: string }[];
}

/** Confirms the order as the server has it, and takes a payment that is due after it. */
@component({ templateUrl: "OrderFinish.ng.html" })
@inject(
  "CartService",
  "CheckoutService",
  "ConfirmService",
  "ProductService",
  "WorkflowService",
  "vrxApp",
)
export class OrderFinish {
  readonly showPriceInfo = this.vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
  readonly showCartTable = this.vrxApp.getBrandingValue(
    ["checkout", "summary-show-cart-table"],
    true,
  );
  readonly photosExtensionMode = this.workflow.photosExtensionMode;
  /** The middle of a line's message key, and the order's amount for it. */
  readonly extraLines = [
    ["shippingFee", "shippingFeeGross"],
    ["paymentFee", "paymentFeeGross"],
    ["baseFee", "baseFeeGross"],
    ["couponValue", "discountGross"],
    ["reductionValue", "portfolioPriceReductionGross"],
  ];

  /** Null when the order belongs to a partner's shop alone. */
  orderId?: number | string | null;
  data: { orderData?: OrderHistory["orderData"]; itemData?: readonly OrderLine[] } = {};
  /** Unknown until the order has arrived. */
  deferredPayment?: boolean;
  private paymentUrl = "";
  paymentSuccessfull = false;
  isPaying = false;
  loadingFailed = false;
  /** The order can be shown to its customer only. */
  needsLogin = false;

  constructor(
    carts: CartService,
    private readonly checkout: CheckoutService,
    private readonly confirms: ConfirmService,
    private readonly products: ProductService,
    private readonly workflow: WorkflowService,
    private readonly vrxApp: VistrelXApp,
  ) {
    carts.clearCart();
    this.load();
    if (vrxApp.runtime !== "browser") qem.io.HybridPicture.clearUploadedPicturesCache();
    if (vrxApp.runtime === "phone") getPhonePlugins()?.picture.clearUploadCache();
  }

  get isSettled(): boolean {
    return this.deferredPayment === false || this.paymentSuccessfull;
  }

  async logIn(): Promise<void> {
    if (await this.checkout.askUserToLogin()) await this.load();
  }

  async load(): Promise<void> {
    this.loadingFailed = false;
    this.needsLogin = false;
    try {
      this.orderId = await this.checkout.getLatestOrderId();
      if (this.orderId === null) {
        this.deferredPayment = false;
        return;
      }
      const { orderData, itemData } = await this.checkout.getOrderHistoryInfo(this.orderId);
      this.data = { orderData, itemData: itemData.map((item) => this.createLine(item)) };
      this.paymentUrl = orderData.order.paymentUrl ?? "";
    } catch (error) {
      console.error("The order could not be loaded:", error);
      this.needsLogin = !(await this.checkout.isLoggedIn());
      this.loadingFailed = !this.needsLogin;
      if (this.needsLogin) this.deferredPayment = false;
      return;
    }
    // No way of paying was chosen here when the retailer's own page took the order.
    const checkoutType = this.checkout.getSelectedPayment()?.getCheckoutType();
    this.deferredPayment = this.paymentUrl !== "" && checkoutType === "AFTER_FINISHING";
    if (!this.deferredPayment) this.endCheckout();
  }

  /** The line gets its name, and loses the options that are not shown, when its product has arrived. */
  private createLine(item: qem.checkout.OrderHistoryItemRecord): OrderLine {
    const options = Object.entries(item.options).map(([optionName, optionValue]) => ({
      optionName,
      optionValue,
    }));
    const line: OrderLine = { ...item, options };
    this.products.getProduct(item.productId).then(
      (product) => {
        const shown = this.getShownOptions(product).map((option) => option.getName());
        line.productTitle = product.getName();
        line.options = options.filter(({ optionName }) => shown.includes(optionName));
      },
      (error) => console.warn(`The ordered product ${item.productId} is unknown:`, error),
    );
    return line;
  }

  /** Phones have room only for those that tell prints apart. */
  private getShownOptions(product: qem.portfolio.Product): readonly qem.portfolio.ProductOption[] {
    const options = product.getOptions().filter((option) => !option.isHiddenInCart());
    if (this.vrxApp.device !== "phone") return options;
    const specific = qem.cart.getProductSpecificOptions();
    return options.filter((option) => specific.includes(option.getId()));
  }

  async openDeferredPaymentPopup(): Promise<void> {
    if (this.isPaying) return;
    this.isPaying = true;
    this.paymentSuccessfull = await this.checkout.openDeferredPaymentPopup(this.paymentUrl).then(
      () => true,
      () => false,
    );
    this.isPaying = false;
    if (this.paymentSuccessfull) this.endCheckout();
    else this.confirms.alert(nuvel.message("app.checkout.finish.deferredPayment.notCompleted"));
  }

  private endCheckout(): void {
    this.openThankYouPage();
    if (!qem.core.session.isOneOrderUser()) return;
    this.checkout.logOutGuest().catch((error) => console.warn("The guest stays logged in:", error));
  }

  async openThankYouPage(): Promise<void> {
    const read = <T>(key: string, defaultValue: T) =>
      this.vrxApp.getBrandingValue(["checkout", "orderFinish", key], defaultValue);
    const page = read("thankYouPageUrl", "");
    if (!page || this.orderId == null || this.orderId === this.checkout.thankedOrderId) return;
    this.checkout.thankedOrderId = this.orderId;
    const url = addUrlParameter(page, "order_id", this.orderId);
    const isEmbedded = read("thankYouEmbedded", false);
    await openAtPress<PopupEnd | undefined>(
      () => (isEmbedded ? runPopup(url) : openExternalLink(url, this.vrxApp)),
      () =>
        this.confirms.alert(
          nuvel.message("app.checkout.finish.thankYouPage.refused"),
          nuvel.message("app.checkout.finish.title"),
          nuvel.message("app.checkout.popup.open"),
        ),
    );
  }

  printSummary(): void {
    window.print();
  }

  backToIndex(): void {
    if (!this.photosExtensionMode) this.workflow.goToStartPage();
  }
}
