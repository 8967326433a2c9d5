const layers =
  ".ngdialog:not(.ngdialog-closing), .nuvel-ui-modal-layer, .nuvel-ui-auto-close-layer";

/** Whatever opens above the screens joins the end of the page. */
export const findTopmostLayer = (): Element | undefined =>
  [...document.querySelectorAll(layers)].at(-1);

/**
 * Gives Escape and Tab to the topmost layer alone. By itself the dialog library answers Escape also under a
 * dialog of the older toolkit, and lets the focus leave a dialog once another above it has closed. Also keeps
 * a key that is held down from answering the dialog that it has opened.
 */
export function watchDialogKeys(dismiss: (dialogId: string) => void): void {
  let pressedIn: EventTarget | null = null;
  const handleKey = (event: KeyboardEvent) => {
    if (!event.repeat) pressedIn = event.target;
    else if (event.target !== pressedIn && (event.key === "Enter" || event.key === " ")) {
      event.preventDefault();
      event.stopImmediatePropagation();
      return;
    }
    const topmost = findTopmostLayer();
    if (event.isComposing || !topmost?.matches(".ngdialog")) return;
    if (event.key === "Escape") {
      event.stopImmediatePropagation();
      dismiss(topmost.id);
    } else if (event.key === "Tab") keepFocusIn(topmost, event);
  };
  window.addEventListener("keydown", handleKey, { capture: true });
}

function keepFocusIn(dialog: Element, event: KeyboardEvent): void {
  const stops = nuvel.ui.findTabStops(dialog);
  if (event.shiftKey) stops.reverse();
  const focused = document.activeElement as HTMLElement;
  const ahead = event.shiftKey
    ? Node.DOCUMENT_POSITION_PRECEDING
    : Node.DOCUMENT_POSITION_FOLLOWING;
  const staysInside = stops.includes(focused)
    ? focused !== stops.at(-1)
    : dialog.contains(focused) &&
      stops.some((stop) => focused.compareDocumentPosition(stop) & ahead);
  if (staysInside) {
    // The dialog's fields still hear of the key, but not a modal dialog underneath, which would cancel it.
    dialog.addEventListener("keydown", (key) => key === event && key.stopPropagation(), {
      once: true,
    });
    return;
  }
  event.preventDefault();
  event.stopImmediatePropagation();
  stops[0]?.focus();
}
