import { Injectable, inject, signal } from "@angular/core";
import type { Composition } from "@/composer/composition/Composition";
import { loadLayoutFonts } from "@/composer/composition/fonts";
import type { PageLayout } from "@/composer/composition/layout/PageLayout";
import { PageLayoutGroup } from "@/composer/composition/layout/PageLayoutGroup";
import { Page } from "@/composer/composition/Page";
import type { DesignCategory } from "@/composer/content/DesignCategory";
import { AutoLayoutProvider } from "@/composer/layoutProviders/AutoLayoutProvider";
import type { View2D } from "@/composer/model/View2D";
import type { Project } from "@/composer/project/Project";
import { PageLayoutImageLoader } from "@/composer/rendering/image/PageLayoutImageLoader";
import { createRandomUUID } from "@/zirca/uuid";
import { Composer3Service } from "../core/Composer3Service";
import { DesignContentType, OnlineDesignContentService } from "../core/OnlineDesignContentService";
import { keepWhileOnline } from "../leftMenu/keepWhileOnline";

/** Stands for the layouts that the product itself offers. */
export const standardCategoryId = "-1";

export type Layout = PageLayout | PageLayoutGroup;

export interface LayoutPreview {
  readonly layoutId: string;
  readonly previewId: string;
  readonly forLayout: Layout;
  /** Nothing is drawn before this is called. */
  readonly previewImageSrcResolver: () => Promise<string>;
}

/** Finds, previews and applies page layouts: the product's own and the retailer's designed ones. */
@Injectable({ providedIn: "root" })
export class LayoutsService {
  private readonly composer3 = inject(Composer3Service);
  private readonly contentService = inject(OnlineDesignContentService);
  private readonly selectedCategoryId = signal(standardCategoryId);
  private readonly getAllCategories = keepWhileOnline(() =>
    this.contentService.loadCategories(DesignContentType.layout),
  );

  getSelectedCategoryId(): string {
    return this.selectedCategoryId();
  }

  setSelectedCategoryId(categoryId: string | null): void {
    if (categoryId !== null) this.selectedCategoryId.set(categoryId);
  }

  async getDesignedLayoutCategories(page: Page): Promise<DesignCategory[]> {
    const categories = await this.getAllCategories();
    return categories.filter((category) => this.getMatchingGroups(category, page).length > 0);
  }

  async getDesignedLayoutCategory(id: string, page: Page): Promise<DesignCategory | null> {
    const categories = await this.getDesignedLayoutCategories(page);
    return categories.find((category) => category.getId() === id) ?? null;
  }

  /** The category's designed layouts that are meant for such a page of the active product. */
  getMatchingGroups(category: DesignCategory, page: Page): PageLayoutGroup[] {
    const productId = this.composer3.getActiveCartItem()?.getProduct().getId();
    return category
      .getLayouts()
      .getMatching(page, productId)
      .map((designed) => designed.getLayoutGroup());
  }

  hasPageLayouts(page: Page): boolean {
    return page.getLayoutGroups().length > 0;
  }

  hasAutoLayoutProvider(subject: Composition | Page): boolean {
    const composition = subject instanceof Page ? subject.getComposition() : subject;
    return composition.getPageLayoutProviders().some((each) => each instanceof AutoLayoutProvider);
  }

  hasMultiPageLayoutProvider(project: Project): boolean {
    return project
      .getComposition()
      .getPageLayoutProviders()
      .some((provider) => provider.multipage);
  }

  /** An automatic provider has all its layouts in one group; the others offer a group for each choice. */
  getSharedLayoutId(pages: readonly Page[]): string | null {
    const ids = pages.map((page) =>
      this.hasAutoLayoutProvider(page) ? page.getLayoutId() : page.getLayoutGroupId(),
    );
    return ids.every((id) => id === ids[0]) ? (ids[0] ?? null) : null;
  }

