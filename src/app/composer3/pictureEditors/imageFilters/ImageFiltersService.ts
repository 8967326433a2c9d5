import { Injectable, inject } from "@angular/core";
import { concatMap, from, type Observable, Subject } from "rxjs";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import type { EditablePicture } from "@/picture/EditablePicture";
import { defaultFilters } from "@/picture/filters/defaultFilters";
import type { Filter } from "@/picture/filters/Filter";
import { Composer3Service } from "../../core/Composer3Service";
import { AdjustmentFiltersService } from "../colorCorrection/AdjustmentFiltersService";

export const ORIGINAL_TAG = "original";

/** The longer side in pixels. */
const filterPreviewSize = 200;

export interface FilterPreview {
  /** None for the picture as it is. */
  readonly filter: Filter | null;
  readonly name: string;
  readonly previewImageDataUrl: string;
}

/** Gives a picture one of the ready-made looks. They are known by their tags, which a stored design keeps. */
@Injectable({ providedIn: "root" })
export class ImageFiltersService {
  private readonly adjustments = inject(AdjustmentFiltersService);
  private readonly composer3 = inject(Composer3Service);

  readonly defaultFilters = Object.entries(defaultFilters).map(([name, preset]) => {
    const filter = preset.clone();
    filter.setTag(name);
    return filter;
  });

  readonly onChange = new Subject<void>();

  /** Replaces all filters; a colour correction only with the user's consent. */
  async applyFilter(picture: EditablePicture, { filter }: FilterPreview): Promise<void> {
    if (this.adjustments.isColorCorrectionApplied(picture)) {
      if (!(await this.composer3.askInDialog("color-correction-reset-dialog"))) return;
      this.adjustments.revertColorCorrection(picture);
    }
    this.setFilters(picture, filter ? [filter.clone()] : []);
  }

  async revertFilters(picture: EditablePicture): Promise<void> {
    const filters = picture.getFilters().getAll();
    const kept = filters.filter((filter) => !Object.hasOwn(defaultFilters, filter.getTag()));
    if (kept.length < filters.length) this.setFilters(picture, kept);
  }

  /** One after another, the unfiltered one first. Unsubscribing spares the rest. */
  createFilterPreviews(picture: EditablePicture): Observable<FilterPreview> {
    return from([null, ...this.defaultFilters]).pipe(
      concatMap((preset) => this.createFilterPreview(picture, preset)),
    );
  }

  async createFilterPreview(
    picture: EditablePicture,
    filter: Filter | null,
  ): Promise<FilterPreview> {
    const copy = picture.clone(true);
    copy.resetCropping();
    copy.getFilters().set(filter ? [filter.clone()] : []);
    // With the cache, the photo is decoded once for all its previews.
    const image = await copy.loadImage(filterPreviewSize, {
      cache: GlobalImageCache.getInstance(),
    });
    const name = filter?.getTag().replace(" ", "_") ?? ORIGINAL_TAG;
    return { filter, name, previewImageDataUrl: image.src };
  }

  getActiveFilterTag(picture: EditablePicture): string {
    const filters = picture.getFilters().getAll();
    const tags = new Set(filters.map((filter) => filter.getTag()));
    return Object.keys(defaultFilters).findLast((tag) => tags.has(tag)) ?? ORIGINAL_TAG;
  }

  setFilters(picture: EditablePicture, filters: readonly Filter[]): void {
    picture.getFilters().set(filters);
    this.onChange.next();
  }
}
