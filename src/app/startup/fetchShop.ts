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
      const name = category?.id.split(".").at(-1);
      loads.push(qem.presentation.presentationService.loadPresentationModel(`category_${name}`));
    }
  }
  for (const load of loads) load.catch(() => undefined);
}
