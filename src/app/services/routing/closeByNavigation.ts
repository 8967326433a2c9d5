import { NavigationStart, type Router } from "@angular/router";
import type { Subscription } from "rxjs";

/**
 * Closes what lies above a screen when the screen is left. Back does nothing more where `close` tells that there was
 * something to close.
 */
export function closeByNavigation(
  router: Pick<Router, "events" | "currentNavigation">,
  close: (isBack: boolean) => boolean,
): Subscription {
  return router.events.subscribe((event) => {
    if (!(event instanceof NavigationStart)) return;
    // Only Back and Forward lead to an entry that was shown before.
    const isBack = event.restoredState != null;
    if (close(isBack) && isBack) router.currentNavigation()?.abort();
  });
}
