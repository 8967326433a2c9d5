import type { CartService } from "../../cart/CartService";
import { component, inject, input, output } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { DialogScope } from "../parts/DialogScope";

/** Changes the quantity of a row. Phones have no room for it in the row, and open a dialog. */
@component({ templateUrl: "QuantitySpinner.ng.html" })
@inject("$scope", "$element", "CartService", "vrxApp")
export class QuantitySpinner {
  @input() cartItem!: qem.cart.GroupedCartItem;
  @output() onQuantityChanged!: (event: { readonly quantity: number }) => void;
  private readonly spinner = new nuvel.ui.Spinner();

  constructor(
    private readonly scope: DialogScope,
    private readonly element: JQuery,
    private readonly carts: CartService,
    private readonly vrxApp: VistrelXApp,
  ) {}

  $postLink(): void {
    const { spinner } = this;
    const item = this.cartItem.getCartItem();
    const allowed = item.getProduct().getQuantityRestriction(item.getOptions());
    spinner
      .setMin(allowed.getMinimum())
      .setMax(allowed.getMaximum())
      .setStep(allowed.getStepSize())
      .setValue(this.cartItem.getQuantity())
      .setTextFieldReadOnly(this.vrxApp.device !== "desktop");
    spinner.textField.getElement().ariaLabel = nuvel.message(
      "app.checkout.cart.table.column2.text",
    );
    spinner.onChanged().add(this.changeQuantity, this);
    const root = this.scope.dialog?.getElement() ?? this.element[0];
    root.querySelector(".spinner-place")?.append(spinner.getElement());
  }

  $onDestroy(): void {
    this.spinner.destroy();
  }

  openQuantityPopup(): void {
    this.scope.dialog?.open();
  }

  private changeQuantity(): void {
    const quantity = this.spinner.getValue();
    this.carts.updateItemQuantity(this.cartItem, quantity);
    this.onQuantityChanged({ quantity });
  }
}
