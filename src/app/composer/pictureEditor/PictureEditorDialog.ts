import { applyScopeIfSafe } from "../../utils/bridge/applyScope";
import { component, inject } from "../../utils/bridge/marks";
import { AbstractDialog } from "./AbstractDialog";
import { FREE_RATIO, listAspectRatios } from "./aspectRatios";
import type { PictureEditorOptions, PictureEditorService } from "./PictureEditorService";

/** The share of a side whose loss is not worth a notice. */
const UNNOTICED_TRIM = 0.03;

type Section = "effects" | "adjustments" | "crop";

/**
 * Crops and corrects one picture. All sections change a working copy: "back" returns it to where the section
 * began, and only `apply` writes it to the picture.
 */
@component({ templateUrl: "PictureEditorDialog.ng.html", controllerAs: "editorDialog" })
@inject("PictureEditorService")
export class PictureEditorDialog extends AbstractDialog {
  readonly sections: readonly { name: Section; icon: string }[] = [
    { name: "effects", icon: "images/button/photo_editor" },
    { name: "adjustments", icon: "images/button/color_brightness" },
    { name: "crop", icon: "images/cropRotate" },
  ];
  readonly pictureEditor = new qem.picedit.PictureEditor();
  /** Empty for the main section. */
  currentSection: Section | "" = "";
  defaultFilters: Record<string, qem.picedit.Filter[]> = {};
  selectedFilter: string | null = null;
  imageDirty = false;
  /** Since the dialog has opened. */
  hasChanges = false;
  aspectRatios: Readonly<Record<string, string>> = {};
  currentAspectRatio = FREE_RATIO;
  adaptCropperTargetSize = false;

  private readonly pictureViewer = new qem.picedit.EditablePictureViewer();
  private tool?: qem.cropper.Cropper;
  private trimShape: nuvel.Dimension | null = null;

  constructor(
    service: PictureEditorService,
    ...base: ConstructorParameters<typeof AbstractDialog>
  ) {
    super(...base);
    service.showEditorDialogListeners.add(this.onDialogOpen, this, this.scope);
    this.pictureViewer.setProvider(this.pictureEditor);
  }

  $postLink(): void {
    const preview = this.element.find(".preview").append(this.pictureViewer.element);
    preview.on("keepwork", () => {
      if (this.currentSection) this.applyFilter();
      this.apply();
    });
  }

  $onDestroy(): void {
    for (const widget of [this.pictureViewer, this.pictureEditor]) {
      if (!widget.isDestroyed()) widget.destroy();
    }
  }

  get cropper(): qem.cropper.Cropper | undefined {
    return this.tool;
  }

  set cropper(cropper: qem.cropper.Cropper | undefined) {
    this.tool = cropper;
    cropper?.onEditablePictureSelected().add(this.updateAspectRatios, this);
    cropper?.setProvider(this.pictureEditor);
  }

  onDialogOpen({ picture, adaptCropperTargetSize }: PictureEditorOptions): void {
    this.openDialog();
    this.currentSection = "";
    this.hasChanges = false;
    this.adaptCropperTargetSize = adaptCropperTargetSize;
    // The binding would pass it on only after the ratios have been read from the crop box.
    this.cropper?.setAdaptTargetSizeToPictureAR(adaptCropperTargetSize);
    // A frame or a print keeps its shape whatever the cropping, and the preview must not promise more.
    this.trimShape = picture.getTrimShape?.() ?? null;
    this.pictureViewer.setFixedSize(this.trimShape, adaptCropperTargetSize);
    this.pictureViewer.setUseCssBackgroundSizeCoverInsteadOfContain(this.trimShape !== null);
    this.pictureEditor.setup(picture);
    this.defaultFilters = this.pictureEditor.getDefaultFilters();
    this.updateImageDirty();
    applyScopeIfSafe(this.scope);
  }

  protected override onDialogHide(): void {
    if (!this.pictureViewer.isDestroyed()) this.pictureViewer.setup(null);
  }

  openFilterSection(section: Section): void {
    this.pictureEditor.saveTemporarySettings();
    this.pictureEditor.loadTemporarySettings();
    this.showSection(section);
    this.selectedFilter = this.pictureEditor.getActiveDefaultFilterName();
  }

  selectFilter(name: string): void {
    if (!name) return;
    this.pictureEditor.addFilters(this.defaultFilters[name] ?? []);
    this.selectedFilter = name;
  }

  setAspectRatioToCropper(): void {
    const { cropper } = this;
    if (!cropper?.getEditablePicture()) return;
    const isFixed = this.currentAspectRatio !== FREE_RATIO;
    if (isFixed) cropper.setAspectRatio(Number(this.currentAspectRatio));
    cropper.setAspectRatioLock(isFixed);
  }

  /** Whether the chosen ratio is another than that of the frame or the print. */
  get isCroppingTrimmed(): boolean {
    const { trimShape } = this;
    if (!trimShape) return false;
    const shapes = this.adaptCropperTargetSize ? [trimShape, trimShape.swap()] : [trimShape];
    const chosen = Number(this.currentAspectRatio);
    return shapes.every((shape) => Math.abs(chosen / shape.getAspectRatio() - 1) > UNNOTICED_TRIM);
  }

  /** Keeps what was done in the section. */
  applyFilter(): void {
    if (this.currentSection === "crop" && this.cropper) {
      this.pictureEditor.applyCroppingFromCropper(this.cropper);
    }
    this.hasChanges = true;
    this.updateImageDirty();
    this.showSection("");
  }

  /** Drops what was done in the section. */
  back(): void {
    this.showSection("");
    this.pictureEditor.loadTemporarySettings();
    this.pictureEditor.clearTemporarySettings();
    this.updateAspectRatios();
  }

  resetChanges(): void {
    if (!this.imageDirty) return;
    this.pictureEditor.reset(false);
    this.updateAspectRatios();
    this.imageDirty = false;
    this.hasChanges = true;
  }

  override apply(): void {
    this.pictureEditor.apply();
    this.closeDialog();
  }

  /** The button that was pressed goes with its section, so the dialog takes the focus. */
  private showSection(section: Section | ""): void {
    this.currentSection = section;
    this.element[0].focus({ preventScroll: true });
  }

  private updateImageDirty(): void {
    const { pictureEditor } = this;
    this.imageDirty =
      pictureEditor.getAllFilters().length > 0 ||
      Boolean(pictureEditor.getEditablePicture()?.getCropping());
  }

  private updateAspectRatios(): void {
    if (!this.cropper?.getEditablePicture()) return;
    const { labels, current } = listAspectRatios(this.cropper.getAspectRatio());
    this.aspectRatios = labels;
    this.currentAspectRatio = current;
    this.cropper.setAspectRatioLock(current !== FREE_RATIO);
  }
}
