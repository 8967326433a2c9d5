import type { VistrelXApp } from "./VistrelXApp";

const interval = 100;
const attempts = 101;

/** The web fonts are registered after the screens have started, so the default font may take a while to appear. */
export function setDefaultFontName(name: string): Promise<void> {
  return new Promise((resolve, reject) => {
    let asked = 0;
    const timer = setInterval(() => {
      if (nuvel.fontRegistry.getFont(name)) {
        clearInterval(timer);
        nuvel.fontRegistry.setDefaultFontName(name);
        resolve();
      } else if (++asked === attempts) {
        clearInterval(timer);
        console.error(`Can not set the default font ${name}, because the font does not exist.`);
        reject();
      }
    }, interval);
  });
}

/** Removes the fonts that the branding switches off. */
export function unregisterDisabledFonts(app: VistrelXApp): void {
  for (const name of app.getBrandingValue<readonly string[]>(["fonts", "disabledFonts"], [])) {
    nuvel.fontRegistry.unregisterWebFont(name);
  }
}

export const getWebFontsStyleSheet = (baseUrl: string) =>
  baseUrl + qem.core.paths.session.webFontsCss;

/** Registers the fonts that the operator offers for the texts of older designs. */
export async function registerWebFonts(app: VistrelXApp, baseUrl: string): Promise<void> {
  const styleSheet = getWebFontsStyleSheet(baseUrl);
  console.debug("Registering default web fonts...");
  nuvel.fontRegistry.registerWebFont("Roboto", "");

  console.debug("Registering operator specific web fonts...");
  const names = await qem.get<readonly string[]>(baseUrl + qem.core.paths.session.webFonts);
  if (names.length > 0) {
    nuvel.fontRegistry.setSortOrder(nuvel.FontRegistry.SORTORDER_ALPHABETIC);
    nuvel.fontRegistry.filterFonts(names);
    for (const name of names) nuvel.fontRegistry.registerWebFont(name, styleSheet);
  }
  // Start-up has done so too, but this list may have come later and brought them back.
  unregisterDisabledFonts(app);
}
