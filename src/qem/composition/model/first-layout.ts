import { LEFT } from "../../arranging/sequences/page-types";
import { Filter } from "../../arranging/smartpage/layout";
import { describePictures } from "../../arranging/smartpage/picture-descriptor";
import { SmartPage } from "../../arranging/smartpage/smart-page";
import { ResourceKind } from "../../records/design";
import type { Page } from "../page/page";
import type { Composition } from "./composition";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;
type LayoutInfo = qem.resources.PageLayoutInfo;

/** Gives each page the first layout of the theme that suits it; a chain of layouts goes over the pages in order. */
export async function applyFirstLayout(composition: Composition): Promise<void> {
  const packages = await composition.loadPackages();
  const infos = packages.getResources(ResourceKind.PAGELAYOUT) as LayoutInfo[];
  const pages = composition.getPages();
  // All are loaded before any is applied, so that a failure changes nothing.
  const layouts = infos[0]?.isChainHead()
    ? await loadChain(infos[0], composition)
    : await Promise.all(
        pages.map((page) => infos.find((info) => suits(info, page))?.loadResource()),
      );
  composition.update(() => {
    layouts.forEach((layout, i) => {
      if (layout && pages[i].isApplyLayoutAllowed()) pages[i].applyLayout(layout);
    });
  });
  await shrinkTexts(pages);
}

/** Layouts are made for short texts: longer ones would be cut off. What can't be drawn now is checked before the order. */
export async function shrinkTexts(pages: readonly Page[]): Promise<void> {
  const texts = pages.flatMap((page) => page.getTextElements()).filter((text) => text.isOwn());
  await Promise.allSettled(texts.map((text) => text.shrinkToFit()));
}

/** A chain's layouts, one a page. A page with more photos gets another layout of the same theme. */
export async function loadChain(head: LayoutInfo, composition: Composition): Promise<PageLayout[]> {
  const packages = await composition.loadPackages();
  const themes = packages.getAllPackages().map(getLayouts);
  const theme = themes.find((infos) => infos.includes(head)) ?? [];
  const pages = composition.getPages();
  const loading = followChain(head, pages.length).map(async (info, i) => {
    const photos = getPictures(pages[i]);
    if (photos.length <= info.getPictureAreaCount()) return info.loadResource();
    const roomier = theme.filter((other) => suits(other, pages[i]));
    return (await loadBestLayout(roomier, pages[i], photos)) ?? info.loadResource();
  });
  return Promise.all(loading);
}

function followChain(head: LayoutInfo, maxLength: number): LayoutInfo[] {
  const chain: LayoutInfo[] = [];
  for (
    let info: LayoutInfo | null = head;
    info && chain.length < maxLength;
    info = info.getNext()
  ) {
    chain.push(info);
  }
  return chain;
}

/** Of these layouts for the page, the one with just enough places, or the most, in frames of the photos' shapes. */
export async function loadBestLayout(
  infos: readonly LayoutInfo[],
  page: Page,
  photos: readonly Picture[],
): Promise<PageLayout | null> {
  const counts = infos.map((info) => info.getPictureAreaCount()).sort((a, b) => a - b);
  const count = counts.find((each) => each >= photos.length) ?? counts.at(-1);
  const layouts = await Promise.all(
    infos.filter((info) => info.getPictureAreaCount() === count).map((info) => info.loadResource()),
  );
  const [best] = new SmartPage(
    page.getComposition()?.getCartItem()?.getProductResolution() ?? 0,
    // All suit the page. If it were given, those for a whole cover would count as double pages, and be left out.
    layouts.map((layout) => layout.getSmartPageLayout()),
  ).match(1, describePictures(photos.slice(0, count)), Filter.of(LEFT));
  return layouts.find((layout) => layout.getUri() === best?.getLayoutId()) ?? null;
}

export const getLayouts = (theme: qem.resources.Package) =>
  theme.getResources(ResourceKind.PAGELAYOUT) as readonly LayoutInfo[];

const getPictures = (page: Page) =>
  page.getPictureElements().flatMap((element) => element.getPicture() ?? []);

/** A layout with too few frames would lose pictures. */
export function suits(info: LayoutInfo, page: Page, count = getPictures(page).length): boolean {
  return (
    !info.isChained() &&
    info.getTags().includes("cover") === page.isCover() &&
    info.getPictureAreaCount() >= count &&
    (page.getViewPage()?.isApplyLayoutAllowed(info) ?? true)
  );
}
