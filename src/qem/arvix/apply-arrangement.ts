import type { Arrangement } from "../arranging/core/arrangement";
import type { Composition } from "../composition/model/composition";
import type { Page } from "../composition/page/page";
import type { LayoutMapping } from "../smartpage/layout-mapping";

type PageLayout = qem.resources.PageLayout;
type Pictures = readonly nuvel.io.Picture[];

/** Returns whether the page took the layout. An id without a picture leaves its frame empty. */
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
  const frames = page.getPictureElements();
  for (const pictureId of mapping.getPictureIds()) {
    frames[mapping.getPicturePlaceholderLink(pictureId)].setPicture(pictures[pictureId] ?? null);
  }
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
  composition.update(() => {
    pages.slice(offset).forEach((page, i) => {
      const mapping = arrangement.getLayout(i);
      if (mapping) applyMapping(page, mapping, layouts, pictures);
      else page.clear();
    });
  });
}

/** On the front and on the spine. */
export function setCoverTitle(composition: Composition, title: string): void {
  const texts = composition.getPages()[0].getTextElements();
  const front = texts.find((element) => !element.isSpineText());
  for (const element of texts) {
    if (element !== front && !element.isSpineText()) continue;
    element.adoptFormatting();
    element.setText(title);
  }
}
