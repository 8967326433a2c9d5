import { Injectable, inject } from "@angular/core";
import { Subject } from "rxjs";
import type { Picture } from "@/picture/Picture";
import { Composer3Service } from "../../composer3/core/Composer3Service";
import {
  PictureManagerService,
  type SortOrder,
  type SortType,
} from "../../composer3/pictureManager/PictureManagerService";

/** The pictures from which the wizard builds a book, in their order. The panel reorders them in place. */
@Injectable({ providedIn: "root" })
export class PhotosManagerService {
  private readonly composer3 = inject(Composer3Service);
  private readonly pictureManager = inject(PictureManagerService);

  coverPictures: Picture[] = [];
  pictures: Picture[] = [];
  sortedBy: SortType = "unsorted";
  sortOrder: SortOrder = "ascending";

  readonly onPicturesChanged$ = new Subject<void>();
  readonly onSortingChanged$ = new Subject<void>();

  constructor() {
    // The next book starts without the pictures of this one.
    this.composer3.composition.subscribe((composition) => {
      if (composition) return;
      this.coverPictures = [];
      this.pictures = [];
      this.sortedBy = "unsorted";
    });
  }

  areSamePictures(a?: Picture | null, b?: Picture | null): boolean {
    return this.pictureManager.areSamePictures(a, b);
  }

  /** Skips those that are listed. The first goes to a cover that can take a picture and has none. */
  addPictures(pictures: readonly Picture[]): void {
    const hasCover = Boolean(this.composer3.compositionSnapshot?.getCoverPage());
    const known = new Set([...this.coverPictures, ...this.pictures].map((one) => one.getLocalId()));
    const countBefore = known.size;
    for (const picture of pictures) {
      if (known.has(picture.getLocalId())) continue;
      known.add(picture.getLocalId());
      const isForCover = hasCover && this.coverPictures.length === 0;
      (isForCover ? this.coverPictures : this.pictures).push(picture);
    }
    if (known.size === countBefore) {
      const [picture] = pictures;
      if (!picture || !hasCover || this.coverPictures.length > 0) return;
      // Chosen for the emptied cover, it stays on its page as well.
      this.coverPictures.push(picture);
    }
    this.applySort();
    this.onPicturesChanged$.next();
  }

  deletePictureFromCover(picture: Picture): void {
    if (this.pictureManager.deleteFrom(this.coverPictures, picture)) this.onPicturesChanged$.next();
  }

  deletePictureFromPages(picture: Picture): void {
    if (this.pictureManager.deleteFrom(this.pictures, picture)) this.onPicturesChanged$.next();
  }

  sortBy(type: SortType, order: SortOrder): void {
    this.sortedBy = type;
    this.sortOrder = order;
    this.applySort();
    this.onSortingChanged$.next();
    this.onPicturesChanged$.next();
  }

  /** The order is the user's own from now on: new pictures go to its end. */
  setLastCustomSort(): void {
    this.sortedBy = "unsorted";
    this.onSortingChanged$.next();
  }

  private applySort(): void {
    this.pictures = this.pictureManager.sortPictures(this.pictures, this.sortedBy, this.sortOrder);
  }
}
