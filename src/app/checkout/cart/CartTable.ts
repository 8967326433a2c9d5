import type { CartItemService } from "../../cart/CartItemService";
import type { CartService } from "../../cart/CartService";
import type { ConfirmService } from "../../services/dialog/ConfirmService";
import { describeFailure, scrollsOnFocus } from "../../shared/pages/forms";
import { component, inject, input, output } from "../../utils/bridge/marks";
import { focusFirstHeading } from "../../utils/focusFirstHeading";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

type Row = qem.cart.GroupedCartItem;

/** The rows of the cart. Given the server's price, it also adds them up and takes a coupon. */
@component({ templateUrl: "CartTable.ng.html", bindings: { products: "=", cartPrice: "=?" } })
@inject("$scope", "CartService", "CartItemService", "ConfirmService", "vrxApp")
export class CartTable {
  products: Row[] = [];
  /** Shared with the page: an accepted coupon replaces it. */
  cartPrice?: qem.cart.CartPrice;
  @input() noEdit?: boolean;
  @input() deliveryPeriod?: qem.portfolio.DeliveryPeriod;
  @output() onItemChanged!: (event: { readonly item: Row }) => void;

  private readonly hasPrices = this.vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
  readonly showCoupon = this.vrxApp.getBrandingValue(["isAvailable", "showCoupon"], true);
  readonly couponCapitalize = this.vrxApp.getBrandingValue(["checkout", "couponCapitalize"], "off");
  readonly scrollOnFocus = scrollsOnFocus(this.vrxApp);
  deliveryText = "";
  readonly coupon = { code: "", errorMessage: "" };
  couponStarted = false;
  couponForm?: angular.IFormController;
  isCheckingCoupon = false;

  constructor(
    private readonly scope: angular.IScope,
    private readonly carts: CartService,
    private readonly cartItems: CartItemService,
    private readonly confirms: ConfirmService,
    private readonly vrxApp: VistrelXApp,
  ) {}

  $onInit(): void {
    this.deliveryText = describeDelivery(this.deliveryPeriod);
    this.carts.cartChangedListeners.add(() => this.scope.$applyAsync(), this, this.scope);
    // A coupon stays in the cart while the customer goes back and forth.
    this.coupon.code = this.carts.getCart().getCouponCodes().at(-1) ?? "";
    this.scope.$watch(
      () => this.cartPrice,
      () => this.tellOfLostCoupon(),
    );
  }

  /** One that has run out since it was entered. The cart has dropped it, and the order costs more now. */
  private tellOfLostCoupon(): void {
    const rejected = this.cartPrice?.getRejectedCoupons().at(-1);
    if (!rejected) return;
    const accepted = this.carts.getCart().getCouponCodes().at(-1);
    this.coupon.code = accepted ?? rejected.getCouponCode();
    if (accepted !== undefined) return;
    this.coupon.errorMessage = rejected.getMessage();
    this.startCoupon();
  }

  /** The summary of an order shows the server's prices or none. */
  get showPriceInfo(): boolean {
    return this.hasPrices && (!this.noEdit || this.cartPrice !== undefined);
  }

  /** Those of the row's options that the cart shows. */
  getOptions(row: Row): readonly qem.portfolio.ProductOption[] {
    return Object.keys(row.getOptions())
      .flatMap((id) => row.getProduct().getOption(id) ?? [])
      .filter((option) => !option.isHiddenInCart());
  }

  getCartItemUnitPrice(row: Row): string | undefined {
    return this.carts.getCartItemUnitPrice(row);
  }

  getCartItemQuantityPrice(row: Row): string {
    return this.carts.getCartItemQuantityPrice(row);
  }

  hasChangedPrice(row: Row): boolean {
    return this.carts.hasChangedPrice(row);
  }

  editItem(row: Row): void {
    this.cartItems.editCartItem(row);
  }

  confirmDeletion(row: Row): void {
    this.confirms
      .confirm(
        nuvel.message("app.cart.actions.delete.confirm.txt"),
        undefined,
        nuvel.message("app.cart.actions.delete"),
      )
      .then(
        () => {
          this.deleteItem(row);
          // The button that had the focus goes with the row.
          focusFirstHeading();
        },
        () => undefined,
      );
  }

  deleteItem(row: Row): void {
    this.products = this.products.filter((other) => other !== row);
    this.carts.removeItem(row);
    this.onItemChanged({ item: row });
  }

  onItemQuantityChanged(row: Row): void {
    this.onItemChanged({ item: row });
  }

  startCoupon(): void {
    this.couponStarted = true;
  }

  /** The error is about the code that was sent, not about one that is being typed. */
  get hasCouponError(): boolean {
    return Boolean(this.coupon.errorMessage && this.coupon.code && this.couponForm?.$pristine);
  }

  /** A code counts without a press on its own button, too. */
  submitTypedCoupon(): void {
    if (this.couponForm?.$dirty) this.submitCoupon();
  }

  async submitCoupon(): Promise<void> {
    const { coupon } = this;
    if (!coupon.code?.trim() || this.isCheckingCoupon) return;
    coupon.errorMessage = "";
    this.couponForm?.$setPristine();
    this.isCheckingCoupon = true;
    try {
      this.cartPrice = await this.carts.setCoupon(coupon.code);
    } catch (error) {
      coupon.errorMessage = describeFailure(error);
    }
    this.isCheckingCoupon = false;
  }
}

function describeDelivery(period?: qem.portfolio.DeliveryPeriod): string {
  if (!period?.getMaximum()) return "";
  const key = `app.checkout.cart.deliveryTime.${period.isSingle() ? "single" : "range"}`;
  return nuvel.message(key, period.getMinimum(), period.getMaximum());
}
