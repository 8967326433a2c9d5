import { GlobalModule } from "../../../utils/bridge/GlobalModule";
import { AbstractPrintsDialog } from "../problems/AbstractPrintsDialog";

/** Shows the selected print large, in the shape of its format. */
export class PicturePreviewDialogController extends AbstractPrintsDialog {
  private previewContainer!: qem.picedit.EditablePictureViewer;

  $postLink(): void {
    const { printsService, scope } = this;
    const viewer = new qem.picedit.EditablePictureViewer(this.element.find("#previewContainer")[0]);
    this.previewContainer = viewer;
    // The editor may announce its list before or after this dialog is made.
    printsService.printListListeners.add((list) => list?.setPicturePreview(viewer), this, scope);
    printsService.previewDialogListeners.add(this.onDialogOpen, this, scope);
  }

  private onDialogOpen(): void {
    const photo = this.printList?.getEditablePicture()?.getPhoto();
    if (!photo) return;
    nuvel.ui.get(this.element[0], nuvel.ui.Dialog)?.setTitle(photo.getName());
    this.openDialog();
    this.previewContainer.updatePreview();
  }
}

GlobalModule.directive("previewDialog", () => ({
  restrict: "E",
  scope: true,
  controller: PicturePreviewDialogController,
  controllerAs: "previewDialog",
  templateUrl: "PreviewDialog.ng.html",
}));
