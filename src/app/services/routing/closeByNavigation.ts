import { type Injector, NgZone } from "@angular/core";
import { NavigationStart, type Router } from "@angular/router";

/** Back and Forward end the topmost layer, and leave the screen only where none is open. Others leave them all. */
export function closeByNavigation(
  router: Pick<Router, "events" | "currentNavigation">,
  injector: Injector,
): void {
  const { layers } = nuvel.ui;
  const zone = injector.get(NgZone);
  layers.run = (work) => zone.run(work);
  router.events.subscribe((event) => {
    if (!(event instanceof NavigationStart)) return;
    // Only Back and Forward lead to an entry that was shown before.
    if (event.restoredState != null && layers.end("back")) router.currentNavigation()?.abort();
    else layers.leave("leave");
  });
}
