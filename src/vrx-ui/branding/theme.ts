import { isRecord } from "@/zirca/object";

export const defaultTheme = {
  $schema: "./branding/branding.schema.json",
  uiBackgroundColor: "#f8f8f8",
  uiBackgroundColorLight: "#ffffff",
  uiFontColorDark: "#4d4d4d",
  uiFontColorLight: "#ffffff",
  uiIconColorDark: "#4d4d4d",
  uiIconColorLight: "#ffffff",
  uiPrimaryColor: "#89c63b",
  uiSecondaryColor: "#3fa6fa",
  uiSelectionColor: "#397af2",
  uiCommonFontSize: "16px",
  uiBorderColor: "#ebecee",
  uiInactiveColor: "#bbbbbb",
  uiToastBackgroundColor: "#646464",
  uiToastFontColor: "#ffffff",
  uiButtonColor: "#f7f7f7",
  uiButtonFontColor: "#ffffff",
  uiButtonFontSize: "14px",
};

/** The colours and font sizes of the widgets. An application may add keys of its own. */
export type Theme = Readonly<
  Record<Exclude<keyof typeof defaultTheme, "$schema">, string> & Record<string, string | undefined>
>;

/** Some values of a theme, and those that replace them for a locale or on a platform. */
export interface PartialTheme {
  $locale?: Record<string, PartialTheme>;
  $platform?: Record<string, PartialTheme>;
  [key: string]: string | null | undefined | Record<string, PartialTheme>;
}

/** Merges blocks key by key. A key without a value leaves the target's in place. */
export function mergeInto(target: Record<string, unknown>, source: Record<string, unknown>): void {
  for (const [key, value] of Object.entries(source)) {
    if (isRecord(value)) {
      const known = target[key];
      const block = isRecord(known) ? { ...known } : {};
      mergeInto(block, value);
      target[key] = block;
    } else if (value !== undefined && value !== null) {
      target[key] = value;
    }
  }
}

/** The platform's values win over the locale's, and the platform's own for the locale over all. */
export function resolveTheme(base: PartialTheme, platform: string, locale: string): Theme {
  const localized = { ...base, ...base.$locale?.[locale] };
  const ofPlatform = localized.$platform?.[platform];
  const theme: PartialTheme = { ...localized, ...ofPlatform, ...ofPlatform?.$locale?.[locale] };
  const { $schema, $locale, $platform, ...values } = theme;
  return values as Theme;
}
