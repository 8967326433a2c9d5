import type { Page } from "../Page";
import type { PageGroup } from "../PageGroup";
import type { PictureElement } from "../PictureElement";
import type { TextElement } from "../TextElement";

/** What a layout is applied to: a page, or a whole spread for a multipage layout. */
export type LayoutTarget = Page | PageGroup;

/** By its operations, since pages and spreads import the layouts. */
export function isPageGroup(target: LayoutTarget): target is PageGroup {
  return "getPages" in target;
}

/** What a target offers to the slots of a layout. Taken once for all the layouts that are rated. */
export interface TargetContent {
  readonly target: LayoutTarget;
  /** Empty ones included. */
  readonly pictures: readonly PictureElement[];
  readonly filledPictures: readonly PictureElement[];
  /** Without the text on the spine, which has a place of its own. */
  readonly texts: readonly TextElement[];
}

export function getTargetContent(target: LayoutTarget): TargetContent {
  const pictures = target.getPictureElements();
  return {
    target,
    pictures,
    filledPictures: pictures.filter((element) => !element.isEmpty()),
    texts: target.getTextElements().filter((element) => !element.isSpineText()),
  };
}
