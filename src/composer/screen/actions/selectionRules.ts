import type { PageElement } from "../../composition/PageElement";
import { PictureElement } from "../../composition/PictureElement";

export function getPictures(elements: readonly PageElement[]): PictureElement[] {
  return elements.filter((element) => element instanceof PictureElement);
}

/** False without any element. */
export function areAllPictures(
  elements: readonly PageElement[],
  test: (element: PictureElement) => boolean,
): boolean {
  return (
    elements.length > 0 &&
    elements.every((element) => element instanceof PictureElement && test(element))
  );
}

/** Whether there is just one element, which may be moved and resized. */
export function isOneReshapable(elements: readonly PageElement[]): boolean {
  return elements.length === 1 && elements[0].isAllowed("move") && elements[0].isAllowed("resize");
}
