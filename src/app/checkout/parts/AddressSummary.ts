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
    // Some servers give a shop's address, but no text.
    const address = this.address() as (qem.user.UserAddress & Partial<ShopLocation>) | null;
    if (!address) return [];
    if (address.summary) return [address.summary];
    const { firstName, lastName, company, street, zip, city, country, province } = address;
    const lines = [[firstName, lastName].join(" "), company, street, [zip, city].join(" ")];
    return [...lines, country?.title, province].filter((line) => line?.trim());
  });
}
