export const isShown = (element: Element): boolean => element.getClientRects().length > 0;

/**
 * Of the topmost dialog, else of the page, which lies out of reach below one. Lets a screen reader tell what is new, and
 * the Tab key go on from there.
 */
export function focusFirstHeading(): void {
  const dialog = nuvel.ui.layers.getModalLayers().at(-1)?.getModalElement?.();
  const heading = [...(dialog ?? document).querySelectorAll("h1")].find(isShown);
  if (!heading) return;
  heading.tabIndex = -1;
  heading.style.outline = "none";
  heading.focus({ preventScroll: true });
}
