// When the retailer wants a design to be saved, in the older and the newer editors alike.

import type { VistrelXApp } from "../vrx/VistrelXApp";

type Branding = Pick<VistrelXApp, "getBrandingValue">;

/** In seconds; 0 for no reminder. */
export const getReminderTimeout = (branding: Branding): number =>
  branding.getBrandingValue<number>(["editor", "saveReminderTimeout"], 0);

export const offersSaveBeforeOrder = (branding: Branding): boolean =>
  branding.getBrandingValue<boolean>(["editor", "autoSave"], false);

export const requiresSaveBeforeOrder = (branding: Branding, item: qem.cart.CartItem): boolean =>
  branding
    .getBrandingValue<readonly string[]>(["editor", "mandatorySaveForProductsWithTags"], [])
    .some((tag) => item.getProduct().hasTag(tag));
