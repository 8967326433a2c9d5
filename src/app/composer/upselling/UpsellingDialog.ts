import type { ToasterService } from "../../services/ToasterService";
import { GlobalModule } from "../../utils/bridge/GlobalModule";
import { inject } from "../../utils/bridge/marks";
import type { ComposerService } from "../ComposerService";
import type { UpsellingService } from "./UpsellingService";
import type { UpsellingStep } from "./upsellingSteps";

type Item = qem.cart.CompositionCartItem;

/** Shows the offers before an order. However it is left, `ComposerService` gets exactly one answer. */
@inject("$element", "$scope", "ComposerService", "UpsellingService", "ToasterService")
export class UpsellingDialogController {
  /** The converted item, while it is shown for the user's decision. */
  wizardCartItem: Item | null = null;

  /** An order waits for this dialog's answer. */
  private isRunning = false;
  /** The step that is on its way. */
  private pending: Promise<UpsellingStep> | null = null;
  /** It keeps its own scroll position when a value is picked. */
  private selector?: UpsellingStep["selector"];
  private viewer?: qem.composer.Viewer;
  declare private dialog: nuvel.ui.Dialog;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly composer: Pick<
      ComposerService,
      "upsellingListeners" | "upsellingDialogClosed" | "upsellingDialogReturned"
    >,
    private readonly upselling: UpsellingService,
    private readonly toaster: Pick<ToasterService, "showFailureToast">,
  ) {
    upselling.upsold = false;
  }

  $postLink(): void {
    this.dialog = nuvel.ui.get(this.element[0], nuvel.ui.Dialog)!;
    this.dialog.onHide().add(this.cancel, this);
    this.composer.upsellingListeners.add(this.dialogInit, this);
  }

  $onDestroy(): void {
    this.composer.upsellingListeners.remove(this.dialogInit, this);
    this.cancel();
  }

  get showPreview(): boolean {
    return this.wizardCartItem !== null;
  }

  get isBusy(): boolean {
    return this.pending !== null;
  }

  dialogInit(cartItem: Item): void {
    const isInCart = cartItem.getId() !== 0;
    if (this.upselling.upsold || isInCart) {
      this.composer.upsellingDialogClosed(cartItem);
      return;
    }
    this.isRunning = true;
    this.take(() => {
      this.upselling.createWizard(cartItem);
      return this.upselling.nextStep();
    });
  }

  next(): void {
    this.take(() => this.upselling.nextStep());
  }

  undo(): void {
    if (!this.showPreview) this.take(() => this.upselling.undo());
    else if (this.selector) this.wizardCartItem = null;
    else this.cancel();
  }

  acceptPreview(): void {
    if (this.wizardCartItem) this.accept(this.wizardCartItem);
  }

  edit(): void {
    this.refuse(this.wizardCartItem);
  }

  cancel(): void {
    this.refuse(null);
  }

  private accept(item: Item): void {
    if (this.end()) this.composer.upsellingDialogClosed(item);
  }

  private refuse(itemToEdit: Item | null): void {
    if (!this.end()) return;
    // The user has not got what was chosen, so the next order offers it again.
    if (!itemToEdit) this.upselling.upsold = false;
    this.composer.upsellingDialogReturned(itemToEdit);
  }

  /** Returns whether there was a run to end. */
  private end(): boolean {
    if (!this.isRunning) return false;
    this.isRunning = false;
    this.pending = null;
    this.wizardCartItem = null;
    this.setSelector(undefined);
    if (!this.dialog.isDestroyed()) this.dialog.close();
    this.scope.$applyAsync();
    return true;
  }

  /** Takes one step at a time, and drops one that arrives after its run has ended. */
  private async take(getStep: () => Promise<UpsellingStep>): Promise<void> {
    if (!this.isRunning || this.pending) return;
    const pending = Promise.resolve().then(getStep);
    this.pending = pending;
    try {
      const step = await pending;
      if (pending !== this.pending) return;
      this.pending = null;
      this.show(step);
      this.scope.$applyAsync();
    } catch (error) {
      console.error("The upselling has failed:", error);
      if (this.pending && pending !== this.pending) return;
      if (this.isRunning) this.toaster.showFailureToast(nuvel.message("app.tenzo.order.failed"));
      this.cancel();
    }
  }

  private show({
    cancelled,
    finished,
    selector,
    cartItem,
    warnings,
    showPreview,
  }: UpsellingStep): void {
    if (warnings) console.warn("Upselling has changed other options:", warnings);
    if (cancelled) this.cancel();
    else if (!finished) this.showSelector(selector);
    else if (showPreview) this.showConverted(cartItem as Item);
    else this.accept(cartItem as Item);
  }

  private showSelector(selector: UpsellingStep["selector"]): void {
    this.setSelector(selector);
    this.open();
  }

  private showConverted(item: Item): void {
    this.wizardCartItem = item;
    this.viewer ??= new qem.composer.Viewer(this.element.find("#productViewerUpselling")[0]);
    this.viewer.setComposition(item.getComposition());
    this.open();
  }

  private setSelector(selector: UpsellingStep["selector"]): void {
    if (!this.selector?.isDestroyed()) this.selector?.destroy();
    this.selector = selector;
    this.element.find(".selector-area")[0].replaceChildren(selector?.element ?? "");
  }

  /** A stray tap beside the dialog must not end an order; its close button and Escape do. */
  private open(): void {
    this.dialog.setClosable(true).setAutoClose(false).open();
  }
}

GlobalModule.directive("upsellingDialog", () => ({
  restrict: "E",
  scope: {},
  templateUrl: "UpsellingDialog.ng.html",
  controller: UpsellingDialogController,
  controllerAs: "upsellingDialog",
}));
