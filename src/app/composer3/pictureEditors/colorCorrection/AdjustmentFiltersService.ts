import { Injectable } from "@angular/core";
import { Subject } from "rxjs";
import type { EditablePicture } from "@/picture/EditablePicture";
import { AdjustmentFilter } from "@/picture/filters/AdjustmentFilter";
import type { Filter } from "@/picture/filters/Filter";

const COLOR_CORRECTION_TAG = "color-correction";

export const colorCorrectionOptions = ["brightness", "saturation", "contrast"] as const;

export type ColorCorrectionOption = (typeof colorCorrectionOptions)[number];
export type ColorCorrectionValues = Partial<Record<ColorCorrectionOption, number>>;

const isCorrection = (filter: Filter) => filter.getTag() === COLOR_CORRECTION_TAG;

/** Keeps a picture's colour correction: the one adjustment filter with its tag. Callers commit. */
@Injectable({ providedIn: "root" })
export class AdjustmentFiltersService {
  readonly onChange = new Subject<void>();

  applyColorCorrection(picture: EditablePicture, correction: Filter): void {
    let filter = this.getColorCorrectionFilter(picture);
    if (!filter) {
      filter = this.createDefaultColorCorrection();
      picture.getFilters().add(filter);
    }
    for (const id of colorCorrectionOptions)
      filter.setOption(id, correction.getOption(id).getValue());
    this.onChange.next();
  }

  revertColorCorrection(picture: EditablePicture | null): void {
    if (!picture) return;
    this.removeColorCorrection(picture);
    this.onChange.next();
  }

  setColorCorrectionFilterValues(filter: Filter, values: ColorCorrectionValues): void {
    for (const id of colorCorrectionOptions) {
      const value = values[id];
      if (value !== undefined) filter.setOption(id, value);
    }
  }

  isColorCorrectionApplied(picture: EditablePicture | null): boolean {
    return this.getColorCorrectionFilter(picture)?.hasEffect() ?? false;
  }

  getColorCorrectionFilter(picture: EditablePicture | null): Filter | null {
    return picture?.getFilters().getAll().find(isCorrection) ?? null;
  }

  createDefaultColorCorrection(): Filter {
    const filter = new AdjustmentFilter();
    filter.setTag(COLOR_CORRECTION_TAG);
    return filter;
  }

  removeColorCorrection(picture: EditablePicture): void {
    const filters = picture.getFilters();
    for (const filter of filters.getAll().filter(isCorrection)) filters.remove(filter);
  }
}
