import { readColor } from "@/vrx-ui/branding/colors";
import type { BrandingService } from "./BrandingService";

/** Pixels on phones and tablets, and on desktops. */
const fontSizes: Readonly<Record<string, readonly [mobile: number, desktop: number]>> = {
  tiny: [10, 8],
  small: [12, 12.5],
  medium: [14, 14],
  large: [16, 18],
};

export function deviceFontSize(branding: BrandingService, size: string): string {
  const isDesktop = branding.device === "desktop";
  const [mobile, desktop] = fontSizes[size] ?? [24, 36];
  const isLargeOnIOS = size === "large" && branding.platform === "ios";
  const pixels = isDesktop ? desktop : isLargeOnIOS ? 16.5 : mobile;
  const key = `content-font-size-${size}${isDesktop ? "" : `-${branding.device}`}`;
  const [number] = /[\d.]+/.exec(branding.getBrandingValue(["body", key], "")) ?? [pixels];
  return `${number}px`;
}

/** The same size as a length that follows the font size set in the browser. */
export function growingFontSize(branding: BrandingService, size: string): string {
  return `calc(${Number.parseFloat(deviceFontSize(branding, size))} * var(--text-pixel))`;
}

/** The colour for text on a background of the given colour. */
export function contrastTextColor(
  color: string,
  branding: Pick<BrandingService, "getBrandingValue">,
): string {
  const isLight = readColor(color).toHSL().getLightness() > 0.7;
  return isLight
    ? branding.getBrandingValue(["body", "body-font-color"], "#4d4d4d")
    : branding.getBrandingValue(["body", "body-font-color-alt"], "#fff");
}

export function sanitizeCssLength<T>(length: T): T | string {
  return typeof length === "number" ? `${length}px` : length;
}
