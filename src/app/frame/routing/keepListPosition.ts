import { NavigationEnd, NavigationStart, type Router } from "@angular/router";

/** The scrolled part of a screen that lists products. */
const findList = () => document.querySelector("product-list, nav-page")?.closest(".page-content");

/** Who goes back to a list of products finds it as far down as before, be it by the browser or by a button of ours. */
export function keepListPosition(router: Pick<Router, "events" | "url">): void {
  const positions = new Map<string, number>();
  let lastList = "";
  let isReturn = false;

  router.events.subscribe((event) => {
    if (event instanceof NavigationStart) {
      const list = findList();
      if (list) {
        lastList = router.url;
        positions.set(lastList, list.scrollTop);
      }
      // Only the browser's history leads to an entry that was shown before.
      isReturn = event.restoredState != null || (!list && event.url === lastList);
    } else if (event instanceof NavigationEnd && isReturn) {
      const position = positions.get(event.urlAfterRedirects) ?? 0;
      // The products are there by then, and nobody has seen the top yet.
      requestAnimationFrame(() => findList()?.scrollTo(0, position));
    }
  });
}
