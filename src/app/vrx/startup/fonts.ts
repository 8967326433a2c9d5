import type { VistrelXApp } from "../VistrelXApp";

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
