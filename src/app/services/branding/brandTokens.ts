import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { applyBrandValues } from "./brandValues";
import { contrastTextColor } from "./style";

/** Gives the style sheet the retailer's colours, corners and font, and words that can be read on the accent colour. */
export function applyBrandTokens(branding: Pick<VistrelXApp, "getBrandingValue">): void {
  applyBrandValues((path) => branding.getBrandingValue(path));
  const accent = branding.getBrandingValue(["colors", "primary-color"], "");
  if (!accent) return;
  const { style } = document.documentElement;
  style.setProperty("--on-accent", contrastTextColor(accent, branding));
}
