import type { ToasterService } from "../../../../services/ToasterService";
import { component, inject, input } from "../../../../utils/bridge/marks";
import { focusFirstHeading } from "../../../../utils/focusFirstHeading";
import type { VistrelXApp } from "../../../../vrx/VistrelXApp";
import type { ComposerService } from "../../../ComposerService";
import {
  acceptDroppedFiles,
  getSelectionDialogOptions,
  invitesFileDrop,
  offersCloudPhotos,
  usesPopOver,
} from "../../../pictures/addingPictures";
import type { ImageSelectionService } from "../../../pictures/ImageSelectionService";
import { listenInScope } from "../../listenInScope";
import type { WizardService } from "../../service/WizardService";
import { PictureListStep } from "../PictureListStep";

/** Collects the pictures of the book. The engine always holds those of the list, in its order. */
@component({ templateUrl: "ImageSelectionStep.ng.html" })
@inject(
  "$scope",
  "$element",
  "WizardService",
  "ComposerService",
  "ImageSelectionService",
  "ToasterService",
  "vrxApp",
)
export class ImageSelectionStep extends PictureListStep {
  @input() active = false;
  @input() continueButtonKey = "";

  bookPictures?: qem.media.PictureList;
  bookPicturesCount = 0;
  readonly useImageSelectionPopOver: boolean;
  readonly useCloudPhotos: boolean;
  readonly isDropArea: boolean;
  private readonly isPhone: boolean;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly wizards: WizardService,
    private readonly composer: ComposerService,
    private readonly imageSelection: ImageSelectionService,
    private readonly toaster: ToasterService,
    private readonly vrxApp: VistrelXApp,
  ) {
    super();
    this.isPhone = vrxApp.device === "phone";
    this.isDropArea = invitesFileDrop(vrxApp);
    this.useImageSelectionPopOver = usesPopOver(vrxApp);
    this.useCloudPhotos = offersCloudPhotos(vrxApp);
  }

  $onInit(): void {
    const [listElement] = this.element.find(".bookPictures");
    if (!listElement) return;
    const list = this.adopt(new qem.media.PictureList(listElement));
    this.bookPictures = list;
    list.setSortOrder(qem.media.PictureListSortOrder.EXIF_DATE);
    this.follow(list);
    acceptDroppedFiles(list, () => list);
    this.imageSelection.setCurrentPictureConsumer(list);
    this.wizards.pictureList = list;
  }

  $onChanges({ active }: angular.IOnChangesObject): void {
    const needsPictures = this.bookPicturesCount === 0 && !this.useImageSelectionPopOver;
    if (!active?.currentValue || !this.isPhone || !needsPictures) return;
    // Not before the list is there to take them.
    this.scope.$evalAsync(() => this.openImageSelectionDialog());
  }

  override $onDestroy(): void {
    if (this.wizards.pictureList === this.bookPictures) this.wizards.pictureList = null;
    super.$onDestroy();
  }

  get displayMultiSelectionHelp(): boolean {
    return this.bookPicturesCount === 1 && !this.bookPictures?.hasRemotePictures();
  }

  openImageSelectionDialog(): void {
    this.imageSelection.openImageSelectionDialog(getSelectionDialogOptions(this.vrxApp));
  }

  openSortInfoDialog(): void {
    this.wizards.openDialog({
      template: "WizardSortInfoDialog.ng.html",
      className: "wizardSortInfoDialog",
      center: !this.isPhone,
      fullsize: this.isPhone,
    });
  }

  private follow(list: qem.media.PictureList): void {
    listenInScope(this.scope, list.onItemsAdded(), () => {
      // The large button that has asked for the first pictures goes, and would take the focus along.
      if (this.bookPicturesCount === 0) setTimeout(focusFirstHeading);
      this.setWizardPictures();
      this.composer.setProductChanged(true);
      this.imageSelection.closePictureSource();
    });
    // Only now are the pictures of a file chooser sorted.
    listenInScope(this.scope, list.onAllPicturesAdded(), (count) => {
      if (count <= 0) return;
      this.setWizardPictures();
      this.toaster.showCount(nuvel.message("app.editor.toast.picturesAdded", count));
    });
    listenInScope(this.scope, list.onItemsRemoved(), () => this.setWizardPictures());
  }

  private setWizardPictures(): void {
    const pictures = this.wizards.pictureList?.getPictures();
    if (!pictures) return;
    this.bookPicturesCount = pictures.length;
    this.wizards.wizard.setPictures(pictures);
  }
}
