import type { Composition } from "@/composer/composition/Composition";
import { type Page, PageRestriction } from "@/composer/composition/Page";
import type { PictureElement } from "@/composer/composition/PictureElement";
import type { Editor } from "@/composer/editor/Editor";
import type { Picture } from "@/picture/Picture";
import type { Point } from "@/zirca/math/Point";

export function findPageInOverview(
  list: HTMLElement,
  composition: Composition,
  { x, y }: Point,
): Page | null {
  const holds = (element: Element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    return x >= left && x <= right && y >= top && y <= bottom;
  };
  const items = holds(list) ? [...list.querySelectorAll(".viewListItem")] : [];
  const index = items.findIndex(holds);
  const pages = composition.getPageGroups()[index]?.getPages();
  if (!pages) return null;
  const { left, width } = items[index].getBoundingClientRect();
  return pages.at(x < left + width / 2 ? 0 : -1) ?? null;
}

function isFull(page: Page): boolean {
  return (
    page.isRestricted(PageRestriction.ADD_PICTURES) && page.getEmptyPictureElements().length === 0
  );
}

/** Gives a full page a place for one more picture, where the retailer also offers layouts with that many. */
export function makeRoom(page: Page): boolean {
  if (!isFull(page)) return true;
  if (!page.isAutoLayouting()) return false;
  const place = page.withoutLayouting(() => page.addPictureElement());
  const group = page
    .getLayoutGroups()
    .find((offered) => offered.getSuitableLayouts(page, true).length > 0);
  if (group) page.setLayoutGroup(group);
  else page.withoutLayouting(() => place.remove());
  return group !== undefined;
}

/** A full page takes the picture only in exchange for its only one. */
export function placePictureOnPage(
  editor: Editor,
  picture: Picture,
  page: Page,
  position?: Point | null,
): PictureElement | null {
  if (isFull(page)) {
    const elements = page.getPictureElements();
    return elements.length === 1 ? elements[0].setPicture(picture) : null;
  }
  const element = page.addPicture(picture);
  const bounds = editor.getPageBounds(page, "window");
  if (position && !page.isAutoLayouting() && bounds.getWidth() > 0 && bounds.getHeight() > 0) {
    const scale = page.getWidth() / bounds.getWidth();
    element.setPosition((position.x - bounds.getX()) * scale, (position.y - bounds.getY()) * scale);
  }
  return element;
}
