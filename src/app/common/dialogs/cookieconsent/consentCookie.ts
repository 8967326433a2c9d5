const storageKey = "COOKIECONSENT";

/** "NO" still accepts the necessary cookies. */
export type CookieConsent = "YES" | "NO";

/** "YES" means that the customer agreed to be counted; "NONE" that nobody has asked yet. */
export function getConsentCookie(): string {
  return localStorage.getItem(storageKey) || "NONE";
}

export function setConsentCookie(consent: CookieConsent): void {
  localStorage.setItem(storageKey, consent);
}
