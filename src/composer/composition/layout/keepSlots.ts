import type { PageElement } from "../PageElement";
import type { TextElement } from "../TextElement";
import { getTargetContent, isPageGroup, type LayoutTarget } from "./LayoutTarget";
import type { PageElementLayout } from "./PageElementLayout";
import type { PageLayout } from "./PageLayout";
import { getSlotDistance } from "./slotDistance";
import { TextElementLayout } from "./TextElementLayout";

/** The place of a picture may reach up to the trim line, where a text would lose letters. */
const TEXT_MARGIN = 0.02;

export function placeInPictureSlot(
  text: TextElement,
  slot: PageElementLayout,
  isSpread: boolean,
): void {
  slot.applyToDifferentElementType(text, isSpread);
  text.correctForBleed(TEXT_MARGIN);
}

/**
 * Lays a target out anew by a layout that suits it: its slots have other sizes now, but the elements stay in them, and
 * the texts keep their look.
 */
export function keepSlots(layout: PageLayout, target: LayoutTarget): void {
  const { pictures, texts } = getTargetContent(target);
  const isSpread = isPageGroup(target);
  const free = new Set<PageElementLayout>(layout.getPictureElementLayouts());
  for (const [picture, slot] of findSlots(pictures, free, target)) slot.apply(picture, isSpread);

  for (const slot of layout.getTextElementLayouts()) free.add(slot);
  for (const [text, slot] of findSlots(texts, free, target)) {
    if (slot instanceof TextElementLayout) slot.place(text, isSpread);
    else placeInPictureSlot(text, slot, isSpread);
  }
}

/** Takes a free slot for each element, the nearest pairs first. */
function findSlots<Element extends PageElement>(
  elements: readonly Element[],
  free: Set<PageElementLayout>,
  target: LayoutTarget,
): Map<Element, PageElementLayout> {
  const pairs = elements.flatMap((element) =>
    [...free].map((slot) => ({ element, slot, distance: getSlotDistance(slot, element, target) })),
  );
  const found = new Map<Element, PageElementLayout>();
  for (const { element, slot } of pairs.sort((a, b) => a.distance - b.distance)) {
    if (found.has(element) || !free.delete(slot)) continue;
    found.set(element, slot);
  }
  return found;
}
