import { Injectable, inject } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import type { Composition } from "@/composer/composition/Composition";
import type { Page } from "@/composer/composition/Page";
import { isBookType, ProductType } from "@/composer/composition/ProductType";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { Project } from "@/composer/project/Project";
import type { Picture } from "@/picture/Picture";
import { TOAST_DURATION } from "@/vrx-ui/toast/ToastConfig";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { commit } from "@/zirca/undo/TransactionManager";
import { Composer3Service } from "../../composer3/core/Composer3Service";
import { LoaderService } from "../../services/LoaderService";
import { pageCountOptionName } from "../settings";
import { getInnerPages } from "./bookPages";
import { fillPages, layOut } from "./dealPictures";

export const DEFAULT_DENSITY = 2;

/** Under this name the project keeps the wizard's density for pictures that are added later. */
const DENSITY_KEY = "density";

export interface WizardConfiguration {
  readonly coverPictures: readonly Picture[];
  /** Pictures a page. */
  readonly density: number;
}

export interface PictureRange {
  readonly minPictures: number;
  readonly maxPictures: number;
}

/** Fills a book with pictures, and gives it the number of pages that they need. */
@Injectable({ providedIn: "root" })
export class SimpleBookService {
  private readonly composer3 = inject(Composer3Service);
  private readonly loader = inject(LoaderService);
  private readonly toaster = inject(ToasterService);

  /** True while chosen files are being read. */
  readonly processAddedPictures$ = new BehaviorSubject(false);

  /** The loader stays: whoever places the pictures hides it. */
  async getPicturesByDialog(): Promise<Picture[]> {
    try {
      return await this.composer3.selectPictures(true, (index, count) => {
        if (index === 1) {
          this.processAddedPictures$.next(true);
          this.loader.showC3Loader();
        }
        this.loader.updateC3LoaderText(
          nuvel.message("app.tenzo.loader.pictureProgress", index, count),
        );
      });
    } finally {
      this.processAddedPictures$.next(false);
    }
  }

  async addPictures(cartItem: CompositionCartItem): Promise<Picture[]> {
    const pictures = await this.getPicturesByDialog();
    await this.addPicturesToComposition(pictures, cartItem);
    return pictures;
  }

  /** The pictures and the pages that they need are one undo step. */
  async addPicturesToComposition(
    pictures: readonly Picture[],
    cartItem: CompositionCartItem,
    wizardConfig?: WizardConfiguration,
  ): Promise<void> {
    try {
      const project = await cartItem.getProject();
      const previous = this.getPageCountOptionValue(cartItem);
      const count =
        project.getComposition().getProductType() === ProductType.BOOK
          ? await this.addPicturesWithAutoLayout(cartItem, pictures, wizardConfig)
          : await this.addSinglePicturePages(cartItem, pictures);
      const added = (count ?? previous) - previous;
      if (added > 0) this.showUpgradeNotification(added, cartItem.getPrice());
      if (added < 0) this.showDowngradeNotification(-added, cartItem.getPrice());
      this.commit(project);
    } finally {
      this.processAddedPictures$.next(false);
      this.loader.hideLoader();
    }
  }

  /** Returns the page count, if it had to be set. */
  async addSinglePicturePages(
    cartItem: CompositionCartItem,
    pictures: readonly Picture[],
  ): Promise<number | undefined> {
    const project = await cartItem.getProject();
    const pageCount = await this.makeRoom(cartItem, project, pictures.length);
    const targets = this.getEmptyPagesForNewPictures(project);
    this.reportSurplus(cartItem, pictures.length - targets.length);
    for (const [index, page] of targets.slice(0, pictures.length).entries()) {
      (page.getEmptyPictureElements()[0] ?? page.addPictureElement()).setPicture(pictures[index]);
    }
    return pageCount;
  }

  /**
   * The wizard's pictures fill the whole book, which gets the size that their density asks for. Others go
   * behind the last filled page. Returns the page count, if it had to be set.
   */
  async addPicturesWithAutoLayout(
    cartItem: CompositionCartItem,
    pictures: readonly Picture[],
    wizardConfig?: WizardConfiguration,
  ): Promise<number | undefined> {
    const project = await cartItem.getProject();
    if (wizardConfig) project.setData(DENSITY_KEY, wizardConfig.density);
    const density = Number(project.getData(DENSITY_KEY) ?? DEFAULT_DENSITY);
    const needed = Math.ceil(pictures.length / density);
    let pageCount: number | undefined;
    let targets: Page[];
    if (wizardConfig) {
      // Until there are pictures, the book keeps the size that was chosen in the shop.
      if (needed > 0) pageCount = await this.setPageCountToNeeded(cartItem, needed, false);
      const composition = project.getComposition();
      const cover = composition.getCoverPage();
      if (cover) layOut(cover, wizardConfig.coverPictures);
      targets = getInnerPages(composition);
    } else {
      pageCount = await this.makeRoom(cartItem, project, needed);
      targets = this.getEmptyPagesForNewPictures(project);
    }
    if (targets.length === 0) this.reportSurplus(cartItem, pictures.length);
    fillPages(targets, pictures);
    return pageCount;
  }

