import { Injectable, inject } from "@angular/core";
import type { FontFamily } from "@/zirca/font/FontFamily";
import { FontStyle } from "@/zirca/font/FontStyle";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { installBuiltInFonts } from "./builtInFonts";

/** The fonts that the text panels offer. Creating the service installs them. */
@Injectable({ providedIn: "root" })
export class FontsService {
  private readonly fonts = installBuiltInFonts(inject(VistrelXApp));

  readonly fontFamilies = this.fonts.families;
  readonly defaultFontFamilyName = this.fonts.defaultFamilyName;
  readonly defaultFontFamily = this.getFontFamily(this.defaultFontFamilyName);

  getFontFamily(fontFamilyName: string): FontFamily | null {
    return this.fontFamilies.find((family) => family.getName() === fontFamilyName) ?? null;
  }

  /** By weight, each upright before italic. */
  getStyles(fontFamily: FontFamily): FontStyle[] {
    return FontStyle.ALL.filter((style) => fontFamily.hasStyle(style));
  }

  getLingoStyleName(fontStyle: FontStyle): string {
    const key = `app.fonts.fontWeight.${fontStyle.getWeight()}`;
    if (!nuvel.isMessagePresent(key)) return fontStyle.getName();
    const weight = nuvel.message(key);
    return fontStyle.isItalic()
      ? `${weight} ${nuvel.message("app.fonts.fontStyle.italic")}`
      : weight;
  }
}
