import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { formatPrice } from "../filters/formatPrice";

type Branding = Pick<VistrelXApp, "getBrandingValue">;

/** For prices in lists and beside options, which only true brings. The checkout shows them unless they are switched off. */
export const isPriceInfoShown = (branding: Branding): boolean =>
  branding.getBrandingValue<unknown>(["isAvailable", "priceInfo"], true) === true;

/** With such a link, prices in lists carry an asterisk that leads to the note below the list. */
export const hasDeliveryLink = (branding: Branding): boolean =>
  branding.getBrandingValue<string>(["legal", "deliveryInfoUrl"], "") !== "";

/** An amount as a list shows it; "from" it unless the price is fixed. */
export function formatListPrice(amount: number, isFixed: boolean, marker: string): string {
  const text = formatPrice(amount) + marker;
  return isFixed ? text : nuvel.message("app.products.price.from.text", text);
}
