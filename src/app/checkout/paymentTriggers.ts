import { type PopupTriggers, popupTriggers } from "../services/platform/popup";
import { escapeRegExp } from "../utils/escapeRegExp";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/** A page of the platform server, whether or not its base URL ends with a slash. */
export const joinUrl = (base: string, path: string) => `${base.replace(/\/$/, "")}/${path}`;

/** The pages on which a payment ends: a URL of the branding, else its pattern, else the platform's own. */
export function getPaymentTriggers(branding: Pick<VistrelXApp, "getBrandingValue">): PopupTriggers {
  const patternOf = (outcome: "Success" | "Failure") => {
    const key = `${outcome.toLowerCase()}Trigger`;
    const url = branding.getBrandingValue(["payment", `${key}Url`], "");
    if (url) return `${escapeRegExp(url)}.*`;
    const ownPages = [
      `checkout/paymentFormbased${outcome}Popup.html`,
      `checkout/qvPaymentFormbased${outcome}Popup.do`,
    ].map((page) => `${escapeRegExp(joinUrl(qem.getSecureBaseUrl(), page))}.*`);
    return branding.getBrandingValue(["payment", key], "") || `(${ownPages.join("|")})`;
  };
  return popupTriggers(patternOf("Success"), patternOf("Failure"));
}
