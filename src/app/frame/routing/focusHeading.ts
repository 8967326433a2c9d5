import { focusFirstHeading, isShown } from "../../utils/focusFirstHeading";

/** Milliseconds that a screen may take to show its heading. */
const PATIENCE = 3000;

/**
 * What had the focus goes with the old screen. Hands it to the heading of the new one. Until the time is up,
 * that heading may go as well: the old screen's is still there at first. Returns what calls that off.
 */
export function focusHeading(root: HTMLElement = document.body): () => void {
  const attempt = () => {
    const { activeElement } = document;
    if (!activeElement || activeElement === document.body || !isShown(activeElement)) {
      focusFirstHeading(root);
    }
  };
  // On its way from one field to the next, nothing has the focus either.
  const observer = new MutationObserver(() => setTimeout(attempt));
  const timer = setTimeout(() => stop(), PATIENCE);
  const stop = () => {
    observer.disconnect();
    clearTimeout(timer);
  };
  observer.observe(root, { childList: true, subtree: true, attributeFilter: ["class"] });
  attempt();
  return stop;
}
