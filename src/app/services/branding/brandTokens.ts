import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { contrastTextColor } from "./style";

/** The style sheet's values that a retailer may replace, and where the branding keeps them. */
const tokens = {
  "--accent": ["colors", "primary-color"],
  "--select": ["colors", "selection-color"],
  "--error": ["colors", "alert-color"],
  "--ground": ["body", "body-bg"],
  "--paper": ["body", "body-bg-lighter"],
  "--ink": ["body", "body-font-color"],
  "--ink-soft": ["body", "content-font-color"],
  "--line": ["controls", "box-border-color"],
  "--font": ["body", "body-font-family"],
  "--r-m": ["controls", "box-radius"],
  "--r-button": ["buttons", "button-radius"],
} as const;

export function applyBrandTokens(branding: Pick<VistrelXApp, "getBrandingValue">): void {
  const { style } = document.documentElement;
  for (const [token, path] of Object.entries(tokens)) {
    // An empty value leaves the style sheet's own in place.
    style.setProperty(token, branding.getBrandingValue<string>(path, ""));
  }
  const accent = branding.getBrandingValue<string>(tokens["--accent"], "");
  if (accent) style.setProperty("--on-accent", contrastTextColor(accent, branding));
}