  /** Raises the page count, without a commit, until this many pages are free. */
  private async makeRoom(
    cartItem: CompositionCartItem,
    project: Project,
    pageCount: number,
  ): Promise<number | undefined> {
    const targets = this.getEmptyPagesForNewPictures(project);
    if (targets.length >= pageCount) return undefined;
    const pages = project.getComposition().getPages();
    const lastFilled = this.getLastNonEmptyPage(project);
    const kept = lastFilled ? pages.slice(0, pages.indexOf(lastFilled) + 1) : [];
    const filledInner =
      kept.filter((page) => !page.isCover()).length + Number(this.hasFixedLastPage(project));
    const coverShare = Math.min(pageCount, targets.filter((page) => page.isCover()).length);
    return this.setPageCountToNeeded(cartItem, filledInner + pageCount - coverShare, false);
  }

  /** Sets the smallest step that gives this many inner pages, else the largest. */
  async setPageCountToNeeded(
    cartItem: CompositionCartItem,
    neededPageCount: number,
    doCommit = true,
  ): Promise<number | undefined> {
    // With just one inside of the cover left blank, each step gives a page less than it says.
    const pages = getInnerPages((await cartItem.getProject()).getComposition());
    const shortfall = Math.max(0, this.getPageCountOptionValue(cartItem) - pages.length);
    const step = neededPageCount + shortfall;
    return this.composer3.setItemCountToNeeded(cartItem, step, pageCountOptionName, doCommit);
  }

  async canAddMorePictures(cartItem: CompositionCartItem): Promise<boolean> {
    return (
      this.getEmptyPagesForNewPictures(await cartItem.getProject()).length > 0 ||
      this.getPageCountOptionValue(cartItem) !== this.getMaxPageCountOptionValue(cartItem)
    );
  }

  async getMinMaxPicturesCount(cartItem: CompositionCartItem): Promise<PictureRange> {
    const pages = (await cartItem.getProject()).getComposition().getPages();
    const covers = pages.filter((page) => page.isCover()).length;
    const steps = this.getSteps(cartItem);
    return { minPictures: steps[0] + covers, maxPictures: steps.at(-1)! + covers };
  }

  /** The empty pages behind the last filled one. */
  getEmptyPagesForNewPictures(project: Project): Page[] {
    const pages = project.getComposition().getPages();
    const lastFilled = this.getLastNonEmptyPage(project);
    return pages
      .slice(lastFilled ? pages.indexOf(lastFilled) + 1 : 0)
      .filter((page) => this.isEmptyPage(page));
  }

  /** A fixed last page doesn't count: new pages come before it. */
  getLastNonEmptyPage(project: Project): Page | undefined {
    const pages = project.getComposition().getPages();
    if (this.hasFixedLastPage(project)) pages.pop();
    return pages.findLast((page) => !this.isEmptyPage(page));
  }

  /** A page is not free either when a picture of its neighbour reaches over it. */
  isEmptyPage(page: Page): boolean {
    return page.isPageReallyEmpty();
  }

  hasFixedLastPage(project: Project): boolean {
    const composition = project.getComposition();
    return (
      composition.isMerged() &&
      isBookType(composition.getProductType()) &&
      this.isCompositionWithNotDesignableInnerBackCoverPage(composition) &&
      !composition.getPages().at(-1)!.isEmpty()
    );
  }

  isCompositionWithNotDesignableInnerBackCoverPage(composition: Composition): boolean {
    const last = composition.getPageGroups().at(-1);
    return last?.getNumPages() === 1 && !last.isCover() && last.getPage().getX() === 0;
  }

  getPageCountOptionValue(cartItem: CompositionCartItem): number {
    return Number(cartItem.getOptions()[pageCountOptionName] ?? this.getSteps(cartItem)[0]);
  }

  getMaxPageCountOptionValue(cartItem: CompositionCartItem): number {
    return this.getSteps(cartItem).at(-1)!;
  }

  /** A book that is sold in one size has no such option, but pages. */
  private getSteps(cartItem: CompositionCartItem): number[] {
    const steps = this.composer3.getSortedValidItemCounts(cartItem, pageCountOptionName);
    const composition = this.composer3.compositionSnapshot;
    return steps.length > 0 || !composition ? steps : [getInnerPages(composition).length];
  }

  commit(project: Project): void {
    commit(project);
  }

  showUpgradeNotification(pages: number, price: number): void {
    this.reportSize("app.simpleBook.upgrade.toast", pages, price);
  }

  showDowngradeNotification(pages: number, price: number): void {
    this.reportSize("app.simpleBook.downgrade.toast", pages, price);
  }

  private reportSize(key: string, pages: number, price: number): void {
    const message = nuvel.message(key, pages, nuvel.formatter.formatPrice(price));
    const notice = this.toaster.showSimpleMessageToast(message, TOAST_DURATION.LONG);
    // Its price no longer holds with other options, nor once the pages are undone.
    const cartItem = this.composer3.getActiveCartItem();
    cartItem?.onOptionChange.first().subscribe(() => notice.close(true));
  }

  private reportSurplus(cartItem: CompositionCartItem, count: number): void {
    if (count <= 0) return;
    const maxPages = this.getMaxPageCountOptionValue(cartItem);
    const message = nuvel.message("app.simpleBook.maxPagesReached.toast", count, maxPages);
    this.toaster.showFailureToast(message);
  }
}
