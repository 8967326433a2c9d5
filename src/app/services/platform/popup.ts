export type PopupTriggers = NonNullable<Parameters<qem.popupwindow.AbstractPopupWindow["open"]>[3]>;

/**
 * "replaced": the popup was asked for again while it was open, and that later call learns the end.
 * "refused": the browser opens it only at the press of a button.
 */
export type PopupEnd = "success" | "failure" | "closed" | "replaced" | "refused";

const FEATURES = "scrollbars=yes";

let endOpenPopup: ((end: PopupEnd) => void) | undefined;

/** Regular expressions of the URLs that end a popup. An empty one never matches. */
export function popupTriggers(successTrigger: string, failureTrigger: string): PopupTriggers {
  return { successTrigger, successActivity: "", failureTrigger, failureActivity: "" };
}

/** Shows somebody else's page in the runtime's one popup, by default over the whole window. */
export function runPopup(
  url: string,
  triggers?: PopupTriggers,
  bounds: nuvel.Dimension | nuvel.Insets = nuvel.Insets.NONE,
): Promise<PopupEnd> {
  const popup = qem.runtime.Runtime.get().getPopupWindow();
  endOpenPopup?.("replaced");
  return new Promise((resolve) => {
    endOpenPopup = resolve;
    // The popup drops its listeners when it ends.
    popup.onPopupClosedByTrigger().add((isSuccess) => resolve(isSuccess ? "success" : "failure"));
    popup.onPopupClosedByUser().add(() => resolve(popup.wasRefused() ? "refused" : "closed"));
    popup.open(url, bounds, FEATURES, triggers);
  });
}

/** At the press that asks for a page whose URL the server is still to tell. `dropPopup` must follow. */
export function preparePopup(bounds: nuvel.Dimension | nuvel.Insets): void {
  const text = nuvel.message("app.loading.defaultMessage");
  qem.runtime.Runtime.get().getPopupWindow().prepare(text, bounds, FEATURES);
}

/** Closes the prepared popup if it is still empty. */
export function dropPopup(): void {
  qem.runtime.Runtime.get().getPopupWindow().dropPrepared();
}

/**
 * A browser opens a window only within seconds of a press, which may lie too far back: photos were uploaded since. It is
 * then opened at the press that answers `ask`.
 */
export async function openAtPress<End>(
  open: () => End | Promise<End>,
  ask: () => Promise<unknown>,
): Promise<End> {
  const end = await open();
  if (end !== "refused") return end;
  await ask();
  return open();
}
