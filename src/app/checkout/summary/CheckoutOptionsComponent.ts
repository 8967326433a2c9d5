import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { CheckoutOptions, CheckoutService } from "../CheckoutService";

const unset: Readonly<CheckoutOptions> = {
  acceptNewsletters: false,
  acceptPromotion: false,
  imageEnhancement: false,
  intoAlbum: false,
};

/** The switches that the retailer offers with an order. The order button saves them. */
@component({
  controllerAs: "options",
  template: `
    <label class="option" ng-repeat="name in ::options.names">
      <input
        type="checkbox"
        id="{{ ::name }}Switch"
        class="checked-{{ options.checkoutOptions[name] }}"
        ng-model="options.checkoutOptions[name]"
        ng-change="options.setCheckoutOptions()"
      />
      {{ ::"app.checkout.checkoutOptions." + name | message }}
    </label>`,
})
@inject("CheckoutService", "vrxApp")
export class CheckoutOptionsComponent {
  readonly names: readonly string[];
  checkoutOptions = { ...unset };

  constructor(
    private readonly checkout: CheckoutService,
    vrxApp: VistrelXApp,
  ) {
    this.names = Object.keys(unset).filter((name) =>
      vrxApp.getBrandingValue(["checkout", "showCheckoutOptions", name], false),
    );
  }

  async $onInit(): Promise<void> {
    try {
      this.checkoutOptions = await this.checkout.loadCheckoutOptions();
    } catch (message) {
      console.warn(message);
    }
  }

  setCheckoutOptions(): void {
    this.checkout.setCheckoutOptions(this.checkoutOptions);
  }
}
