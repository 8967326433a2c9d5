/**
 * Takes the focus into a menu or sheet. The returned function gives it back, unless it has been taken
 * elsewhere meanwhile.
 */
export function lendFocus(panel: HTMLElement): () => void {
  const previous = document.activeElement;
  if (!panel.contains(previous)) {
    (panel.querySelector<HTMLElement>("[role=menu]") ?? panel).focus({ preventScroll: true });
  }
  return () => {
    const isLent =
      panel.contains(document.activeElement) || document.activeElement === document.body;
    if (isLent && previous instanceof HTMLElement) previous.focus({ preventScroll: true });
  };
}
