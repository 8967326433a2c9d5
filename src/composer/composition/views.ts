import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { Page } from "./Page";
import type { PageElement } from "./PageElement";

/** What pages and elements ask of a view, to tell where they stand in it. */
export interface PageView {
  getMainPageGroupArea(item: PageElement | Page): PageViewArea | null;
}

/** The place of a page group in a view. */
export interface PageViewArea {
  /** From the page group's coordinates to those of the view. */
  getViewTransformWithSourceArea(): AffineTransform;
}
