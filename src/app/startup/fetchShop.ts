import { getTilePictureUrl } from "../catalogue/tilePicture";
import type { VistrelXApp } from "../vrx/VistrelXApp";

type Category = { readonly id: string } | null;

/**
 * Asks for what the shop shows first while the script of the screens is still coming. They find the answers, and
 * ask again for those that are missing.
 */
export function fetchShop(app: VistrelXApp): void {
  const loads: Promise<unknown>[] = [
    qem.portfolio.portfolio.load(),
    // The catalogue itself asks for its prices only when its products are there.
    qem.priceportfolio.priceportfolio.load(),
  ];
  if (document.documentElement.classList.contains("start-shop")) {
    for (const category of app.getBrandingValue<readonly Category[]>(["productCategories"], [])) {
      loads.push(fetchPicture(`category_${category?.id.split(".").at(-1)}`));
    }
  }
  for (const load of loads) load.catch(() => undefined);
}

async function fetchPicture(presentationType: string): Promise<void> {
  const href = await getTilePictureUrl(presentationType, "SMALL");
  if (!href) return;
  document.head.append(
    Object.assign(document.createElement("link"), { rel: "preload", as: "image", href }),
  );
}
