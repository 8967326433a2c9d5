import { focusFirstHeading, isShown } from "../../utils/focusFirstHeading";

/** Milliseconds that a screen may take to show its heading. */
const PATIENCE = 3000;

/**
 * Gives the focus to the new screen's heading, since what had it goes with the old screen. At first the old
 * heading may still be there: when it goes as well, the next one gets the focus. Returns a function that stops this.
 */
export function focusHeading(): () => void {
  const attempt = () => {
    const { activeElement } = document;
    if (!activeElement || activeElement === document.body || !isShown(activeElement)) {
      focusFirstHeading();
    }
  };
  // On its way from one field to the next, nothing has the focus either.
  const observer = new MutationObserver(() => setTimeout(attempt));
  const timer = setTimeout(() => stop(), PATIENCE);
  const stop = () => {
    observer.disconnect();
    clearTimeout(timer);
  };
  observer.observe(document.body, { childList: true, subtree: true, attributeFilter: ["class"] });
  attempt();
  return stop;
}
