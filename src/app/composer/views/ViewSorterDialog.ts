import type { DialogService } from "../../services/dialog/DialogService";
import { inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { ComposerService } from "../ComposerService";

/** Puts the pages into another order, which the design takes only when it is applied. */
@inject("$element", "$scope", "ComposerService", "vrxApp")
export class ViewSorterDialog {
  private readonly sorter: qem.composer.ViewSorter;

  constructor(
    element: JQuery,
    private readonly scope: angular.dialog.IDialogScope,
    composer: Pick<ComposerService, "editor">,
    vrxApp: Pick<VistrelXApp, "device">,
  ) {
    const list = element.find(".viewSorter").on("keepwork", () => this.apply());
    this.sorter = new qem.composer.ViewSorter(list[0]);
    if (vrxApp.device === "phone") this.sorter.setImageSize((0.9 * window.innerWidth - 200) / 5);
    this.sorter.setCompositionProvider(composer.editor);
    scope.$on("$destroy", () => {
      if (!this.sorter.isDestroyed()) this.sorter.destroy();
    });
  }

  apply(): void {
    this.sorter.movePagesInEditor();
    // The dialog is still there while it fades, and must not move the pages a second time.
    this.sorter.setCompositionProvider(null);
    this.scope.closeThisDialog();
  }

  cancel(): void {
    this.scope.closeThisDialog();
  }
}

export function openViewSorter(dialogs: Pick<DialogService, "open">): void {
  dialogs.open({
    template: "ViewSorterDialog.ng.html",
    controller: ViewSorterDialog,
    controllerAs: "viewSorterDialog",
    className: "view-sorter-dialog",
    fullsize: true,
  });
}
