import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import { PictureElement } from "../composition/PictureElement";
import { TextElement } from "../composition/TextElement";

/** For an element that the customer is about to place by hand, which ends the page's automatic layout. */
export function takeOver(element: PageElement): void {
  if (element.isAutoLayouted()) liftTexts(element.getPage());
  element.manuallyEdited();
}

/**
 * Automatic layouts stack their texts below their photos, beside which they stand. Once one can be moved onto the other,
 * the text would vanish, also in print.
 */
export function liftTexts(page: Page): void {
  if (page.getLayoutId() === null) return;
  const stack = page.getPageElements();
  const lowestText = stack.findIndex((element) => element instanceof TextElement);
  const highestPicture = stack.findLastIndex((element) => element instanceof PictureElement);
  if (lowestText < 0 || highestPicture < lowestText) return;
  for (const picture of page.getPictureElements().reverse()) picture.sendToBack();
}
