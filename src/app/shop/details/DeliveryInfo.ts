/*
 * Shows a product's delivery time as text, if the branding allows it. The words come from
 * describeDelivery and follow the deliveryPeriod input.
 */
import { Component, computed, inject, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { describeDelivery } from "./describeDelivery";

@downgrade()
@Component({
  selector: "delivery-info",
  template: `
    @if (showDeliveryInfo) {
      <div class="delivery secondary">{{ deliveryPeriodText() }}</div>
    }
  `,
})
export class DeliveryInfo {
  readonly deliveryPeriod = input<qem.portfolio.DeliveryPeriod | null>();

  /**
   * Only the boolean true shows the block; a string such as "true" hides it.
   */
  protected readonly showDeliveryInfo =
    inject(VistrelXApp).getBrandingValue<unknown>(["isAvailable", "deliveryInfo"], true) === true;

  /**
   * Without a period the text is empty, but the block itself stays.
   */
  protected readonly deliveryPeriodText = computed(() => {
    const period = this.deliveryPeriod();
    return period ? describeDelivery(period) : "";
  });
}
