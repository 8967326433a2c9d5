import { LEFT } from "../../arranging/sequences/page-types";
import { Filter } from "../../arranging/smartpage/layout";
import { describePictures } from "../../arranging/smartpage/picture-descriptor";
import { SmartPage } from "../../arranging/smartpage/smart-page";
import { layouter, type Page } from "../../composition";
import { suits } from "../../composition/model/first-layout";
import { ResourceKind } from "../../records/design";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;
type LayoutInfo = qem.resources.PageLayoutInfo;

/**
 * Whether there are too few frames for some photos, or more than the first ones need. A page where the customer has placed a
 * photo keeps its frames; where there are more pages, photos are shared out.
 */
export function needsFittingLayout(page: Page, { length }: readonly Picture[]): boolean {
  const composition = page.getComposition();
  if (!composition?.getCartItem() || composition.getPageCount() > 1) return false;
  if (!page.isApplyLayoutAllowed() || layouter.getPageLayouter(page)) return false;
  const frames = page.getPictureElements();
  if (frames.some((frame) => frame.getPlacer() === null || frame.isBackground())) return false;
  const free = page.getEmptyPictureElements().length;
  // A layout that the customer has chosen stays while it is being filled.
  const isAsBegun = frames.every((frame) => frame.isEmpty() && frame.getPlacer() === "template");
  return length > free || (length > 1 && length < free && isAsBegun);
}

/**
 * Of the page's theme, or else of the first that has any: a layout for these photos and those on the page, in frames of
 * their shapes. Null where none has room for more.
 */
export async function loadFittingLayout(
  page: Page,
  pictures: readonly Picture[],
): Promise<PageLayout | null> {
  const composition = page.getComposition()!;
  const packages = await composition.loadPackages();
  const offers = [...packages.getSelectedPackages(), ...packages.getOptionalPackages()]
    .map((theme) => theme.getResources(ResourceKind.PAGELAYOUT) as readonly LayoutInfo[])
    .map((all) => all.filter((info) => suits(info, page)))
    .filter((suitable) => suitable.length > 0);
  const placers = page.getPictureElements().map((frame) => frame.getPlacer());
  const isUsed = (info: LayoutInfo) => placers.includes(info.getUri());
  const infos = offers.find((suitable) => suitable.some(isUsed)) ?? offers[0] ?? [];

  const present = page.getPictureElements().flatMap((frame) => frame.getPicture() ?? []);
  const all = [...present, ...pictures];
  const counts = infos.map((info) => info.getPictureAreaCount()).sort((a, b) => a - b);
  const count = counts.find((each) => each >= all.length) ?? counts.at(-1) ?? 0;
  if (count <= present.length) return null;
  const layouts = await Promise.all(
    infos.filter((info) => info.getPictureAreaCount() === count).map((info) => info.loadResource()),
  );
  const [best] = new SmartPage(
    composition.getCartItem()!.getProductResolution(),
    layouts.map((layout) => layout.getSmartPageLayout(page)),
  ).match(1, describePictures(all.slice(0, count)), Filter.of(LEFT));
  return layouts.find((layout) => layout.getUri() === best?.getLayoutId()) ?? null;
}
