const FOCUSABLE =
  "a[href], button, input, select, textarea, [contenteditable], [tabindex]:not([tabindex='-1'])";

/** All that the Tab key reaches inside the element, as it stands in the markup. */
export function findFields(parent: Element): HTMLElement[] {
  return [...parent.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (field) =>
      field.tabIndex >= 0 && !field.matches(":disabled") && field.getClientRects().length > 0,
  );
}

/** The fields in the order in which the Tab key leads there. A row of buttons may be read as it is seen. */
export function findTabStops(parent: Element): HTMLElement[] {
  return findFields(parent).sort(compareInRow);
}

/** Whether another stop inside the element comes next. */
export function tabStaysIn(element: Element, { shiftKey }: KeyboardEvent): boolean {
  const stops = findTabStops(element);
  if (shiftKey) stops.reverse();
  const focused = document.activeElement as HTMLElement;
  const ahead = shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  return stops.includes(focused)
    ? focused !== stops.at(-1)
    : element.contains(focused) &&
        stops.some((stop) => focused.compareDocumentPosition(stop) & ahead);
}

function compareInRow(a: Element, b: Element): number {
  const row = a.parentElement;
  if (!row || row !== b.parentElement) return 0;
  const isReadAsSeen = getComputedStyle(row).getPropertyValue("reading-flow") === "flex-visual";
  return isReadAsSeen ? getOrder(a) - getOrder(b) : 0;
}

const getOrder = (element: Element) => Number(getComputedStyle(element).order);
