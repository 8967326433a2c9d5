import { teaserSize } from "../catalogue/teaser";
import { listTileTypes, tilePixels } from "../catalogue/tilePicture";
import { applyBrandValues } from "../services/branding/brandValues";
import { lookUpBranding } from "../vrx/branding";
import { loadPreferencesAhead } from "../vrx/preferences/loadPreferences";
import type { PreferencesFile } from "../vrx/preferences/PreferencesFile";
import { VistrelXPreferencesImpl } from "../vrx/preferences/VistrelXPreferencesImpl";
import { loadModelAhead } from "./firstModels";

/*
 * A small script that phones have seconds before those of the application. It shows the shop's first pictures in the
 * places that the page draws for the start page.
 */

const TEASER = "teaser_startPage";

loadPreferencesAhead()
  .then(fillPlaces)
  .catch((error) => console.warn("No pictures ahead of the start page:", error));

function fillPlaces(file: PreferencesFile): void {
  const { runtime, platform, operator, branding } = file;
  if (runtime !== "browser" || !operator) return;
  const { locale } = operator;
  const lookUp = (...path: string[]) =>
    lookUpBranding(branding, path, { platform, device: "phone", locale });
  applyBrandValues((path) => lookUp(...path));
  // These start pages look different.
  if (lookUp("featureToggles", "enableShopNavigation")) return;
  if (lookUp("start-page", "show-carousel")) return;

  const findPlaces = (place: string) => document.querySelectorAll(`.start-places ${place}`);
  if (!lookUp("products", "show-prices-start")) {
    for (const line of findPlaces(".price")) line.remove();
  }
  // Preferences may lack the last slash.
  const localBaseUrl = new VistrelXPreferencesImpl(file).qem.localBaseUrl.replace(/[^/]$/, "$&/");
  const fill = async (place: Element, type: string, width: number, height: number) => {
    // The start page asks once more, and tells when there is none.
    const model = await loadModelAhead(localBaseUrl, type).catch(() => null);
    const url = model && findPicture(model, type, locale);
    if (!url) return;
    const values: Record<string, unknown> = { WIDTH: width, HEIGHT: height, SCALE: "CONTAIN" };
    const src = localBaseUrl + url.replace(/%(\w+)%/g, (_, name) => String(values[name]));
    const picture = Object.assign(new Image(), { src });
    // It would show as broken.
    picture.onerror = () => picture.remove();
    const leadsOn =
      type !== TEASER || model.metaData["linkUrl"] || lookUp("teaser", "mainTeaser", "url");
    if (leadsOn) picture.onclick = () => keepTap(picture);
    place.append(picture);
  };
  for (const place of findPlaces(".mainTeaser")) fill(place, TEASER, ...teaserSize);
  const types = listTileTypes(lookUp("productCategories"));
  findPlaces(".product-picture").forEach((place, index) => {
    if (types[index]) fill(place, types[index], tilePixels.SMALL, tilePixels.SMALL);
  });
}

/** The start page opens it once it has the same picture. Until then the customer sees that something is coming. */
function keepTap({ src }: HTMLImageElement): void {
  const loader = document.querySelector<HTMLElement>("body > .loader")!;
  loader.dataset["tapped"] = src;
  loader.classList.add("visible");
}

/** Chooses among a presentation's pictures as the start page does, whose classes come later. */
function findPicture(
  { rootNode }: qem.presentation.PresentationModelRecord,
  type: string,
  locale: string,
): string | null | undefined {
  const keys = [locale.toLowerCase(), locale.slice(0, 2), "c"];
  const resources = rootNode.resources.map((texts) => texts[keys.find((key) => texts[key]) ?? ""]);
  const image = resources.find((resource) => resource?.type === "IMAGE");
  // Only tiles also come in several sizes.
  if (type === TEASER) return image?.url;
  const sizes = resources.find((resource) => resource?.type === "VAR_IMAGE");
  return sizes?.smallUrl ?? sizes?.mediumUrl ?? sizes?.largeUrl ?? image?.url;
}
