import { Component, computed, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import type { ShopLocation } from "../CheckoutService";

/** An address as it stands on a parcel, or the shop in which the order is collected. */
@downgrade()
@Component({
  selector: "address-summary",
  template: `
    @for (line of lines(); track $index) {
      <p>{{ line }}</p>
    }
  `,
})
export class AddressSummary {
  readonly address = input<qem.user.UserAddress | ShopLocation | null>();

  protected readonly lines = computed(() => {
    const address = this.address();
    if (!address) return [];
    if ("summary" in address) return [address.summary];
    const { firstName, lastName, company, street, zip, city, country, province } = address;
    const lines = [`${firstName} ${lastName}`, company, street, `${zip} ${city}`];
    return [...lines, country.title, province].filter(Boolean);
  });
}
