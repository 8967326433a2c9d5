import type { Composition } from "./Composition";
import { TextElementLayout } from "./layout/TextElementLayout";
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

  fitSpineText(target);
  fitLetters(target, source);
  return changes;
}

/** Letters grow with their slot unless the customer has chosen their size. */
function fitLetters(target: Composition, source: Composition): void {
  for (const text of target.getTextElements()) {
    const former = source.getElementById(text.getId());
    if (!(former instanceof TextElement)) continue;
    const [given, present] = [former, text].map(getSlotFontSize);
    if (!given || !present || former.getDocument()?.getSmallestFontSize() !== given) continue;
    text.scaleFontSize(present / given);
    text.autoSize();
  }
}

function getSlotFontSize(text: TextElement): number | null {
  const slot = text.getPage().getLayout()?.getClosestElementLayoutToElement(text);
  return slot instanceof TextElementLayout ? slot.getFontSize() : null;
}
