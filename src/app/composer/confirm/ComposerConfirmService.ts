import { Injectable, inject } from "@angular/core";
import { ProjectService } from "../../project/ProjectService";
import { DialogService } from "../../services/dialog/DialogService";
import { addTemplates } from "../../services/templateCache";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { ComposerConfirmDialog, type ComposerConfirmDialogData } from "./ComposerConfirmDialog";
import { ConfirmQuitDecision } from "./ConfirmQuitDecision";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));

/** Asks what is to become of unsaved changes, for the older and the newer editors alike. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class ComposerConfirmService {
  private readonly dialogs = inject(DialogService);
  private readonly projects = inject(ProjectService);
  private readonly vrxApp = inject(VistrelXApp);

  /** An item of the cart is edited as a copy, which saving doesn't put into the cart. */
  async confirmWithSaveOption(item?: qem.cart.CartItem | null): Promise<ConfirmQuitDecision> {
    const { runningSave } = this.projects;
    // A second save would cancel it, and with it the name that the user has just chosen.
    if (runningSave) {
      return (await runningSave)
        ? ConfirmQuitDecision.DiscardChanges
        : ConfirmQuitDecision.DontQuit;
    }
    const keys = ["app.editor.warning.cartItemChanged"];
    if (item && this.projects.isInCart(item)) keys.push("app.editor.warning.cartStays");
    const data: ComposerConfirmDialogData = {
      message: keys.map((key) => nuvel.message(key)).join("\n\n"),
      projectStorageDisabled: this.vrxApp.isProjectStorageDisabled(),
    };
    return this.dialogs.openWithPromiseEx<ConfirmQuitDecision>({
      template: "ComposerConfirmDialog.ng.html",
      controller: ComposerConfirmDialog,
      controllerAs: "ConfirmDialog",
      bindToController: true,
      className: "ConfirmDialog ComposerConfirmDialog",
      ariaRole: "alertdialog",
      center: true,
      data,
      showClose: false,
      closeByEscape: false,
      closeByDocument: false,
      defaultCloseResult: ConfirmQuitDecision.DontQuit,
    });
  }
}
