import { Composition } from "../../composition/Composition";
import type { PageLayout } from "../../composition/layout/PageLayout";
import type { PageLayoutGroup } from "../../composition/layout/PageLayoutGroup";
import { Page } from "../../composition/Page";
import { PageGroup } from "../../composition/PageGroup";
import { PageGroupArea } from "../../model/areas/PageGroupArea";
import { View2D } from "../../model/View2D";
import { createPageView } from "./createPageView";
import { createImagePlaceholderPicture } from "./placeholderPicture";

/** A layout to try out on copies of a design's pages. */
export interface LayoutTrial {
  /** Of a group, the layout that suits each page best. */
  readonly layout: PageLayout | PageLayoutGroup;
  /** Lay out the pages' own elements, on their backgrounds; else empty pages. */
  readonly keepContents?: boolean;
  /** For the text slots that stay empty. */
  readonly text?: string;
}

const VIEW_OPTIONS = { forceTextPlaceholders: true };

/** The view as it would be with the layout on all its pages. */
export async function createLayoutView(view: View2D, trial: LayoutTrial): Promise<View2D> {
  const sources = view.getPageGroups();
  let composition: Composition | null = null;
  // Layouts know a cover, and its front, by the composition.
  if (sources.some((source) => source.isCover())) {
    const original = sources[0].getComposition();
    const spineSize = original.getSpineSize();
    composition = new Composition(original.getProductType(), { spineSize });
  }
  const groups = await Promise.all(
    sources.map((source) => createLayoutPageGroup(source, trial, composition)),
  );
  const areas = view
    .getAreas()
    .map((area) =>
      area instanceof PageGroupArea
        ? area.withPageGroup(groups[sources.indexOf(area.getPageGroup())])
        : area,
    );
  return new View2D(view.getName(), view.getSize(), areas, VIEW_OPTIONS);
}

/** A view of the page as it would be with the layout on its spread. */
export async function createFakeLayoutViewForPage(page: Page, trial: LayoutTrial): Promise<View2D> {
  const composition = page.isCover()
    ? new Composition(page.getComposition().getProductType())
    : null;
  const group = await createLayoutPageGroup(page.getPageGroup(), trial, composition);
  return createPageView(page, group, VIEW_OPTIONS);
}

async function createLayoutPageGroup(
  source: PageGroup,
  trial: LayoutTrial,
  composition: Composition | null,
): Promise<PageGroup> {
  const group = new PageGroup(source.isInnerPages());
  composition?.addPageGroup(group);
  if (trial.keepContents) group.setBackground(source.getBackground());
  const pages = [...source.getPages()];
  for (const page of pages) await createLayoutPage(page, trial, group);

  if (trial.layout.isMultipage() && pages.length > 0) {
    group.setMerged(true);
    applyLayout(trial, group.getPages()[0]);
    await fillPlaceholders(group, trial);
    mirrorLike(pages[0], group, trial);
  }
  return group;
}

async function createLayoutPage(source: Page, trial: LayoutTrial, group: PageGroup): Promise<void> {
  const page = trial.keepContents
    ? source.cloneWithoutPageGroup(true)
    : new Page(source.getWidth(), source.getHeight(), { x: source.getX(), y: source.getY() });
  group.addPage(page);
  if (!trial.layout.isMultipage()) {
    applyLayout(trial, page);
    await fillPlaceholders(page, trial);
  }
  mirrorLike(source, page, trial);
}

function applyLayout({ layout }: LayoutTrial, page: Page): void {
  ("getBestLayout" in layout ? layout.getBestLayout(page) : layout)?.apply(page);
}

async function fillPlaceholders(target: Page | PageGroup, { text }: LayoutTrial): Promise<void> {
  for (const element of target.getPictureElements()) {
    if (element.isEmpty()) element.setPicture(createImagePlaceholderPicture());
  }
  if (text === undefined) return;
  for (const element of target.getTextElements()) {
    if (element.isEmpty()) await element.setText(text);
  }
}

/** The layout that a page has now is shown the way round that the page has it. */
function mirrorLike(source: Page, target: Page | PageGroup, { layout }: LayoutTrial): void {
  if (!source.isAutoLayouting() || source.getLayoutId() !== layout.getId()) return;
  if (source.isLayoutMirroredVertically()) target.mirror("vertical");
  if (source.isLayoutMirroredHorizontally()) target.mirror("horizontal");
}
