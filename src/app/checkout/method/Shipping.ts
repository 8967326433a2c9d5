import { component } from "../../utils/bridge/marks";
import { MethodPage } from "./MethodPage";

@component({ templateUrl: "MethodPage.ng.html", controllerAs: "page" })
export class Shipping extends MethodPage<qem.cart.Shipping> {
  readonly step = "shipping";
  readonly backTarget = "/checkout/cart";
  protected readonly nextTarget = "/checkout/payment";

  protected loadMethods(): Promise<readonly qem.cart.Shipping[]> {
    return this.checkout.getShippingMethods();
  }

  protected getEarlierId(): number | null {
    return this.checkout.getSelectedShippingId();
  }

  protected store(method: qem.cart.Shipping): void {
    this.checkout.setShippingMethod(method);
  }
}
