import { Injectable, inject } from "@angular/core";
import { CartItemService } from "../cart/CartItemService";
import { CartService } from "../cart/CartService";
import {
  getReminderTimeout,
  offersSaveBeforeOrder,
  requiresSaveBeforeOrder,
} from "../project/savePolicy";
import { BrandingService } from "../services/branding/BrandingService";
import { askToLeave } from "../services/dialog/askToLeave";
import { ConfirmService } from "../services/dialog/ConfirmService";
import { type DialogOptions, DialogService } from "../services/dialog/DialogService";
import { LoaderService } from "../services/LoaderService";
import { unsavedWork } from "../services/unsavedWork";
import { editorDialog } from "../shared/dialogs/editorDialog";
import "../project/dialogs/ForceToSaveProjectDialog";
import "../project/dialogs/OfferToSaveProjectDialog";
import { downgradeInjectable } from "../utils/bridge/marks";
import { ScopedListenerList } from "../utils/bridge/ScopedListenerList";
import { VistrelXApp } from "../vrx/VistrelXApp";

type Editor = qem.composer.Editor;
type Item = qem.cart.CompositionCartItem;

/** The ends of a promise that a dialog of the page settles. */
interface HandOff<Value> {
  resolve(value: Value): void;
  reject(reason?: unknown): void;
}

/** Milliseconds in which the router may run a guard a second time for the same navigation. */
const GUARD_REPEAT_TIME = 100;

