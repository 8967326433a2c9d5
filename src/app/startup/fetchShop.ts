import { categoryNameOf } from "../catalogue/categoryName";
import { fetchTeaser } from "../catalogue/teaser";
import { getTilePictureUrl } from "../catalogue/tilePicture";
import type { VistrelXApp } from "../vrx/VistrelXApp";

type Category = { readonly id?: string } | null;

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
  const listed = app.getBrandingValue<readonly Category[]>(["productCategories"], []);
  fetchPicture(fetchTeaser(app).then((teaser) => teaser?.pictureUrl));
  for (const category of listed) {
    if (!category?.id) continue;
    await nuvel.nextTask();
    fetchPicture(getTilePictureUrl(`category_${categoryNameOf(category.id)}`, "SMALL"));
  }
}

async function fetchPicture(url: Promise<string | null | undefined>): Promise<void> {
  // The start page asks once more, and tells when there is none.
  const src = await url.catch(() => null);
  if (src) new Image().src = src;
}
