import type { Page } from "../page/page";
import { GridPageLayouter } from "./grid-page-layouter";

export { GridPageLayouter };

/** Null for a page that the customer lays out. The grid editor marks the items that it makes. */
export function getPageLayouter(page: Page): GridPageLayouter | null {
  const metaInfo = page.getComposition()?.getCartItem()?.getCompositionMetaInfo();
  const isGrid = metaInfo?.["forceGridPageLayout"] === true || page.hasTag("gridPageLayout");
  return isGrid ? new GridPageLayouter() : null;
}
