import { component } from "../../utils/bridge/marks";
import { MethodPage } from "./MethodPage";

@component({ templateUrl: "MethodPage.ng.html", controllerAs: "page" })
export class Payment extends MethodPage<qem.cart.Payment> {
  readonly step = "payment";
  readonly backTarget = "/checkout/shipping";
  protected readonly nextTarget = "/checkout/address";

  protected loadMethods(): Promise<readonly qem.cart.Payment[]> {
    return this.checkout.getPaymentMethods();
  }

  protected getEarlierId(): number | null {
    return this.checkout.getSelectedPaymentId();
  }

  protected store(method: qem.cart.Payment): void {
    this.checkout.setPaymentMethod(method);
  }
}
