import { NavigationEnd, NavigationError, type Router } from "@angular/router";
import type { ConfirmService } from "../../services/dialog/ConfirmService";

/** Leaves the user with a screen, and with a way on, when a navigation comes to nothing. */
export function watchNavigation(
  router: Pick<Router, "events" | "navigateByUrl">,
  confirm: Pick<ConfirmService, "alert" | "confirm">,
): void {
  let isScreenShown = false;

  const offerRetry = async (url: string) => {
    const message = nuvel.message("app.navigation.failed.text");
    try {
      // With nothing behind the question there is nothing to go back to.
      const retry = nuvel.message("app.navigation.failed.retry");
      await (isScreenShown
        ? confirm.confirm(message, undefined, retry)
        : confirm.alert(message, undefined, retry));
    } catch {
      return;
    }
    await router.navigateByUrl(url);
  };

  router.events.subscribe((event) => {
    if (event instanceof NavigationEnd) isScreenShown = true;
    else if (event instanceof NavigationError) offerRetry(event.url);
  });
}
