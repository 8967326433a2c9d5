import { layouter, type Page } from "../../composition";
import { getLayouts, loadBestLayout, suits } from "../../composition/model/first-layout";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;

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
    .map(getLayouts)
    .map((all) => all.filter((info) => suits(info, page)))
    .filter((suitable) => suitable.length > 0);
  const placers = page.getPictureElements().map((frame) => frame.getPlacer());
  const isUsed = (info: qem.resources.PageLayoutInfo) => placers.includes(info.getUri());
  const infos = offers.find((suitable) => suitable.some(isUsed)) ?? offers[0] ?? [];

  const present = page.getPictureElements().flatMap((frame) => frame.getPicture() ?? []);
  const roomier = infos.filter((info) => info.getPictureAreaCount() > present.length);
  return loadBestLayout(roomier, page, [...present, ...pictures]);
}
