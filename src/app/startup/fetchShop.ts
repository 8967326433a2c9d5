import { fetchTeaser } from "../catalogue/teaser";
import { getTilePictureUrl } from "../catalogue/tilePicture";
import type { VistrelXApp } from "../vrx/VistrelXApp";

type Category = { readonly id: string } | null;

/**
 * Asks for what the shop shows first while the script of the screens is still coming. They find the answers, and
 * ask again for those that are missing.
 */
export function fetchShop(): void {
  qem.portfolio.portfolio.load().catch(() => undefined);
  // The catalogue itself asks for its prices only when its products are there.
  qem.priceportfolio.priceportfolio.load().catch(() => undefined);
}

/** Fetches the start page's pictures. On phones, the page shows the first ones until the start page comes. */
export function fetchStartPictures(app: VistrelXApp): void {
  const isOn = (group: string, key: string) => app.getBrandingValue([group, key], false);
  const isOpening = document.documentElement.classList.contains("start-shop");
  if (!isOpening || isOn("featureToggles", "enableShopNavigation")) return;
  // Elsewhere the start page comes soon, and shops lay its tiles out in ways of their own.
  const showsPlaces = app.device === "phone" && !isOn("start-page", "show-carousel");
  const findPlaces = (selector: string): ArrayLike<Element> =>
    showsPlaces ? document.querySelectorAll(`.start-places ${selector}`) : [];

  const places = findPlaces(".product-picture");
  const listed = app.getBrandingValue<readonly Category[]>(["productCategories"], []);
  const categories = listed.filter((category) => category !== null);
  categories.forEach(({ id }, index) => {
    const type = `category_${id.split(".").at(-1)}`;
    fetchPicture(getTilePictureUrl(type, "SMALL"), places[index]);
  });
  const teaser = fetchTeaser(app).then((teaser) => teaser?.pictureUrl);
  fetchPicture(teaser, findPlaces(".mainTeaser")[0]);
}

async function fetchPicture(
  url: Promise<string | null | undefined>,
  place?: Element,
): Promise<void> {
  // The start page asks once more, and tells when there is none.
  const src = await url.catch(() => null);
  if (!src) return;
  // Without a text in its place, one that fails is not shown as broken.
  const picture = Object.assign(new Image(), { src, alt: "" });
  place?.append(picture);
}
