import { NavigationEnd, NavigationError, type Router } from "@angular/router";
import type { ConfirmService } from "../../services/dialog/ConfirmService";
import { reloadWithoutAsking, unsavedWork } from "../../services/unsavedWork";

/** Leaves the user with a screen, and with a way on, when a navigation comes to nothing. */
export function watchNavigation(
  router: Pick<Router, "events" | "navigateByUrl">,
  confirm: Pick<ConfirmService, "alert" | "confirm">,
): void {
  let isScreenShown = false;
  let failedUrl = "";

  /** With nothing behind the question there is nothing to go back to. */
  const ask = (key: string, answer: string) => {
    const [message, button] = [key, answer].map((name) =>
      nuvel.message(`app.navigation.failed.${name}`),
    );
    const question = isScreenShown
      ? confirm.confirm(message!, undefined, button)
      : confirm.alert(message!, undefined, button);
    return question.catch(() => false);
  };

  const offerWayOn = async (url: string) => {
    const isOffline = !(await isServerReachable());
    const hasFailedAgain = !isOffline && url === failedUrl;
    failedUrl = isOffline ? "" : url;
    if (!hasFailedAgain) {
      if (await ask(isOffline ? "offline" : "text", "retry")) await router.navigateByUrl(url);
      return;
    }
    // A newer version may have taken the place of the one that this page belongs to.
    if (!(await ask(unsavedWork.exists() ? "lostWork" : "again", "reload"))) return;
    location.hash = url;
    reloadWithoutAsking();
  };

  router.events.subscribe((event) => {
    if (event instanceof NavigationEnd) {
      isScreenShown = true;
      failedUrl = "";
    } else if (event instanceof NavigationError) offerWayOn(event.url);
  });
}

async function isServerReachable(): Promise<boolean> {
  try {
    await fetch(document.baseURI, { method: "HEAD", cache: "no-store" });
    return true;
  } catch {
    return false;
  }
}
