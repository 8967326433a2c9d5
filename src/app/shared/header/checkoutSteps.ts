import type { VistrelXApp } from "../../vrx/VistrelXApp";

const checkoutSteps = [
  "cart",
  "login",
  "shipping",
  "payment",
  "address",
  "summary",
  "upload",
  "finish",
];
const externalCheckoutSteps = ["login", "upload", "checkout"];

type Branding = Pick<VistrelXApp, "getBrandingValue">;

/** Whether the retailer's own pages take the order. */
export function usesExternalCheckout(branding: Branding): boolean {
  return branding.getBrandingValue(["checkout", "use-external-checkout"], false);
}

export function getCheckoutSteps(branding: Branding): readonly string[] {
  return usesExternalCheckout(branding) ? externalCheckoutSteps : checkoutSteps;
}
