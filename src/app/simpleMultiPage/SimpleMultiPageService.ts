import { Injectable, inject } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import type { Composition } from "@/composer/composition/Composition";
import { carryBackgroundOn } from "@/composer/composition/conversion";
import type { Page } from "@/composer/composition/Page";
import type { PictureElement } from "@/composer/composition/PictureElement";
import type { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { Picture } from "@/picture/Picture";
import { TOAST_DURATION } from "@/vrx-ui/toast/ToastConfig";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { isReplaying } from "@/zirca/undo/operation";
import { Composer3Service } from "../composer3/core/Composer3Service";

export const itemCountOptionName = "itemCount";

/** Fills a set of cards with one picture each, and takes cards out of it. */
@Injectable({ providedIn: "root" })
export class SimpleMultiPageService {
  private readonly composer3Service = inject(Composer3Service);
  private readonly toaster = inject(ToasterService);

  readonly processAddedPictures$ = new BehaviorSubject(false);

  getItemCount(cartItem: CompositionCartItem): number {
    return Number(cartItem.getOptionValue(itemCountOptionName)?.getId());
  }

  /** The views that the overview shows. */
  async getFilledViews(cartItem: CompositionCartItem): Promise<View2D[]> {
    const views = await this.composer3Service.getPreviewViews(cartItem);
    return views.filter((view) => !view.isEmpty());
  }

  /** Lets the user choose pictures, and returns how many were chosen. */
  async addPictures(cartItem: CompositionCartItem): Promise<number> {
    const pictures = await this.composer3Service.addPicturesByDialog();
    if (pictures.length === 0) return 0;
    this.processAddedPictures$.next(true);
    try {
      await this.placePictures(cartItem, pictures);
      return pictures.length;
    } finally {
      this.processAddedPictures$.next(false);
      this.composer3Service.completeAddPicturesProcess();
    }
  }

  /** The set grows as far as they need it to, in the same undo step. */
  async placePictures(cartItem: CompositionCartItem, pictures: readonly Picture[]): Promise<void> {
    const project = await cartItem.getProject();
    const countBefore = this.getItemCount(cartItem);
    const missing = pictures.length - getFreePlaces(project.getComposition()).length;
    if (missing > 0) {
      await this.composer3Service.setItemCountToNeeded(
        cartItem,
        countBefore + missing,
        itemCountOptionName,
        false,
      );
    }
    const places = getFreePlaces(project.getComposition());
    for (const [index, place] of places.slice(0, pictures.length).entries()) {
      place.setPicture(pictures[index]);
    }
    project.getTransactionManager()?.commit();

    // A set that is sold in one size has no such option.
    const count = this.getItemCount(cartItem) || project.getComposition().getNumPages();
    const leftOut = pictures.length - places.length;
    if (leftOut > 0) {
      const message = nuvel.message("app.multiPageSimple.limitReached.toast", leftOut, count);
      this.toaster.showFailureToast(message);
    } else if (count > countBefore) {
      const message = nuvel.message("app.multiPageSimple.upgrade.toast", count);
      const notice = this.toaster.showSimpleMessageToast(message, TOAST_DURATION.LONG);
      // No longer true of another set, nor once the photos are undone.
      cartItem.onOptionChange.first().subscribe(() => notice.close(true));
    }
  }

  /** The indices count filled views only. The caller commits. */
  async clearViewsAndMoveToEnd(
    cartItem: CompositionCartItem,
    indices: readonly number[],
  ): Promise<void> {
    const composition = (await cartItem.getProject()).getComposition();
    const views = await this.getFilledViews(cartItem);
    const deleted = new Set(indices.flatMap((index) => views[index]?.getPageGroups() ?? []));
    composition.rearrangePageGroups(
      composition.getPageGroups().filter((group) => !deleted.has(group)),
    );
    addMissingPlaces(composition);
  }
}

/** An empty card counts as a place for a picture, also in the check before an order. */
export function addMissingPlaces(composition: Composition): void {
  // The history has its own.
  if (isReplaying(composition)) return;
  const others = composition.getPages().filter((page) => page.getElements().length > 0);
  for (const page of composition.getEmptyPages()) {
    if (page.getPictureElements().length > 0) continue;
    page.addPictureElement();
    dressLike(others, page);
  }
}

/** What was chosen for all cards, free ones among them, also holds for one that comes later. */
function dressLike(others: readonly Page[], page: Page): void {
  carryBackgroundOn(others, [page]);
  // One with a text has a layout of its own.
  const alike = others.filter((each) => each.getElements().length === 1);
  const [layout] = alike.map((each) => each.getLayout());
  if (layout && alike.every((each) => each.getLayoutId() === layout.getId())) layout.apply(page);
}

function getFreePlaces(composition: Composition): PictureElement[] {
  addMissingPlaces(composition);
  return composition.getEmptyPictureElements();
}
