export const isShown = (element: Element): boolean => element.getClientRects().length > 0;

/** Lets a screen reader tell what is new, and the Tab key go on from there. */
export function focusFirstHeading(root: ParentNode = document): void {
  const heading = [...root.querySelectorAll("h1")].find(isShown);
  if (!heading) return;
  heading.tabIndex = -1;
  heading.style.outline = "none";
  heading.focus({ preventScroll: true });
}
