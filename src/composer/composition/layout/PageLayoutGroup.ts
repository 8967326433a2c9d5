import type { DrawableImage } from "@/imagecache/CachedImage";
import { IllegalArgumentError } from "@/zirca/errors";
import { getDesignImages, type LayoutImageOptions } from "../images";
import type { Page } from "../Page";
import type { PageView } from "../views";
import { getTargetContent, isPageGroup, type TargetContent } from "./LayoutTarget";
import { PageLayout } from "./PageLayout";
import type { PageLayoutProvider } from "./PageLayoutProvider";
import { getScore } from "./scoring";

/** `placeholders` counts the picture and text elements of the target. */
export type LayoutPredicate = (
  layout: PageLayout,
  pictures: number,
  placeholders: number,
) => boolean;

interface Rated {
  readonly layout: PageLayout;
  readonly score: number;
}

/** The layouts among which a page chooses as its content changes. Their order breaks every tie. */
export class PageLayoutGroup {
  private readonly multipage: boolean;
  private source: readonly PageLayout[] | (() => readonly PageLayout[]);

  /** A provider may have its layouts generated only when somebody first looks at them. */
  constructor(
    private readonly id: string,
    layouts: readonly PageLayout[] | (() => readonly PageLayout[]),
    private readonly provider: PageLayoutProvider | null = null,
  ) {
    const isDeferred = typeof layouts === "function";
    this.source = isDeferred ? layouts : this.adopt(layouts);
    this.multipage = isDeferred ? (provider?.multipage ?? false) : layouts[0].isMultipage();
  }

  private get layouts(): readonly PageLayout[] {
    if (typeof this.source === "function") this.source = this.adopt(this.source());
    return this.source;
  }

  private adopt(layouts: readonly PageLayout[]): readonly PageLayout[] {
    if (layouts.length === 0) throw new IllegalArgumentError("Layout group must not be empty");
    if (layouts.some((layout) => layout.isMultipage() !== layouts[0].isMultipage())) {
      throw new IllegalArgumentError(
        "Page layout group contains mixture of single and multi page layouts",
      );
    }
    for (const layout of layouts) layout.setLayoutGroup(this);
    return [...layouts];
  }

  getId(): string {
    return this.id;
  }

  getPageLayoutProvider(): PageLayoutProvider | null {
    return this.provider;
  }

  isMultipage(): boolean {
    return this.multipage;
  }

  /** With a page, the best for it first. */
  getLayouts(page?: Page | null): PageLayout[] {
    return page ? this.getMatchingLayouts(page, () => true) : [...this.layouts];
  }

  getMatchingLayouts(page: Page, predicate: LayoutPredicate, unsorted = false): PageLayout[] {
    const content = this.getContent(page);
    const layouts = this.filter(content, predicate);
    return unsorted ? layouts : rank(layouts, content).map(({ layout }) => layout);
  }

  /** Those with a slot for each element and none to spare. */
  getSuitableLayouts(page: Page, unsorted = false): PageLayout[] {
    return this.getMatchingLayouts(page, isSuitable, unsorted);
  }

  getExtraElementsLayouts(page: Page, unsorted = false): PageLayout[] {
    return this.getMatchingLayouts(page, hasExtraElements, unsorted);
  }

  /** The suitable layout that changes the page least. */
  getClosestLayout(page: Page): PageLayout | null {
    const layouts = this.getSuitableLayouts(page, true);
    const diffs = layouts.map((layout) => layout.getPageDiff(page));
    const smallest = Math.min(...diffs);
    return smallest < Infinity ? layouts[diffs.indexOf(smallest)] : null;
  }

  /** Chooses as if the page had this many fewer empty pictures; the page itself isn't changed. */
  getBestLayout(page: Page, deleteEmptyPlaceholders = 0, randomize = false): PageLayout {
    const subject =
      deleteEmptyPlaceholders > 0 ? this.withoutPlaceholders(page, deleteEmptyPlaceholders) : page;
    if (randomize) return this.getRandomizedLayout(subject);
    const content = this.getContent(subject);
    const suitable = this.filter(content, isSuitable);
    return rank(suitable.length > 0 ? suitable : this.layouts, content)[0].layout;
  }

  /** Draws from the best `ratio` of the suitable layouts, avoiding those of the spread's earlier pages. */
  getRandomizedLayout(page: Page, ratio = 0.333): PageLayout {
    const content = this.getContent(page);
    const suitable = rank(this.filter(content, isSuitable), content);
    if (suitable.length === 0) return this.getBestLayout(page);
    const taken = getEarlierLayoutIds(page);
    const fresh = suitable.filter(({ layout }) => !taken.includes(layout.getId()));
    const candidates = fresh.length > 0 ? fresh : suitable;
    if (candidates.length === 1) return candidates[0].layout;
    const count = Math.max(1, Math.ceil((candidates.length - 1) * ratio));
    return draw(candidates.slice(0, count), () => page.random());
  }

  /** A preview of the best layout on a copy of the page or view. */
  async createImage(
    pageOrView: Page | PageView,
    options?: LayoutImageOptions,
  ): Promise<DrawableImage> {
    return getDesignImages().loadLayout(this, pageOrView, options);
  }

  private getContent(page: Page): TargetContent {
    return getTargetContent(PageLayout.getTarget(page, this.multipage));
  }

  private filter({ pictures, texts }: TargetContent, predicate: LayoutPredicate): PageLayout[] {
    const placeholders = pictures.length + texts.length;
    return this.layouts.filter((layout) => predicate(layout, pictures.length, placeholders));
  }

  private withoutPlaceholders(page: Page, count: number): Page {
    const copy = PageLayout.getTarget(page, this.multipage).clone();
    const empty = copy.getPictureElements().filter((element) => element.isEmpty());
    for (const element of empty.slice(-count).reverse()) element.remove();
    return isPageGroup(copy) ? copy.getPage(0) : copy;
  }
}

function isSuitable(layout: PageLayout, pictures: number, placeholders: number): boolean {
  return (
    layout.suitsCounts(pictures, placeholders) || (pictures === 0 && layout.countSlots() === 1)
  );
}

function hasExtraElements(layout: PageLayout, pictures: number, placeholders: number): boolean {
  return layout.countPictureSlots() >= pictures && layout.countSlots() > placeholders;
}

function rank(layouts: readonly PageLayout[], content: TargetContent): Rated[] {
  return layouts
    .map((layout) => ({ layout, score: getScore(layout, content) }))
    .sort((a, b) => b.score - a.score);
}

/** Single pictures may look alike on both sides of a spread. */
function getEarlierLayoutIds(page: Page): (string | null)[] {
  if (!page.isInPageGroup() || page.getPictureElements().length <= 1) return [];
  const earlier = page.getPageGroup().getPages().slice(0, page.getIndexInPageGroup());
  return earlier.map((other) => other.getLayoutId());
}

/** The chance grows with the distance from the worst score. */
function draw(ranked: readonly Rated[], random: () => number): PageLayout {
  const lowest = ranked[ranked.length - 1].score;
  const span = ranked[0].score - lowest || 1;
  const weights = ranked.map(({ score }) => (score - lowest) / span);
  let rest = random() * weights.reduce((sum, weight) => sum + weight);
  for (const [index, weight] of weights.entries()) {
    rest -= weight;
    if (rest <= 0) return ranked[index].layout;
  }
  return ranked[Math.floor(random() * ranked.length)].layout;
}
