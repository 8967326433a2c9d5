import { Component, computed, inject, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";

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

  protected readonly showDeliveryInfo =
    inject(VistrelXApp).getBrandingValue<unknown>(["isAvailable", "deliveryInfo"], true) === true;

  protected readonly deliveryPeriodText = computed(() => {
    const period = this.deliveryPeriod();
    if (!period) return "";
    const key = "app.products.details.deliveryTime";
    return period.isSingle()
      ? nuvel.message(`${key}.single`, period.getMinimum())
      : nuvel.message(`${key}.range`, period.getMinimum(), period.getMaximum());
  });
}
