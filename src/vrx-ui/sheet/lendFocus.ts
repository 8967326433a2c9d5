/**
 * Takes the focus into a menu or sheet. The returned function gives it back, unless it has been taken
 * elsewhere meanwhile. It returns false when what had the focus is gone or out of sight.
 */
export function lendFocus(panel: HTMLElement): () => boolean {
  const previous = document.activeElement;
  if (!panel.contains(previous)) {
    (panel.querySelector<HTMLElement>("[role=menu]") ?? panel).focus({ preventScroll: true });
    scrollPage(Math.min(0, panel.getBoundingClientRect().top));
  }
  return () => {
    const { activeElement, body } = document;
    const isLent = panel.contains(activeElement) || activeElement === body;
    if (!isLent || previous === body || !(previous instanceof HTMLElement)) return true;
    previous.focus({ preventScroll: true });
    scrollPage(Math.max(0, previous.getBoundingClientRect().bottom - innerHeight));
    return document.activeElement === previous;
  };
}

/** Zoomed in far, the page is higher than the window. A focus that scrolls would also move what slides inside of it. */
function scrollPage(distance: number): void {
  if (distance !== 0) scrollBy(0, distance);
}
