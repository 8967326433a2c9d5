/** Milliseconds that a screen may take to show its heading. */
const PATIENCE = 3000;

/**
 * What had the focus went with the old screen. Hands it to the heading of the new one, so that a screen
 * reader tells where the user is, and the Tab key goes on from there. Returns what calls that off.
 */
export function focusHeading(root: HTMLElement = document.body): () => void {
  const attempt = () => {
    if (document.activeElement !== document.body) return;
    const heading = [...root.querySelectorAll("h1")].find((h1) => h1.getClientRects().length > 0);
    if (!heading) return;
    stop();
    heading.tabIndex = -1;
    heading.style.outline = "none";
    heading.focus({ preventScroll: true });
  };
  const observer = new MutationObserver(attempt);
  const timer = setTimeout(() => stop(), PATIENCE);
  const stop = () => {
    observer.disconnect();
    clearTimeout(timer);
  };
  observer.observe(root, { childList: true, subtree: true, attributeFilter: ["class"] });
  attempt();
  return stop;
}
