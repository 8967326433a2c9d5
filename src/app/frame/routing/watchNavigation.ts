import { NavigationEnd, NavigationError, type Router } from "@angular/router";
import type { ConfirmService } from "../../services/dialog/ConfirmService";

/** Leaves the user with a screen, and with a way on, when a navigation comes to nothing. */
export function watchNavigation(
  router: Pick<Router, "events" | "navigateByUrl">,
  confirm: Pick<ConfirmService, "alert" | "confirm">,
): void {
  let isScreenShown = false;
  let failedUrl = "";

  const offerWayOn = async (url: string) => {
    // A newer version may have taken the place of the one that this page belongs to.
    const needsReload = url === failedUrl;
    failedUrl = url;
    const message = nuvel.message("app.navigation.failed.text");
    const answer = nuvel.message(`app.navigation.failed.${needsReload ? "reload" : "retry"}`);
    try {
      // With nothing behind the question there is nothing to go back to.
      await (isScreenShown
        ? confirm.confirm(message, undefined, answer)
        : confirm.alert(message, undefined, answer));
    } catch {
      return;
    }
    if (needsReload) {
      location.hash = url;
      location.reload();
    } else await router.navigateByUrl(url);
  };

  router.events.subscribe((event) => {
    if (event instanceof NavigationEnd) {
      isScreenShown = true;
      failedUrl = "";
    } else if (event instanceof NavigationError) offerWayOn(event.url);
  });
}
