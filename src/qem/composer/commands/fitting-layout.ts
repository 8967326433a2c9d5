import { LEFT } from "../../arranging/sequences/page-types";
import { Filter } from "../../arranging/smartpage/layout";
import { describePictures } from "../../arranging/smartpage/picture-descriptor";
import { SmartPage } from "../../arranging/smartpage/smart-page";
import { layouter, type Page } from "../../composition";
import { suits } from "../../composition/model/first-layout";
import { ResourceKind } from "../../records/design";
import type { Editor } from "../editor/editor";
import { ApplyPicturesCommand } from "./pictures";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;
type LayoutInfo = qem.resources.PageLayoutInfo;

const getPictures = (page: Page) =>
  page.getPictureElements().flatMap((element) => element.getPicture() ?? []);

/**
 * Whether several photos would lie on top of one another, or leave frames empty. Where there are more pages, they are
 * shared out.
 */
export function needsFittingLayout(page: Page, pictures: readonly Picture[]): boolean {
  const composition = page.getComposition();
  if (!composition?.getCartItem() || composition.getPageCount() > 1) return false;
  const present = getPictures(page).length;
  if (pictures.length < 2 && present < 2) return false;
  if (!page.isApplyLayoutAllowed() || layouter.getPageLayouter(page)) return false;
  const free = page.getEmptyPictureElements().length;
  return pictures.length > free || (present === 0 && pictures.length < free);
}

/**
 * Of the first theme that has any: a layout for these photos and those on the page, in frames of their shapes. Null where
 * none has room for more.
 */
export async function findFittingLayout(
  page: Page,
  pictures: readonly Picture[],
): Promise<PageLayout | null> {
  const composition = page.getComposition();
  const packages = await composition?.loadPackages();
  const selected = packages?.getSelectedPackages() ?? [];
  const themes = selected.length > 0 ? selected : (packages?.getOptionalPackages() ?? []);
  const infos = themes
    .map((theme) => theme.getResources(ResourceKind.PAGELAYOUT) as readonly LayoutInfo[])
    .map((all) => all.filter((info) => suits(info, page)))
    .find((suitable) => suitable.length > 0);
  if (!infos) return null;

  const all = [...getPictures(page), ...pictures];
  const counts = infos.map((info) => info.getPictureAreaCount()).sort((a, b) => a - b);
  const count = counts.find((each) => each >= all.length) ?? counts.at(-1) ?? 0;
  if (count <= getPictures(page).length) return null;
  const layouts = await Promise.all(
    infos.filter((info) => info.getPictureAreaCount() === count).map((info) => info.loadResource()),
  );
  const resolution = composition?.getCartItem()?.getProductResolution() ?? 0;
  const [best] = new SmartPage(
    resolution,
    layouts.map((layout) => layout.getSmartPageLayout(page)),
  ).match(1, describePictures(all.slice(0, count)), Filter.of(LEFT));
  return layouts.find((layout) => layout.getUri() === best?.getLayoutId()) ?? null;
}

/** Puts the page's photos and new ones together into the places of a layout, of which nothing else is taken. */
export class FitPicturesCommand extends ApplyPicturesCommand {
  constructor(
    editor: Editor,
    page: Page,
    pictures: readonly Picture[],
    private readonly layout: PageLayout,
  ) {
    super(editor, page, pictures);
  }

  protected override place(page: Page, pictures: readonly Picture[]) {
    const all = [...getPictures(page), ...pictures];
    page.takePlaces(this.layout);
    return page.applyPictures(all).filter((each) => pictures.includes(each.getPicture()!));
  }
}
