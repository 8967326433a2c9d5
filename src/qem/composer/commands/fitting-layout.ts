import { ElementType, layouter, type Page } from "../../composition";
import { getLayouts, loadBestLayout, suits } from "../../composition/model/first-layout";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;

/**
 * Whether there are too few frames for some photos, or more than the first ones need. A page where the customer has placed a
 * photo keeps its frames.
 */
export function needsFittingLayout(page: Page, { length }: readonly Picture[]): boolean {
  if (!page.getComposition()?.getCartItem()) return false;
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
    .filter((infos) => infos.some((info) => suits(info, page)));
  const present = page.getPictureElements();
  // An emptied page has the theme of its last layout, of what is left, or of the pages with the same background.
  const isAlike = (other: Page) => nuvel.equals(other.getBackground(), page.getBackground());
  const pages = [page, ...composition.getPages().filter(isAlike)];
  const elements = pages.flatMap((each) => each.getElements());
  const theme = [page.getUsedLayout()?.getUri(), ...elements.map((each) => each.getPlacer())]
    .map((uri) => offers.find((infos) => infos.some((info) => info.getUri() === uri)))
    .find(Boolean);
  const photos = [...present.flatMap((frame) => frame.getPicture() ?? []), ...pictures];
  // Where not all photos find a place, at least one more has to.
  const least = Math.min(photos.length, present.length + 1);
  const roomier = (theme ?? offers[0] ?? []).filter((info) => suits(info, page, least));
  const last = await loadLastLayout(page, roomier);
  const count = last?.getElementsByType(ElementType.PICTURE).length ?? 0;
  // Where photos were deleted, others get their places. A customer who would leave most of them empty wants fewer.
  const isKept = present.length > 0 ? photos.length >= count / 2 : photos.length === count;
  if (last && photos.length <= count && isKept) return last;
  return loadBestLayout(roomier, page, photos);
}

/** That of the page's photos. An emptied page without a theme has the one with which it began. */
async function loadLastLayout(
  page: Page,
  offers: readonly qem.resources.PageLayoutInfo[],
): Promise<PageLayout | undefined> {
  const frames = page.getPictureElements();
  const placer = frames.find((frame) => !frame.isEmpty())?.getPlacer();
  const isPlain = frames.length === 0 && !page.getUsedLayout() && !page.getBackground();
  if (placer !== "template" && !isPlain)
    return offers.find((info) => info.getUri() === placer)?.loadResource();
  const composition = page.getComposition()!;
  const item = composition.requireCartItem();
  const definition = await item.loadProductDefinition();
  const pages = definition.createComposition("", item.getOptions()).getPages();
  return pages[composition.getPages().indexOf(page)].convertToLayout("template");
}
