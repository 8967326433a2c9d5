import type { PageElement, PageElementClass } from "./PageElement";
import { PictureElement } from "./PictureElement";
import { TextElement } from "./TextElement";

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
  else if (barrier !== element) renumber(stack, [element], barrier, 0);
}

export function sendToBack(element: PageElement, stack: readonly PageElement[]): void {
  const barrier = element.getBottomMostElement(stack);
  if (barrier === null) element.setOrder(stack[0].getEffectiveOrder() - 1);
  else if (barrier !== element) renumber(stack, [element], barrier, 1);
}

/** Also past elements whose order is locked. Only the texts that no photo hides stay in front of a new one. */
export function putOnTop(element: PageElement, stack: readonly PageElement[]): void {
  const others = stack.filter((other) => other !== element);
  const readable = element instanceof PictureElement ? findReadableTexts(others) : [];
  let order = others.at(-1)?.getEffectiveOrder() ?? 0;
  for (const moved of [element, ...readable]) moved.setOrder(++order);
}

function findReadableTexts(stack: readonly PageElement[]): PageElement[] {
  const isHidden = (text: PageElement, index: number) => {
    const corners = text.getAbsoluteRotatedRectangle().getCorners();
    return filterByKind(stack.slice(index + 1), PictureElement)
      .map((photo) => photo.getAbsoluteRotatedRectangle())
      .some((area) => corners.every((corner) => area.contains(corner)));
  };
  return stack.filter((each, index) => each instanceof TextElement && !isHidden(each, index));
}

/** Puts texts that lie below a photo directly above the highest one. */
export function liftTexts(texts: readonly TextElement[], stack: readonly PageElement[]): void {
  const highest = stack.findLastIndex((element) => element instanceof PictureElement);
  const lifted = stack
    .slice(0, highest)
    .filter((element) => element instanceof TextElement && texts.includes(element));
  if (lifted.length > 0) renumber(stack, lifted, stack[highest], 1);
}

/** Numbers the stack from 0, with the moved elements just below (0) or above (1) the barrier. */
function renumber(
  stack: readonly PageElement[],
  moved: readonly PageElement[],
  barrier: PageElement,
  side: 0 | 1,
): void {
  const elements = stack.filter((element) => !moved.includes(element));
  elements.splice(elements.indexOf(barrier) + side, 0, ...moved);
  for (const [order, element] of elements.entries()) element.setOrder(order);
}
