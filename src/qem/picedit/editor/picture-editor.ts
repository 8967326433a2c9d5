import type { Filter } from "../filters/filter";
import { Filters, getFiltersKey } from "../filters/filters";
import {
  copyEdits,
  type EditablePicture,
  type EditablePictureProvider,
  EditablePictureWrapper,
} from "./editable-picture";

/** The model behind the picture editor's screens: they change a working copy, which `apply` writes back. */
export class PictureEditor extends nuvel.ui.Component implements EditablePictureProvider {
  static {
    nuvel.register(this, "qem.picedit.PictureEditor");
  }

  private edited: EditablePicture | null = null;
  private workingCopy: EditablePictureWrapper | null = null;
  /** The working copy as it was when the current section opened. */
  private temporarySettings: EditablePicture | null = null;

  onSetup(): nuvel.ListenerList<EditablePicture | null> {
    return nuvel.listOf(this, "onSetup");
  }

  onEditablePictureSelected(): nuvel.ListenerList<EditablePicture | null> {
    return nuvel.listOf(this, "onEditablePictureSelected");
  }

  setup(picture: EditablePicture | null): void {
    this.edited = picture;
    this.workingCopy = picture && new EditablePictureWrapper(picture);
    this.clearTemporarySettings();
    this.onSetup().trigger(picture);
    this.onEditablePictureSelected().trigger(this.workingCopy);
  }

  getEditablePicture(): EditablePictureWrapper | null {
    return this.workingCopy;
  }

  getDefaultFilters(): Record<string, Filter[]> {
    return new Filters().defaultFilters;
  }

  getAllFilters(): Filter[] {
    return [...(this.workingCopy?.getFilters() ?? [])];
  }

  /** Replaces all filters, by these very objects: a slider goes on with the one that it handed in. */
  addFilters(list: readonly Filter[]): void {
    const filters = new Filters();
    filters.push(...list);
    this.workingCopy?.setFilters(filters);
  }

  getActiveDefaultFilterName(): string | null {
    const key = getFiltersKey(this.getAllFilters().filter((each) => !each.hasDefaultSetting()));
    const presets = Object.entries(this.getDefaultFilters());
    return presets.find(([, filters]) => getFiltersKey(filters) === key)?.[0] ?? null;
  }

  applyCroppingFromCropper(cropper: Pick<EditablePicture, "getCropping">): void {
    this.workingCopy?.setCropping(cropper.getCropping());
  }

  saveTemporarySettings(): void {
    this.temporarySettings = this.workingCopy && new EditablePictureWrapper(this.workingCopy);
  }

  loadTemporarySettings(): void {
    const { temporarySettings, workingCopy } = this;
    if (temporarySettings && workingCopy) copyEdits(temporarySettings, workingCopy);
  }

  clearTemporarySettings(): void {
    this.temporarySettings = null;
  }

  /** Removes filters and cropping from the working copy, and when asked from the picture too. */
  reset(isApplied = false): void {
    const { workingCopy } = this;
    if (!workingCopy) return;
    workingCopy.setEditMode(true);
    workingCopy.setFilters(new Filters());
    workingCopy.setCropping(null);
    workingCopy.setEditMode(false);
    if (isApplied) this.apply();
  }

  apply(): void {
    const { edited, workingCopy } = this;
    if (!edited || !workingCopy) return;
    workingCopy.getFilters().removeFilterWithDefaultSetting();
    copyEdits(workingCopy, edited);
    this.setup(edited);
  }
}
