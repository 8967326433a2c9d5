import type { PageElement, PageElementClass } from "./PageElement";

/** Back to front; elements of the same order stay as they are listed. */
export function sortByOrder(elements: readonly PageElement[]): PageElement[] {
  return elements.toSorted((a, b) => a.getEffectiveOrder() - b.getEffectiveOrder());
}

/** A new list, of all elements when no kind is given. */
export function filterByKind<Element extends PageElement>(
  elements: readonly PageElement[],
  kind?: PageElementClass<Element> | null,
): Element[] {
  return elements.filter((element): element is Element => !kind || element instanceof kind);
}

/** The stack runs from back to front. No element passes one whose order is locked. */
export function bringToFront(element: PageElement, stack: readonly PageElement[]): void {
  const barrier = element.getTopMostElement(stack);
  if (barrier === null) element.setOrder(stack.at(-1)!.getEffectiveOrder() + 1);
  else if (barrier !== element) renumber(stack, element, barrier, 0);
}

export function sendToBack(element: PageElement, stack: readonly PageElement[]): void {
  const barrier = element.getBottomMostElement(stack);
  if (barrier === null) element.setOrder(stack[0].getEffectiveOrder() - 1);
  else if (barrier !== element) renumber(stack, element, barrier, 1);
}

/** Numbers the stack from 0, with the element just below (0) or above (1) the barrier. */
function renumber(
  stack: readonly PageElement[],
  element: PageElement,
  barrier: PageElement,
  side: 0 | 1,
): void {
  const elements = stack.filter((other) => other !== element);
  elements.splice(elements.indexOf(barrier) + side, 0, element);
  for (const [order, each] of elements.entries()) each.setOrder(order);
}
