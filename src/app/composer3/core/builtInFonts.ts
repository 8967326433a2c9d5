import fontList from "@/fonts/fonts.json";
import { getFont, setDefaultFont } from "@/zirca/font/Font";
import { FontFamily, getFontFamilies, registerFontFamily } from "@/zirca/font/FontFamily";
import { FontStyle } from "@/zirca/font/FontStyle";
import { URI } from "@/zirca/URI";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

const FALLBACK_FAMILY = "Roboto";
/** The paths of the font list replace its last segment. */
const WEB_EDITION_BASE = "/qem-dyndata-local/lmx-unpacked/fonts";

export interface BuiltInFonts {
  readonly families: readonly FontFamily[];
  readonly defaultFamilyName: string;
}

/**
 * Registers the fonts of the newer editors and sets the default font. No design with a text can be read
 * before that, so it also runs, without an editor, when the design model is loaded.
 */
export function installBuiltInFonts(
  vrxApp: Pick<VistrelXApp, "platform" | "getBrandingValue">,
): BuiltInFonts {
  const base = vrxApp.platform === "lumora" ? URI.fromString(WEB_EDITION_BASE) : null;
  const families = fontList.map((entry) => FontFamily.fromJSON(entry, base));
  const registered = new Set(getFontFamilies().map((family) => family.getName()));
  for (const family of families) {
    if (registered.has(family.getName())) continue;
    registerFontFamily(family);
    family.install(document);
  }

  const name = vrxApp.getBrandingValue<string>(["fonts", "defaultFontName"], FALLBACK_FAMILY);
  const isUsable = families.some(
    (family) => family.getName() === name && family.hasStyle(FontStyle.REGULAR),
  );
  setDefaultFont(getFont(isUsable ? name : FALLBACK_FAMILY));
  return { families, defaultFamilyName: name };
}
