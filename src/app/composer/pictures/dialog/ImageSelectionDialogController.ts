import type { DeviceStatusService } from "../../../services/device/DeviceStatusService";
import { askBeforeUnload } from "../../../services/unsavedWork";
import { applyScopeIfSafe } from "../../../utils/bridge/applyScope";
import { inject } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import { usesPopOver } from "../addingPictures";
import type { FolderState, LocalSourceState, SnsState } from "../ImageSelectionService";
import { ToggleSignals } from "../ToggleSignals";
import { AbstractImageSelectionController } from "./AbstractImageSelectionController";

/** Phones have no selector for it, and more in a line when fewer than `PHONE_LINES` lines would be in view. */
const PHONE_ITEMS_PER_LINE = 3;
const PHONE_LINES = 1.5;

/** The dialog in which the user picks pictures from the device's folders or from cloud albums. */
@inject("vrxApp", "DeviceStatusService")
export class ImageSelectionDialogController extends AbstractImageSelectionController {
  readonly isPhone: boolean;
  isLocal = true;
  picturesCount = 0;
  private isPreparing = false;
  private currentSource: qem.io.FileSelector | null = null;
  private folder: FolderState["folder"] = null;
  private folderPictureCount = 0;
  private snsPictureCount = 0;
  private itemsPerLine = PHONE_ITEMS_PER_LINE;

  constructor(
    readonly vrxApp: Pick<VistrelXApp, "device" | "runtime">,
    private readonly deviceStatus: DeviceStatusService,
    ...base: ConstructorParameters<typeof AbstractImageSelectionController>
  ) {
    super(...base);
    const { pictureList: list, scope, service } = this;
    const { SINGLE, SIMPLE_MULTI } = nuvel.ui.SelectionMode;
    this.isPhone = vrxApp.device === "phone";
    list.setDoubleTapEnabled(false);
    list.setSelectionMode(scope.singleSelectionMode ? SINGLE : SIMPLE_MULTI);
    list.setSortOrder(qem.media.PictureListSortOrder.EXIF_DATE_INV);
    list.onItemsAdded().add(() => {
      this.selectArrived();
      this.picturesCount = list.getItemCount();
      applyScopeIfSafe(scope);
    });
    list.onSelectionChanged().add(() => {
      this.notePicked();
      applyScopeIfSafe(scope);
    });
    // Also when it begins to read files, and when it has them all.
    list.onApplyPicturesToConsumerChanged().add(() => applyScopeIfSafe(scope));
    list.onAllPicturesAdded().add(this.handleAllAdded, this);
    list.onResize().add(() => this.itemsPerLineChanged(this.itemsPerLine));
    service.currentFolderListeners.add(this.currentFolderChanged, this, scope);
    // From the web edition's first screen, Back leads to the retailer's page instead of closing the dialog.
    if (vrxApp.runtime === "lumora") {
      const stopAsking = askBeforeUnload(() => this.hasPicked);
      scope.$on("$destroy", stopAsking);
    }
    // The list replays its last signal, and a dialog can be closed only once it is in the page.
    const stopWaiting = scope.$on("ngDialog.opened", () => {
      stopWaiting();
      service.pictureSourceToggleListeners.add(this.handleToggle, this, scope);
    });
  }

  get offline(): boolean {
    return !this.deviceStatus.getDeviceOnline();
  }

  get loading(): boolean {
    return this.isPreparing || this.pictureList.hasClass("reading");
  }

  get selectsAll(): boolean {
    const { autoSelectAll } = this.scope;
    return autoSelectAll === "local" ? this.isLocal : autoSelectAll === true;
  }

  /** One by one, which takes longer than opening the dialog again. */
  get hasPicked(): boolean {
    return this.pictureList.picked.length > 0;
  }

