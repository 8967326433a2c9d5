import { i18n } from "../i18n";

/** The named weights. Elsewhere a weight is any number. */
export enum FontWeight {
  THIN = 100,
  EXTRA_LIGHT = 200,
  LIGHT = 300,
  REGULAR = 400,
  MEDIUM = 500,
  SEMI_BOLD = 600,
  BOLD = 700,
  EXTRA_BOLD = 800,
  BLACK = 900,
}

i18n.setMessages({
  "font-weight.100": { message: "Thin" },
  "font-weight.200": { message: "Extra-Light" },
  "font-weight.300": { message: "Light" },
  "font-weight.400": { message: "Regular" },
  "font-weight.500": { message: "Medium" },
  "font-weight.600": { message: "Semi-Bold" },
  "font-weight.700": { message: "Bold" },
  "font-weight.800": { message: "Extra-Bold" },
  "font-weight.900": { message: "Black" },
});

/** A weight without a name is shown as its number. */
export function getFontWeightName(weight: number): string {
  const key = `font-weight.${weight}`;
  return i18n.hasMessage(key) ? i18n.getMessage(key) : String(weight);
}
