import { inject } from "@angular/core";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { ProjectService } from "../../project/ProjectService";
import { LoaderService } from "../../services/LoaderService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { ToasterService } from "../../services/ToasterService";
import { ComposerService } from "../ComposerService";

type Editor = qem.composer.Editor;
type Item = qem.cart.CompositionCartItem;

/** The way from the older editor's design into the cart: checks, problems, upselling, saving. */
export class OrderSequence {
  private readonly composer = inject(ComposerService);
  private readonly projects = inject(ProjectService);
  private readonly carts = inject(CartService);
  private readonly cartItems = inject(CartItemService);
  private readonly workflow = inject(WorkflowService);
  private readonly loader = inject(LoaderService);
  private readonly toaster = inject(ToasterService);
  private isRunning = false;

  /** `showItem` makes an item the one that the page and its editor work on. */
  constructor(private readonly showItem: (item: Item) => void) {}

  /** Does nothing while an earlier call is still on its way. */
  async addToCart(): Promise<void> {
    const { editor } = this.composer;
    if (this.isRunning || !editor) return;
    this.isRunning = true;
    try {
      if (!(await this.passesChecks(editor))) return;
      const item = await this.upsell(editor);
      if (item) await this.order(editor, item);
    } catch (reason) {
      // A dialog that the user has turned down rejects too, but with no error.
      if (!(reason instanceof Error)) return;
      console.error("The design was not added to the cart:", reason);
      this.toaster.showSimpleToast(nuvel.message("app.editor.composer.order.failed"));
    } finally {
      this.isRunning = false;
    }
  }

  private async passesChecks(editor: Editor): Promise<boolean> {
    const { composer, loader } = this;
    loader.showLoader();
    await composer.validatePictures().finally(() => loader.hideLoader());
    try {
      await composer.openProblemsDialog(editor);
      return true;
    } catch {
      composer.showAllProblemsListeners.trigger();
      return false;
    }
  }

  /** Null when the user has cancelled, or goes on editing the other product. */
  private async upsell(editor: Editor): Promise<Item | null> {
    const item = editor.getCartItem();
    if (!item) return null;
    try {
      return await this.composer.startUpselling(item);
    } catch (refusal) {
      if (refusal instanceof qem.cart.CompositionCartItem) {
        this.showItem(this.cartItems.setCartItem(refusal));
        this.composer.setProductChanged(true);
      }
      return null;
    }
  }

  /** With the online cart the project is saved afterwards, so that it refers to the uploaded pictures. */
  private async order(editor: Editor, item: Item): Promise<void> {
    const { composer, projects } = this;
    const { useOnlinecart } = this.carts;
    this.showItem(item);
    if (!useOnlinecart && !(await this.save(item, projects.isCurrentProjectOnline()))) return;
    const added = await composer.addItemToCart(item);
    if (useOnlinecart && !(await this.save(item, true))) return;
    editor.setCartItem(null);
    composer.setProductChanged(false);
    projects.setCurrentProject(null);
    await this.workflow.gotoCart(added);
  }

  /** Forces or offers a save as the retailer wants it. False, or a rejection, stops the order. */
  private async save(item: Item, online: boolean): Promise<boolean> {
    const { composer } = this;
    if (composer.projectStorageDisabled) return true;
    if (composer.isMandatorySave(item)) await composer.forceToSave();
    else if (!composer.isAutoSave() || !(await composer.checkAutoSave())) return true;
    // A save that rejects has told the user.
    return this.projects.storeProject(online).catch(() => false);
  }
}
