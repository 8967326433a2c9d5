import type { Composition } from "@/composer/composition/Composition";
import type { Page } from "@/composer/composition/Page";
import type { PageGroup } from "@/composer/composition/PageGroup";
import type { Editor } from "@/composer/editor/Editor";
import type { Point } from "@/zirca/math/Point";

// Positions are window pixels.

export function isInside(element: Element, position: Point): boolean {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  const [x, y] = [position.getX(), position.getY()];
  return x >= left && x <= right && y >= top && y <= bottom;
}

export function findPageAt(editor: Editor, position: Point): Page | undefined {
  return editor
    .getViewPages()
    .find((page) => editor.getPageBounds(page, "window").contains(position));
}

/** In the book's overview, whose list has one item for each page group. */
export function findOverviewItemAt(
  composition: Composition | null,
  position: Point,
): { readonly pageGroup: PageGroup; readonly isLeftHalf: boolean } | null {
  const list = document.querySelector(".viewList");
  if (!list || !isInside(list, position)) return null;
  const items = [...list.querySelectorAll(".viewListItem")];
  const index = items.findIndex((item) => isInside(item, position));
  const pageGroup = composition?.getPageGroups()[index];
  if (!pageGroup) return null;
  const { left, width } = items[index].getBoundingClientRect();
  return { pageGroup, isLeftHalf: position.getX() <= left + width / 2 };
}