  getLayoutPreviews(
    layouts: readonly Layout[],
    pageOrView: Page | View2D,
    size: number,
    keepContents = true,
  ): LayoutPreview[] {
    return layouts.map((layout) => ({
      layoutId: layout.getId(),
      previewId: createRandomUUID(),
      forLayout: layout,
      previewImageSrcResolver: async () => {
        const options = { size, htmlImage: true, keepContents };
        const image = await PageLayoutImageLoader.loadImage(layout, pageOrView, options);
        return (image as HTMLImageElement).src;
      },
    }));
  }

  getLayoutPreviewForCurrentLayout(
    pageOrView: Page | View2D,
    size: number,
    keepContents = true,
  ): LayoutPreview | null {
    const layout = getFirstPage(pageOrView)?.getLayout();
    return layout ? this.getLayoutPreviews([layout], pageOrView, size, keepContents)[0] : null;
  }

  /** False when the pages have this layout already. The caller commits. */
  applyLayout(pages: readonly Page[], { forLayout }: LayoutPreview): boolean {
    if (forLayout.getId() === this.getSharedLayoutId(pages)) return false;
    for (const page of pages) {
      if (forLayout instanceof PageLayoutGroup) page.setLayoutGroup(forLayout);
      else forLayout.apply(page);
    }
    return true;
  }

  /** The first one decides what is offered: what fits a cover, a blank page or one with a title suits few others. */
  putTypicalFirst(pages: readonly Page[]): Page[] {
    const describe = (page: Page) =>
      `${page.getPictureElements().length} ${page.getTextElements().length}`;
    const kinds = pages.filter((page) => !page.isEmpty()).map(describe);
    const countAlike = (own: string) => kinds.filter((kind) => kind === own).length;
    const rank = (page: Page) => (page.isCover() ? -1 : countAlike(describe(page)));
    return pages.toSorted((a, b) => rank(b) - rank(a));
  }

  /** A layout is offered for the first of several pages. The others get it only where all that they hold fits. */
  getFittingPages(pages: readonly Page[], { forLayout }: LayoutPreview): Page[] {
    if (forLayout instanceof PageLayoutGroup) return [...pages];
    const [first] = pages;
    // Designers make layouts of their own for covers.
    const isMeantFor = (page: Page) =>
      !forLayout.isDesigned() || page.isCover() === first.isCover();
    return pages.filter((page) => page === first || (isMeantFor(page) && forLayout.suits(page)));
  }

  async getSuitableLayouts(page: Page): Promise<Layout[]> {
    return this.selectedCategoryId() === standardCategoryId
      ? this.getSuitableStandardLayouts(page)
      : this.getSuitableDesignedLayouts(page);
  }

  getSuitableStandardLayouts(page: Page): Layout[] {
    const groups = page.getLayoutGroups();
    if (!this.hasAutoLayoutProvider(page)) return groups;
    return groups.flatMap((group) => group.getSuitableLayouts(page)).filter(hasSlots);
  }

  async getSuitableDesignedLayouts(page: Page): Promise<PageLayout[]> {
    const groups = await this.getSelectedGroups(page);
    return groups.flatMap((group) => group.getSuitableLayouts(page));
  }

  async getDesignedLayoutsWithMoreElements(page: Page): Promise<PageLayout[]> {
    const groups = await this.getSelectedGroups(page);
    return groups.flatMap((group) => group.getExtraElementsLayouts(page));
  }

  private async getSelectedGroups(page: Page): Promise<PageLayoutGroup[]> {
    const id = this.selectedCategoryId();
    const category = await this.getDesignedLayoutCategory(id, page);
    const groups = category ? this.getMatchingGroups(category, page) : [];
    if (!category) console.log(`Could not find designed layouts category by ID=${id}`);
    await loadLayoutFonts(groups);
    return groups;
  }
}

export function getFirstPage(pageOrView: Page | View2D): Page | undefined {
  return pageOrView instanceof Page ? pageOrView : pageOrView.getPages()[0];
}

export function hasSlots(layout: PageLayout): boolean {
  return layout.getAllElementLayouts().length > 0;
}
