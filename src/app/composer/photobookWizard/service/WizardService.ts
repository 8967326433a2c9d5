import { Injectable, inject } from "@angular/core";
import { CartItemService } from "../../../cart/CartItemService";
import type { Dialog } from "../../../services/dialog/Dialog";
import { type DialogOptions, DialogService } from "../../../services/dialog/DialogService";
import { unsavedWork } from "../../../services/unsavedWork";
import { downgradeInjectable } from "../../../utils/bridge/marks";
import { ScopedListenerList } from "../../../utils/bridge/ScopedListenerList";
import { WizardOptions } from "./WizardOptions";
import type { WizardStep } from "./WizardStep";

type Item = qem.cart.CompositionCartItem;

/** Owns the engine of the book that the wizard's screens share, and the dialogs that go with it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class WizardService {
  private readonly cartItems = inject(CartItemService);
  private readonly dialogs = inject(DialogService);
  private readonly openDialogs = new Set<Dialog>();
  private engine: qem.arvix.BookWizard | null = null;

  cartItem: Item | null = null;
  /** The picture step's, while that exists. */
  pictureList: qem.media.PictureList | null = null;
  /** Told the theme after each arrangement. */
  readonly themeSelectedListeners = new ScopedListenerList<qem.resources.Package | null>();

  constructor() {
    unsavedWork.keep({
      place: "screen",
      isUnsaved: () => !this.engine?.isDestroyed() && this.countPictures() > 0,
    });
  }

  get wizard(): qem.arvix.BookWizard {
    return this.engine && !this.engine.isDestroyed() ? this.engine : this.initWizard();
  }

  initWizard(cartItem = this.cartItems.getCartItem() as Item): qem.arvix.BookWizard {
    this.cartItem = cartItem;
    this.engine = new qem.arvix.BookWizard(cartItem);
    return this.engine;
  }

  destroyWizard(): void {
    this.cartItem = null;
    this.engine?.destroy();
    this.closeDialogs();
  }

  /** Makes no engine, which would give the cart item an empty design. */
  getCoverTitle(): string {
    return this.engine?.getCoverTitle() ?? "";
  }

  private countPictures(): number {
    return this.engine?.getPictures().length ?? 0;
  }

  countMissingPictures(): number {
    return this.engine?.countMissingPictures() ?? 0;
  }

  setPageCount(count: number): void {
    this.engine?.setStrategyPageCount(count);
  }

  hasRemotePictures(): boolean {
    return this.pictureList?.hasRemotePictures() ?? false;
  }

  openDescriptionDialog(steps: readonly WizardStep[], activeStep: WizardStep): Dialog {
    return this.openDialog({
      template: "WizardDescriptionDialog.ng.html",
      className: "wizard-description-dialog",
      ariaLabelledById: "wizard-step-description",
      center: true,
      showClose: false,
      scope: {
        activeStep,
        stepNumbers: steps.map((_, index) => index + 1),
        activeStepNumber: steps.indexOf(activeStep) + 1,
      },
    });
  }

  openOptionsDialog(): Dialog {
    return this.openDialog({
      template: "WizardOptions.ng.html",
      controller: WizardOptions,
      controllerAs: "wizardOptions",
      className: "wizard-options-dialog",
      center: true,
    });
  }

  /** A dialog about the current step, which ends with that step at the latest. */
  openDialog(options: DialogOptions): Dialog {
    const dialog = this.dialogs.open(options);
    this.openDialogs.add(dialog);
    dialog.closePromise.then(() => this.openDialogs.delete(dialog));
    return dialog;
  }

  closeDialogs(): void {
    for (const dialog of this.openDialogs) dialog.close();
    this.openDialogs.clear();
  }
}
