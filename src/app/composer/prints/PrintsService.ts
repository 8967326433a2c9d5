import { Injectable, inject } from "@angular/core";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import type { Dialog } from "../../services/dialog/Dialog";
import { DialogService } from "../../services/dialog/DialogService";
import { unsavedWork } from "../../services/unsavedWork";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { ScopedListenerList } from "../../utils/bridge/ScopedListenerList";
import { StorageListenerList } from "../../utils/StorageListenerList";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { usesPopOver } from "../pictures/addingPictures";
import { ImageSelectionService } from "../pictures/ImageSelectionService";
import { type ContainerChoice, ContainerDialog } from "./dialogs/ContainerDialog";
import { PrintsProblemsDialog } from "./problems/PrintsProblemsDialog";
import { TroubleShooterDialog } from "./troubleshooter/TroubleShooterDialog";

type PrintList = qem.prints.PrintList;

/** Connects the parts of the prints screen, and opens the dialogs that several of them need. Needs the late script. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class PrintsService {
  private readonly dialogs = inject(DialogService);
  private readonly confirms = inject(ConfirmService);
  private readonly imageSelection = inject(ImageSelectionService);
  private readonly vrxApp = inject(VistrelXApp);

  /** A container was created. */
  readonly containerListeners = new ScopedListenerList<void>();
  readonly formatsAvailableListeners = new StorageListenerList<boolean>(false);
  /** Null while no prints screen is shown. */
  readonly printListListeners = new StorageListenerList<PrintList | null>(null);
  readonly troubleShooterListeners = new StorageListenerList(
    new qem.prints.troubleshooter.TroubleShooter(),
  );
  /** A booklet can be offered in place of the prints. */
  readonly upsellingListeners = new ScopedListenerList<qem.prints.SimpleUpselling>();
  /** The answer to that offer: the booklet, or false for the prints. */
  readonly upsoldListeners = new ScopedListenerList<qem.cart.CompositionCartItem | false>();
  readonly previewDialogListeners = new ScopedListenerList<void>();

  private printList: PrintList | null = null;
  private problemsDialog: Dialog | null = null;
  private isLeavingAllowed = true;

  constructor() {
    this.printListListeners.add((list) => {
      this.printList = list;
    });
    unsavedWork.keep({ place: "screen", isUnsaved: () => !this.isLeavingAllowed });
  }

  /** False while leaving the screen would lose work. */
  get deactivateAllowed(): boolean {
    return this.isLeavingAllowed;
  }

  set deactivateAllowed(allowed: boolean) {
    this.isLeavingAllowed = allowed;
    this.confirms.warnOfUnsavedWork(!allowed);
  }

  /** Phones have no other way to pictures, so the dialog offers all sources. */
  openImageSelectionDialog(): void {
    this.imageSelection.openImageSelectionDialog({
      // What a browser hands over was picked one by one.
      autoSelectAll: usesPopOver(this.vrxApp) && "local",
      hideLocalImageSelection: false,
      staysOpen: true,
    });
  }

  /** Rejects when the user backs out. */
  openContainerDialog(printList: PrintList): Promise<ContainerChoice> {
    return this.dialogs.openWithPromise<ContainerChoice>({
      template: "ContainerDialog.ng.html",
      controller: ContainerDialog,
      controllerAs: "containerDialog",
      className: "containerDialog",
      scope: { printList },
    });
  }

  /** Fulfilled when the order may go on, rejected when it may not. */
  async openProblemsDialog(printList: PrintList): Promise<void> {
    if (!hasProblems(printList)) return;
    const dialog = this.dialogs.open({
      template: "PrintsProblemsDialog.ng.html",
      controller: PrintsProblemsDialog,
      controllerAs: "PrintsProblemsDialog",
      className: "PrintsProblemsDialog",
      center: true,
      scope: { printList },
    });
    this.problemsDialog = dialog;
    const record = await dialog.closePromise;
    if (this.problemsDialog === dialog) this.problemsDialog = null;
    // The value is the troubleshooter's promise when the user went there.
    if ((await record.value) !== true) throw record;
  }

  /** Rejects when the dialog is closed with problems left. */
  openTroubleShooter(
    problemSolverType: qem.prints.troubleshooter.ProblemSolverType,
    printList = this.printList,
  ): Promise<true> {
    if (!printList || !hasProblems(printList)) return Promise.resolve(true);
    const result = this.dialogs.openWithPromise({
      template: "TroubleShooterDialog.ng.html",
      controller: TroubleShooterDialog,
      controllerAs: "TroubleShooterDialog",
      className: "TroubleShooterDialog",
      ...(this.vrxApp.device === "phone" ? { fullsize: true } : { center: true }),
      scope: { problemSolverType, printList },
    });
    // Backing out is no failure to those who only open the dialog.
    result.catch(() => undefined);
    this.problemsDialog?.close(result);
    this.problemsDialog = null;
    return result;
  }

  /** A troubleshooter serves one opening of its dialog. */
  newTroubleShooter(): void {
    this.troubleShooterListeners.trigger(new qem.prints.troubleshooter.TroubleShooter());
  }
}

function hasProblems(list: PrintList): boolean {
  return list.getPrints().getProblemsCountInfo().total > 0;
}