  /** What an album selects by itself isn't picked: looking into one would bring it all. */
  private selectArrived(): void {
    const { pictureList: list, isLocal } = this;
    const { picked } = list;
    const wasChanged = !isLocal && picked.some((picture) => list.containsValue(picture));
    if (this.selectsAll && !wasChanged) {
      // Until the first lost photo came, those that have their prints seemed to be wanted once more.
      list.deselectAll();
      list.selectMissing();
    } else list.setSelectedValues(picked);
    if (!isLocal) list.picked = picked;
  }

  /** Whoever had to select something, after lost photos were chosen again, would pay for them twice. */
  private handleAllAdded(): void {
    const { pictureList: list, scope, hasPicked } = this;
    if (hasPicked || !list.getItemCount() || list.getMissing(list.getPictures()).length > 0) return;
    const text = nuvel.message("app.imageSelection.photosAreBack");
    qem.notification.showSimpleToast(text, qem.notification.ToastDuration.LONG).done();
    // Others, some of them in this dialog, are still to hear of the files.
    nuvel.defer(scope.closeThisDialog);
  }

  private notePicked(): void {
    const { pictureList: list, scope } = this;
    const elsewhere = scope.singleSelectionMode ? [] : list.getPickedElsewhere();
    list.picked = [...elsewhere, ...list.getSelectedPictures()];
  }

  /** Photos of the device were picked one by one, but those of an album may have to be dropped together. */
  get offersToggle(): boolean {
    const isPicked = this.isLocal && this.selectsAll;
    return this.isPhone && !isPicked && !this.scope.singleSelectionMode;
  }

  /** On phones the folders fill the dialog until one of them has pictures. */
  get pictureListVisible(): boolean {
    return !this.isPhone || (this.isLocal ? this.folderPictureCount : this.snsPictureCount) > 0;
  }

  /** The key of what stands in place of the pictures. */
  get emptyText(): string | null {
    if (this.loading || this.pictureList.getItemCount() > 0) return null;
    if (!this.isLocal) return "app.imageSelection.chooseAlbum";
    if (this.vrxApp.runtime === "browser") return null;
    if (!this.folder) return "app.imageSelection.chooseFolder";
    // The list is emptied before the next folder opens.
    return this.folder.getPictureCount() > 0 ? null : "app.imageSelection.emptyFolder";
  }

  itemsPerLineChanged(count: number): void {
    this.itemsPerLine = count;
    const { width, height } = this.pictureList.getSize().toObject();
    if (width === 0 || height === 0) return;
    const highest = this.isPhone ? height / PHONE_LINES : Number.POSITIVE_INFINITY;
    this.pictureList.setImageSize(Math.min(width / count, highest));
  }

  protected currentSourceChanged(source: qem.io.FileSelector): void {
    if (source === this.currentSource) return;
    this.currentSource = source;
    this.isLocal = !source.hasData("remote");
    this.pictureList.clear();
    this.pictureList.setFileSelector(source);
    this.showPickedFiles();
  }

  private currentFolderChanged({ folder, files }: FolderState): void {
    this.folder = folder;
    this.folderPictureCount = files?.length ?? 0;
  }

  protected snsStateChanged({ pictureCount }: SnsState): void {
    this.snsPictureCount = pictureCount;
  }

  protected localSourceStateChanged(state: LocalSourceState): void {
    this.isPreparing = state === "prepare";
    if (this.isPreparing) this.pictureList.clear();
    else this.showPickedFiles();
  }

  /** A device shows its folders again, but a browser hands over only what is chosen next. */
  private showPickedFiles(): void {
    const { pictureList: list } = this;
    if (!this.isLocal || !usesPopOver(this.vrxApp)) return;
    list.applyPictures(list.picked.filter((picture) => picture.isLocal()));
    this.folderPictureCount = list.getItemCount();
  }

  private handleToggle(signal: ToggleSignals): void {
    if (signal !== ToggleSignals.Open) this.scope.closeThisDialog();
  }

  protected imagesAdded(): void {
    if (!this.scope.staysOpen) this.scope.closeThisDialog();
  }
}
