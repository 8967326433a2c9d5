import type { Arrangement } from "../arranging/core/arrangement";
import type { LayoutMapping } from "../arranging/smartpage/layout-mapping";
import type { Composition } from "../composition/model/composition";
import type { Page } from "../composition/page/page";
import type { TextElement } from "../composition/text/text-element";

type PageLayout = qem.resources.PageLayout;
type Pictures = readonly nuvel.io.Picture[];

function getPage(pages: readonly Page[], index: number): Page {
  const page = pages[index];
  if (!page) throw new nuvel.IllegalStateError("Invalid page index");
  return page;
}

/** Puts the pictures into the frames of a page that has the mapping's layout. An id without a picture leaves its frame empty. */
export function applyLayout(page: Page, mapping: LayoutMapping, pictures: Pictures): void {
  const frames = page.getPictureElements();
  for (const id of mapping.getPictureIds()) {
    frames[mapping.getPicturePlaceholderLink(id)].setPicture(pictures[id] ?? null);
  }
}

/** Gives the page the mapping's layout and its pictures. Returns whether it took them. */
export function applyMapping(
  page: Page,
  mapping: LayoutMapping,
  layouts: readonly PageLayout[],
  pictures: Pictures,
): boolean {
  const id = mapping.getLayoutId();
  const layout = layouts.find((each) => each.getUri() === id);
  if (!layout) throw new nuvel.IllegalStateError(`unknown layout with id ${id}`);
  if (!page.isApplyLayoutAllowed()) return false;
  page.clear();
  page.applyLayout(layout);
  applyLayout(page, mapping, pictures);
  return true;
}

export function applyArrangement(
  arrangement: Arrangement,
  composition: Composition,
  layouts: readonly PageLayout[],
  pictures: Pictures,
): void {
  const offset = composition.hasCover() ? 1 : 0;
  const [count, pages] = [arrangement.getLayoutCount(), composition.getPages()];
  if (count + offset > pages.length) {
    console.warn(
      `More layouts (${count} with page inc ${offset}) than available pages (${pages.length}) were generated. Ignoring extra layouts.`,
    );
  }
  const used = arrangement.layouts.slice(0, pages.length - offset);
  composition.update(() => {
    used.forEach((mapping, i) => {
      const page = getPage(pages, i + offset);
      if (mapping) applyMapping(page, mapping, layouts, pictures);
      else leaveEmpty(page, layouts);
    });
    for (const page of pages.slice(offset + used.length)) leaveEmpty(page, layouts);
  });
}

/** In the theme's look, beside pages that have it. */
function leaveEmpty(page: Page, layouts: readonly PageLayout[]): void {
  page.clear();
  const [layout] = layouts
    .filter((each) => !each.isCover() && each.isSinglePage(page) !== page.isMerged())
    .filter((each) => each.getPictureElementsCount() > 0)
    .sort((a, b) => a.getPictureElementsCount() - b.getPictureElementsCount());
  if (layout && page.isApplyLayoutAllowed()) page.applyLayout(layout);
}

/** The pages of a booklet keep their own frames. */
export function applyQuickfoldArrangement(
  arrangement: Arrangement,
  pictures: Pictures,
  pages: readonly Page[],
): void {
  arrangement.layouts.forEach((mapping, i) => {
    const ids = mapping?.getPictureIds() ?? [];
    getPage(pages, i).applyPictures(ids.flatMap((id) => pictures[id] ?? []));
  });
}

/** On the front and on the spine. */
function getTitleElements(composition: Composition): TextElement[] {
  const texts = composition.getPages()[0].getTextElements();
  const front = texts.find((element) => !element.isSpineText());
  return texts.filter((element) => element === front || element.isSpineText());
}

export function setCoverTitle(composition: Composition, title: string): void {
  for (const element of getTitleElements(composition)) {
    element.adoptFormatting();
    element.setText(title);
  }
}

/** The size of a theme's title is made for a short one. One that can't be drawn now is checked before the order. */
export async function shrinkCoverTitle(composition: Composition): Promise<void> {
  const elements = getTitleElements(composition);
  await Promise.allSettled(elements.map((element) => element.shrinkToFit()));
}
