import { Injectable, inject } from "@angular/core";
import { Subject } from "rxjs";
import type { Picture } from "@/picture/Picture";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { naturalCompare } from "@/zirca/string";
import { Composer3Service } from "../core/Composer3Service";
import { PictureManagerToastComponent } from "../core/PictureManagerToastComponent";

export type SortType = "date" | "alphabet" | "unsorted";
export type SortOrder = "ascending" | "descending";

const getBaseName = (picture: Picture) => picture.getName().replace(/\.[^.]*$/, "");

const comparisons: Record<SortType, (a: Picture, b: Picture) => number> = {
  date: (a, b) => a.getCreationDate().getTime() - b.getCreationDate().getTime(),
  alphabet: (a, b) => naturalCompare(getBaseName(a), getBaseName(b)),
  unsorted: () => 0,
};

/** The pictures at hand for a design: those it uses or has used, and those added for later. */
@Injectable({ providedIn: "root" })
export class PictureManagerService {
  private readonly composer3 = inject(Composer3Service);
  private readonly toaster = inject(ToasterService);

  pictures: Picture[] = [];
  sortedBy: SortType = "date";
  sortOrder: SortOrder = "ascending";

  readonly onPicturesChanged$ = new Subject<void>();
  readonly onSortingChanged$ = new Subject<void>();
  readonly onPicturesAdded$ = new Subject<void>();

  constructor() {
    // The next product starts without the pictures of this one.
    this.composer3.composition.subscribe((composition) => {
      if (!composition) this.clearPictures();
    });
  }

  areSamePictures(a?: Picture | null, b?: Picture | null): boolean {
    return !!a && !!b && a.getLocalId() === b.getLocalId();
  }

  /** Only ever adds. */
  syncWithComposition(): void {
    this.addToFront(this.composer3.compositionSnapshot?.getPictures() ?? []);
    this.pictures = this.sortPictures();
    this.onPicturesChanged$.next();
  }

  async addPicturesOnlyToManager(): Promise<void> {
    try {
      const pictures = await this.composer3.addPicturesByDialog();
      const added = this.addToFront(pictures);
      if (added < pictures.length) this.reportDuplicates(pictures.length - added);
      if (added === 0) return;
      this.sortedBy = "unsorted";
      this.onPicturesChanged$.next();
      this.onPicturesAdded$.next();
    } finally {
      this.composer3.completeAddPicturesProcess();
    }
  }

  clearPictures(): void {
    this.pictures = [];
    this.onPicturesChanged$.next();
  }

  deletePicture(picture: Picture): void {
    if (this.deleteFrom(this.pictures, picture)) this.onPicturesChanged$.next();
  }

  deleteFrom(pictures: Picture[], picture: Picture): boolean {
    const index = pictures.indexOf(picture);
    if (index >= 0) pictures.splice(index, 1);
    return index >= 0;
  }

  sortByDate(descending = false): void {
    this.sortBy("date", descending);
  }

  sortByAlphabet(descending = false): void {
    this.sortBy("alphabet", descending);
  }

  /** A copy, in which pictures that compare equal keep their order in both directions. */
  sortPictures(
    pictures: readonly Picture[] = this.pictures,
    sortedBy = this.sortedBy,
    sortOrder = this.sortOrder,
  ): Picture[] {
    const compare = comparisons[sortedBy];
    return [...pictures].sort(sortOrder === "ascending" ? compare : (a, b) => compare(b, a));
  }

  private sortBy(type: SortType, descending: boolean): void {
    const order = descending ? "descending" : "ascending";
    if (type === this.sortedBy && order === this.sortOrder) return;
    this.sortedBy = type;
    this.sortOrder = order;
    this.pictures = this.sortPictures();
    this.onPicturesChanged$.next();
    this.onSortingChanged$.next();
  }

  /** Returns how many were new. */
  private addToFront(pictures: readonly Picture[]): number {
    const known = new Set(this.pictures.map((picture) => picture.getLocalId()));
    const countBefore = this.pictures.length;
    for (const picture of pictures) {
      if (!known.has(picture.getLocalId())) this.pictures.unshift(picture);
      known.add(picture.getLocalId());
    }
    return this.pictures.length - countBefore;
  }

  private reportDuplicates(count: number): void {
    const message = nuvel.message("app.tenzo.pictureManager.picturesAlreadyAdded.toast", count);
    this.toaster.showToast(PictureManagerToastComponent, { data: { message }, immediate: true });
  }
}
