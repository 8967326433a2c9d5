import { readEntry } from "./entry";

/** To the screen before this one. Opened anew where it lies below, it would have the browser's Back lead here again. */
export function stepBack(url: string, open: () => unknown): void {
  if (readEntry(history).previousUrl !== url) {
    open();
    return;
  }
  // The router takes the step for the customer's own, which would only close what is open.
  nuvel.ui.layers.leave("leave");
  history.back();
}
