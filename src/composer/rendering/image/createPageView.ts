/*
 * Builds a view of exactly the page's size, with a single area that shows the part of the group
 * within the page's bounds.
 */
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Page } from "../../composition/Page";
import type { PageGroup } from "../../composition/PageGroup";
import { PageGroupArea } from "../../model/areas/PageGroupArea";
import { EMPTY_NAME } from "../../model/View";
import { View2D, type View2DOptions } from "../../model/View2D";

/** A view of what a page group shows in the place of the page. */
export function createPageView(page: Page, pageGroup: PageGroup, options?: View2DOptions): View2D {
  const width = page.getWidth();
  const height = page.getHeight();
  // Given by its centre: a page of 200 by 100 gets (100, 50) and so fills the view from corner to
  // corner.
  const target = new Rectangle(width / 2, height / 2, width, height);
  const area = new PageGroupArea(target, pageGroup, page.getBounds());
  return new View2D(EMPTY_NAME, page.getSize(), [area], options);
}
