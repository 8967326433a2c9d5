/*
 * Hosts the platform's option widget in an AngularJS component. The widget can exist only after
 * the late script has loaded, so `$onInit` applies the bindings once it is there, and `$onChanges`
 * applies later ones. Changes in the widget go to the parent through `onChange`, while changes of
 * the portfolio refresh the prices.
 */
import { isPriceInfoShown } from "../../shared/price/listPrice";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import "./platformWidgets.css";

/** The platform's controls for the options of a cart item, which they change at once. */
@component({ template: "", bindings: { cartItem: "<", creation: "<?", onChange: "&" } })
@inject("$element", "$scope", "vrxApp")
export class CartItemOptions {
  cartItem?: qem.cart.CartItem | null;
  /** False for an item that has been designed already. */
  creation?: boolean;
  /** After each rebuild of the controls. */
  onChange?: (locals: { readonly $changes: unknown }) => void;

  private widget?: qem.ui.CartItemOptions;
  private isDestroyed = false;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly vrxApp: Pick<VistrelXApp, "getBrandingValue">,
  ) {}

  async $onInit(): Promise<void> {
    await qem.loadLateScript();
    if (this.isDestroyed) return;
    this.widget = new qem.ui.CartItemOptions().setShowDeltaPrices(isPriceInfoShown(this.vrxApp));
    this.element.append(this.widget.element);
    this.widget.on("change", (event) => {
      this.onChange?.({ $changes: event });
      // The widget's event doesn't start a digest by itself, and without one the parent's view
      // would stay as it was.
      this.scope.$applyAsync();
    });
    qem.portfolio.portfolio.onChanged().add(this.updateView, this);
    this.$onChanges();
  }

  /**
   * AngularJS also calls this before `$onInit`, when there is no widget yet and nothing happens.
   * An omitted `creation` counts as true.
   */
  $onChanges(): void {
    this.widget?.setCreation(this.creation ?? true).setCartItem(this.cartItem);
  }

  $onDestroy(): void {
    this.isDestroyed = true;
    qem.portfolio.portfolio.onChanged().remove(this.updateView, this);
    if (!this.widget?.isDestroyed()) this.widget?.destroy();
  }

  private updateView(): void {
    this.widget?.updatePrices();
  }
}
