import { NavigationEnd, NavigationStart, type Router } from "@angular/router";
import { readEntry } from "../../services/routing/entry";

/** The scrolled part of a screen that lists products. */
const findList = () => document.querySelector("product-list, nav-page")?.closest(".page-content");

/** Going back to a list of products, by the browser or a button of ours, shows it as far down as before. */
export function keepListPosition(router: Pick<Router, "events" | "url">): void {
  const positions = new Map<string, number>();
  let isReturn = false;

  router.events.subscribe((event) => {
    if (event instanceof NavigationStart) {
      const list = findList();
      if (list) positions.set(router.url, list.scrollTop);
      // Breadcrumbs lead to the list below as a new screen.
      isReturn = event.restoredState != null || event.url === readEntry(history).previousUrl;
    } else if (event instanceof NavigationEnd && isReturn) {
      const position = positions.get(event.urlAfterRedirects) ?? 0;
      // The products are there by then, and nobody has seen the top yet.
      requestAnimationFrame(() => findList()?.scrollTo(0, position));
    }
  });
}
