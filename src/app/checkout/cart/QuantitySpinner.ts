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
  private chooser?: nuvel.ui.FormComponent<number | string>;

  constructor(
    private readonly scope: DialogScope,
    private readonly element: JQuery,
    private readonly carts: CartService,
    private readonly vrxApp: VistrelXApp,
  ) {}

  $postLink(): void {
    const item = this.cartItem.getCartItem();
    const allowed = item.getProduct().getQuantityRestriction(item.getOptions());
    const chooser = qem.cart.createQuantityChooser(allowed).setValue(this.cartItem.getQuantity());
    this.chooser = chooser;
    chooser.onChanged().add(this.changeQuantity, this);
    const element = chooser.getElement();
    const field = element.querySelector("input");
    field?.toggleAttribute("readonly", this.vrxApp.device !== "desktop");
    (field ?? element).ariaLabel = nuvel.message("app.checkout.cart.table.column2.text");
    const root = this.scope.dialog?.getElement() ?? this.element[0];
    root.querySelector(".spinner-place")?.append(element);
  }

  $onDestroy(): void {
    this.chooser?.destroy();
  }

  openQuantityPopup(): void {
    this.scope.dialog?.open();
  }

  private changeQuantity(value: number | string): void {
    const quantity = Number(value);
    this.carts.updateItemQuantity(this.cartItem, quantity);
    this.onQuantityChanged({ quantity });
  }
}