/** Connects the older editor with its page's parts, the cart and the screens that hand a design over to it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class ComposerService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly branding = inject(BrandingService);
  private readonly dialogs = inject(DialogService);
  private readonly confirms = inject(ConfirmService);
  private readonly carts = inject(CartService);
  private readonly cartItems = inject(CartItemService);
  private readonly loader = inject(LoaderService);

  readonly productChangedListeners = new ScopedListenerList<boolean>();
  readonly editorListeners = new ScopedListenerList<Editor>();
  /** Told the number of problems. */
  readonly problemsListeners = new ScopedListenerList<number>();
  readonly showAllProblemsListeners = new ScopedListenerList<void>();
  /** Told whether there are errors among the problems. */
  readonly problemsDialogListeners = new nuvel.ListenerList<boolean>();
  readonly upsellingListeners = new nuvel.ListenerList<Item>();

  /** In seconds; 0 for no reminder. */
  saveReminderTimeout = getReminderTimeout(this.vrxApp);
  readonly projectStorageDisabled = this.vrxApp.isProjectStorageDisabled();

  /** From the press on the order's button until the design is in the cart. */
  isOrdering = false;
  private currentEditor: Editor | null = null;
  private changed = false;
  private problems?: HandOff<void>;
  private upselling?: HandOff<Item>;
  private previousDeactivateCheckResult = true;
  private deactivateCheckedRecently = false;

  constructor() {
    unsavedWork.keep({ place: "editor", isUnsaved: () => this.changed });
  }

  get editor(): Editor | null {
    return this.currentEditor?.isDestroyed() ? null : this.currentEditor;
  }

  set editor(editor: Editor | null) {
    if (editor === this.currentEditor) return;
    this.currentEditor = editor;
    if (editor) this.editorListeners.trigger(editor);
  }

  executeAction(actionName: string): void {
    this.editor?.getAction(actionName).execute();
  }

  moveElementsByPixels(x: number, y: number): void {
    this.editor?.moveElementsByPixels(x, y);
  }

  getComposition(): qem.composition.Composition | null {
    return this.editor?.getComposition() ?? null;
  }

  /** Resolves with whether an element has an error. Whether texts are cut off is only asked before an order. */
  async validatePictures(withTexts = false): Promise<boolean> {
    const composition = this.getComposition();
    if (!composition) throw "Composition is not available";
    // Saving and ordering begin here, and must take along what the arrow keys have just moved.
    this.editor?.finishPendingCommands();
    if (!withTexts) return composition.validatePictures();
    // Before an order. What follows is asked on this page, and the order would wait for ever once that is left.
    this.loader.showLoader();
    return composition.validatePictures(true).finally(() => this.loader.hideLoader());
  }

  /** Whether the design differs from what was opened or last saved. */
  get productChanged(): boolean {
    return this.changed;
  }

  setProductChanged(changed: boolean): void {
    this.changed = changed;
    this.productChangedListeners.trigger(changed);
    this.confirms.warnOfUnsavedWork(changed);
  }

  onProductChanged(): ScopedListenerList<boolean> {
    return this.productChangedListeners;
  }

  /** Rejects when the user goes back to the design. */
  openProblemsDialog(editor: Pick<Editor, "hasProblems" | "hasErrors">): Promise<void> {
    return new Promise((resolve, reject) => {
      this.problems = { resolve, reject };
      if (editor.hasProblems()) this.problemsDialogListeners.trigger(editor.hasErrors());
      else resolve();
    });
  }

  /**
   * The editor's check of a design that no editor has open. Resolves with whether the customer wants to order it as
   * it is. The page must hold the problems' dialog.
   */
  async checkDesign(cartItem: Item): Promise<boolean> {
    const editor = new qem.composer.Editor();
    try {
      editor.setCartItem(cartItem);
      this.editor = editor;
      await this.validatePictures(true);
      return await this.openProblemsDialog(editor).then(
        () => true,
        () => false,
      );
    } finally {
      this.editor = null;
      editor.destroy();
    }
  }

  problemsDialogClosed(proceed: boolean): void {
    const { problems } = this;
    this.problems = undefined;
    if (proceed) problems?.resolve();
    else problems?.reject();
  }

  /** Resolves with the item to order. Rejects with an item to edit instead, or with null when cancelled. */
  startUpselling(cartItem: Item): Promise<Item> {
    return new Promise((resolve, reject) => {
      this.upselling = { resolve, reject };
      this.upsellingListeners.trigger(cartItem);
    });
  }

  upsellingDialogClosed(cartItem: Item): void {
    this.upselling?.resolve(cartItem);
    this.upselling = undefined;
  }

  upsellingDialogReturned(cartItem: Item | null = null): void {
    this.upselling?.reject(cartItem);
    this.upselling = undefined;
  }

  /** Resolves with the item as the cart holds it. */
  async addItemToCart(cartItem: Item): Promise<Item> {
    cartItem.addSaveEvent("cart");
    await cartItem.updateThumbnail();
    const added = await this.carts.addItem(cartItem);
    this.cartItems.removeCartItem();
    return added;
  }

  /** Offers to save a changed design, and resolves with whether the user wants to. */
  async checkAutoSave(inWizard = false): Promise<boolean> {
    if (!this.changed || this.projectStorageDisabled) return false;
    const msgKey = inWizard
      ? "app.editor.autoSaveDialog.inWizard.txt"
      : "app.editor.autoSaveDialog.txt";
    return this.dialogs.openWithPromiseEx<boolean>({
      ...editorDialog("offer-to-save-project-dialog", { msgKey }),
      className: "auto-save-dialog",
      defaultCloseResult: false,
    });
  }

  /** Rejects unless the user agrees to save. */
  forceToSave(inWizard = false): Promise<true> {
    const data = inWizard
      ? {
          msgKey: "app.editor.forceToSaveDialog.saveBeforeContinue.inWizard.txt",
          cancelSaveBtnKey: "app.editor.forceToSaveDialog.cancelSave.inWizard",
        }
      : {
          msgKey: "app.editor.forceToSaveDialog.saveBeforeCheckout.txt",
          cancelSaveBtnKey: "app.editor.forceToSaveDialog.cancelSave",
        };
    return this.dialogs.openWithPromise({
      ...editorDialog("force-to-save-project-dialog", data),
      className: "auto-save-dialog",
    });
  }

  isAutoSave(): boolean {
    return this.changed && offersSaveBeforeOrder(this.vrxApp);
  }

  isMandatorySave(cartItem: qem.cart.CartItem): boolean {
    return this.changed && requiresSaveBeforeOrder(this.vrxApp, cartItem);
  }

  /** Holds for all products, until the application ends. */
  setSaveReminderDisabled(disabled: boolean): void {
    this.saveReminderTimeout = disabled ? 0 : getReminderTimeout(this.vrxApp);
  }

  openProductOptionsDialog(cartItem: Item): void {
    this.openProductDialog(cartItem, {
      template: "ProductOptionsDialog.ng.html",
      controller: "ProductOptionsDialog",
      controllerAs: "productOptions",
      className: "product-options-dialog",
    });
  }

  openProductPreviewDialog(cartItem: Item): void {
    this.openProductDialog(cartItem, {
      template: "ProductPreviewDialog.ng.html",
      controller: "ProductPreviewDialog",
      controllerAs: "productPreview",
      className: "product-preview-dialog",
      // The first button turns back, which leads nowhere yet.
      focusAnswer: false,
    });
  }

  /** The dialogs use this service, so they are fetched on demand and known by their registered names. */
  private async openProductDialog(cartItem: Item, options: DialogOptions): Promise<void> {
    await import("./productDialogs/registrations");
    const isPhone = this.vrxApp.device === "phone";
    this.dialogs.open({ ...options, fullsize: isPhone, center: !isPhone, scope: { cartItem } });
  }

  /** Resolves with whether a route may be left. */
  async checkCanDeactivate(
    transactionManager: { canUndo(): boolean } | null | undefined,
    confirmMessage: string,
  ): Promise<boolean> {
    if (this.deactivateCheckedRecently) return this.previousDeactivateCheckResult;
    if (this.branding.platform === "lumora") return false;
    if (!transactionManager?.canUndo()) return true;
    return this.debounceGuardResult(await askToLeave(this.confirms, confirmMessage));
  }

  debounceGuardResult(guardResult: boolean): boolean {
    this.deactivateCheckedRecently = true;
    this.previousDeactivateCheckResult = guardResult;
    setTimeout(() => {
      this.deactivateCheckedRecently = false;
    }, GUARD_REPEAT_TIME);
    return guardResult;
  }
}
