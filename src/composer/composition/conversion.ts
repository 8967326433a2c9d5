import type { Composition } from "./Composition";
import type { Page } from "./Page";
import { isBookType } from "./ProductType";
import { CoverType } from "./simpleBookDefinition";
import { fitSpineText } from "./spineText";
import { TextElement } from "./TextElement";

/** What a conversion did on its own, and the customer should be told. */
export const AutomaticCompositionChange = {
  COVER_CONTENT_REMOVED: "COVER_CONTENT_REMOVED",
} as const;
export type AutomaticCompositionChange =
  (typeof AutomaticCompositionChange)[keyof typeof AutomaticCompositionChange];

/** Carries a design into a freshly built composition, page by page. The source stays as it is. */
export function convert(target: Composition, source: Composition): AutomaticCompositionChange[] {
  const changes: AutomaticCompositionChange[] = [];
  const pages = target.getPages();
  const sources = source.getPages();

  if (isBookType(target.getProductType())) {
    const hadCover = source.getCoverType() === CoverType.DESIGNABLE;
    if (hadCover && !target.hasCoverSpread()) {
      const cover = sources.shift();
      if (cover && !cover.isEmpty()) changes.push(AutomaticCompositionChange.COVER_CONTENT_REMOVED);
    } else if (!hadCover && target.hasCoverSpread() && pages.length > 0) {
      sources.unshift(pages[0].clone());
    }
  }

  const hasFixedLastPage = target.hasFixedLastPage();
  const count = Math.min(pages.length, sources.length) - (hasFixedLastPage ? 1 : 0);
  for (let index = 0; index < count; index++) pages[index].convertTo(sources[index]);
  if (hasFixedLastPage && sources.length > 0) pages.at(-1)!.convertTo(sources.at(-1)!);
  const inner = source.getPages().filter((page) => !page.isCover());
  carryBackgroundOn(inner, pages.slice(count, hasFixedLastPage ? -1 : undefined));

  fitLetters(target, source);
  fitSpineText(target);
  return changes;
}

/** Pages that come later get the background that all others have, or all others' spreads. */
export function carryBackgroundOn(others: readonly Page[], added: readonly Page[]): void {
  for (const getOwner of [(page: Page) => page, (page: Page) => page.getPageGroup()]) {
    const [shared, ...more] = others.map((page) => getOwner(page).getBackground());
    if (!shared || !more.every((background) => shared.equals(background))) continue;
    for (const page of added) {
      if (!getOwner(page).getBackground()) getOwner(page).setBackground(shared);
    }
  }
}

/** Texts that had room for their letters have it in their new places, too. */
function fitLetters(target: Composition, source: Composition): void {
  for (const text of target.getTextElements()) {
    const original = source.getElementById(text.getId());
    if (original instanceof TextElement && !original.isOverflow()) text.shrinkToFit();
  }
}
