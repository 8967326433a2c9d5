import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { requireCartItem } from "../core/Composer3Service";
import type { BaseComposer3Editor } from "./BaseComposer3Editor";

type Item = CompositionCartItem;

/** The way from a newer editor into the cart: questions, other offers, saving. One order runs at a time. */
export class DesignOrder {
  /** On the way into the cart, what changes in the editor is the order's doing. */
  step: "questions" | "cart" | null = null;

  constructor(private readonly editor: BaseComposer3Editor) {}

  start(): Promise<void> {
    return this.run((item) => this.choose(item));
  }

  /** Without questions and offers. */
  addToCart(): Promise<void> {
    return this.run(async (item) => item);
  }

  private async run(choose: (current: Item) => Promise<Item | null>): Promise<void> {
    if (this.step) return;
    const { editor } = this;
    const current = requireCartItem(editor.cartItem$.value);
    this.step = "questions";
    try {
      editor.composer3Ui.endPanel();
      const chosen = await choose(current);
      if (!chosen || editor.isDestroyed) return;
      this.step = "cart";
      // The editor has stayed in use meanwhile.
      editor.composer3Ui.endPanel();
      if (chosen !== current) await editor.setCartItem(chosen);
      await this.putIntoCart(chosen);
    } catch (reason) {
      // A dialog that the user has turned down rejects too, but with no error.
      if (!(reason instanceof Error)) return;
      console.error("The design could not be put into the cart:", reason);
      editor.services.uiToaster.showFailureToast(nuvel.message("app.tenzo.order.failed"));
    } finally {
      this.step = null;
    }
  }

  /** Null when the user goes back to the design. */
  private async choose(current: Item): Promise<Item | null> {
    const { editor } = this;
    if (!(await editor.askOrderQuestions(current)) || editor.isDestroyed) return null;
    if (!editor.hasOffers) return current;
    const chosen = await editor.services.upsellingDialogService.upsell(current, (edited) =>
      editor.setCartItem(edited),
    );
    // A larger format asks more of the photos, and a larger set has free places. Whoever goes back keeps what they had.
    const isAccepted = chosen === current || (await editor.askOrderQuestions(chosen));
    return isAccepted ? chosen : null;
  }

  /** The web edition saves after the upload, so that the saved project refers to pictures on the server. */
  private async putIntoCart(item: Item): Promise<void> {
    const { editor } = this;
    const { composer3Service, cartService, cartItemService, confirmService, workflowService } =
      editor.services;
    const saveBeforeUpload = !editor.isLumoraPlatform();
    await item.updateThumbnail();
    if (saveBeforeUpload) await composer3Service.handleAutoSave();
    const added = await cartService.addItem(item);
    editor.addedToCart = Boolean(added);
    if (added && !editor.isDestroyed) await editor.setCartItem(added);
    cartItemService.removeCartItem();
    if (!saveBeforeUpload) {
      await composer3Service.handleAutoSave();
      confirmService.removeBeforeUnloadHandler();
    }
    await workflowService.gotoCart(added);
  }
}
