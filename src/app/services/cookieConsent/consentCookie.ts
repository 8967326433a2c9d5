import { keepText } from "../../utils/keepText";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

const storageKey = "COOKIECONSENT";

/** "NO" still accepts the necessary cookies. */
export type CookieConsent = "YES" | "NO";

/** "YES" means that the customer agreed to be counted; "NONE" that nobody has asked yet. */
export function getConsentCookie(): string {
  return localStorage.getItem(storageKey) || "NONE";
}

export function setConsentCookie(consent: CookieConsent): void {
  keepText(localStorage, storageKey, consent);
}

/** Whether the retailer wants the question asked, and the customer has not answered it yet. */
export function isConsentDue(branding: Pick<VistrelXApp, "getBrandingValue">): boolean {
  const isAsked = branding.getBrandingValue<boolean>(["legal", "enableCookieConsent"], true);
  return isAsked && getConsentCookie() === "NONE";
}
