import { ResourceKind } from "../../records/design";
import type { Page } from "../page/page";
import type { Composition } from "./composition";

type LayoutInfo = qem.resources.PageLayoutInfo;

/** Gives each page the first layout of the theme that suits it; a chain of layouts goes over the pages in order. */
export async function applyFirstLayout(composition: Composition): Promise<void> {
  const packages = await composition.loadPackages();
  const infos = packages.getResources(ResourceKind.PAGELAYOUT) as LayoutInfo[];
  const pages = composition.getPages();
  const chosen = infos[0]?.isChainHead()
    ? followChain(infos[0], pages.length)
    : pages.map((page) => infos.find((info) => suits(info, page)));
  // All are loaded before any is applied, so that a failure changes nothing.
  const layouts = await Promise.all(chosen.map((info) => info?.loadResource()));
  composition.update(() => {
    layouts.forEach((layout, i) => {
      if (layout && pages[i].isApplyLayoutAllowed()) pages[i].applyLayout(layout);
    });
  });
  // Layouts are made for short texts, and nobody sees all pages. What can't be drawn now is checked before the order.
  const texts = composition.getTextElements().filter((text) => text.isOwn());
  await Promise.allSettled(texts.map((text) => text.shrinkToFit()));
}

export function followChain(head: LayoutInfo, maxLength: number): LayoutInfo[] {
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

/** A layout with too few frames would lose pictures. */
export function suits(info: LayoutInfo, page: Page): boolean {
  const pictures = page.getPictureElements().filter((element) => !element.isEmpty());
  return (
    !info.isChained() &&
    info.getTags().includes("cover") === page.isCover() &&
    info.getPictureAreaCount() >= pictures.length &&
    (page.getViewPage()?.isApplyLayoutAllowed(info) ?? true)
  );
}
