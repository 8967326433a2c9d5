import { inject } from "@angular/core";
import { CartItemService } from "../../cart/CartItemService";
import { ProjectService } from "../../project/ProjectService";
import { ComposerService } from "../ComposerService";
import type { OrderStart } from "../OrderSequence";

type Item = qem.cart.CompositionCartItem;

/** An order that begins in the older editor. */
export class EditorOrder implements OrderStart {
  private readonly composer = inject(ComposerService);
  private readonly projects = inject(ProjectService);
  private readonly cartItems = inject(CartItemService);

  /** `showItem` makes an item the one that the page and its editor work on. */
  constructor(private readonly showItem: (item: Item) => void) {}

  async check(): Promise<Item | null> {
    const { composer } = this;
    const { editor } = composer;
    if (!editor) return null;
    await composer.validatePictures(true);
    try {
      await composer.openProblemsDialog(editor);
      return editor.getCartItem();
    } catch {
      composer.showAllProblemsListeners.trigger();
      return null;
    }
  }

  checkLarger(item: Item): Promise<Item | null> {
    this.edit(item);
    return this.check();
  }

  accept(item: Item): void {
    this.showItem(item);
  }

  edit(item: Item): void {
    this.showItem(this.cartItems.setCartItem(item));
    this.composer.setProductChanged(true);
  }

  async save(item: Item, online: boolean): Promise<void> {
    const { composer } = this;
    if (composer.projectStorageDisabled) return;
    if (composer.isMandatorySave(item)) await composer.forceToSave();
    else if (!composer.isAutoSave() || !(await composer.checkAutoSave())) return;
    if (!(await this.projects.storeProject(online).catch(() => false))) throw undefined;
  }
}
