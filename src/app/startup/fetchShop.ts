import { fetchTeaser } from "../catalogue/teaser";
import { getTilePictureUrl, listTileTypes } from "../catalogue/tilePicture";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/**
 * Asks for what the shop shows first while the script of the screens is still coming. They find the answers, and
 * ask again for those that are missing.
 */
export function fetchShop(): void {
  qem.portfolio.portfolio.load().catch(() => undefined);
  // The catalogue itself asks for its prices only when its products are there.
  qem.priceportfolio.priceportfolio.load().catch(() => undefined);
}

/** The page itself knows by its address, and marks its places by it. */
export function isStartPageOpening(): boolean {
  return document.documentElement.classList.contains("start-shop");
}

/** Fetches the start page's pictures, which that page then finds. */
export async function fetchStartPictures(app: VistrelXApp): Promise<void> {
  if (
    !isStartPageOpening() ||
    app.getBrandingValue(["featureToggles", "enableShopNavigation"], false)
  )
    return;
  fetchPicture(fetchTeaser(app).then((teaser) => teaser?.pictureUrl));
  for (const type of listTileTypes(app.getBrandingValue(["productCategories"]))) {
    await nuvel.nextTask();
    fetchPicture(getTilePictureUrl(type, "SMALL"));
  }
}

async function fetchPicture(url: Promise<string | null | undefined>): Promise<void> {
  // The start page asks once more, and tells when there is none.
  const src = await url.catch(() => null);
  if (src) new Image().src = src;
}
