/**
 * Takes the focus into a menu or sheet. The returned function gives it back, unless it has been taken
 * elsewhere meanwhile.
 */
export function lendFocus(panel: HTMLElement): () => void {
  const previous = document.activeElement;
  if (!panel.contains(previous)) {
    (panel.querySelector<HTMLElement>("[role=menu]") ?? panel).focus({ preventScroll: true });
    scrollPage(Math.min(0, panel.getBoundingClientRect().top));
  }
  return () => {
    const isLent =
      panel.contains(document.activeElement) || document.activeElement === document.body;
    if (!isLent || !(previous instanceof HTMLElement)) return;
    previous.focus({ preventScroll: true });
    scrollPage(Math.max(0, previous.getBoundingClientRect().bottom - innerHeight));
  };
}

/** Zoomed in far, the page is higher than the window. A focus that scrolls would also move what slides inside of it. */
function scrollPage(distance: number): void {
  if (distance !== 0) scrollBy(0, distance);
}
