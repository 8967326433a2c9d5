import { inject } from "@angular/core";
import { CartService } from "../cart/CartService";
import { ProjectService } from "../project/ProjectService";
import { WorkflowService } from "../services/routing/WorkflowService";
import { ToasterService } from "../services/ToasterService";
import { ComposerService } from "./ComposerService";

type Item = qem.cart.CompositionCartItem;

/** The screen on which an order begins. Its page holds the dialogs of problems and of upselling. */
export interface OrderStart {
  /** Null when the customer goes back to correct the design. */
  check(): Promise<Item | null>;
  /** The same for a design to which upselling has added pages. */
  checkLarger(item: Item): Promise<Item | null>;
  /** Told what is ordered: the checked item, or what upselling has made of it. */
  accept?(item: Item): void;
  /** The customer wants to go on designing what upselling has made. */
  edit(item: Item): unknown;
  /** Forces or offers a save as the retailer wants it. A rejection stops the order, and has been told. */
  save(item: Item, online: boolean): Promise<void>;
}

/** The way from an older design into the cart: checks, problems, upselling, saving. */
export class OrderSequence {
  private readonly composer = inject(ComposerService);
  private readonly projects = inject(ProjectService);
  private readonly carts = inject(CartService);
  private readonly workflow = inject(WorkflowService);
  private readonly toaster = inject(ToasterService);

  constructor(private readonly start: OrderStart) {}

  /** Does nothing while an earlier call is still on its way. */
  async addToCart(): Promise<void> {
    if (this.composer.isOrdering) return;
    this.composer.isOrdering = true;
    try {
      const checked = await this.start.check();
      const upsold = checked && (await this.upsell(checked));
      const item = upsold && (await this.checkAddedPages(upsold, checked));
      if (item) await this.order(item);
    } catch (reason) {
      // A dialog that the user has turned down rejects too, but with no error.
      if (!(reason instanceof Error)) return;
      console.error("The design was not added to the cart:", reason);
      this.toaster.showFailureToast(nuvel.message("app.editor.composer.order.failed"));
    } finally {
      this.composer.isOrdering = false;
    }
  }

  /** Null when the user has cancelled, or goes on editing the other product. */
  private async upsell(item: Item): Promise<Item | null> {
    try {
      return await this.composer.startUpselling(item);
    } catch (refusal) {
      if (refusal instanceof qem.cart.CompositionCartItem) await this.start.edit(refusal);
      return null;
    }
  }

  /** They are blank, and the first check came before them. */
  private async checkAddedPages(upsold: Item, checked: Item): Promise<Item | null> {
    return countPages(upsold) > countPages(checked) ? this.start.checkLarger(upsold) : upsold;
  }

  /** With the online cart the project is saved afterwards, so that it refers to the uploaded pictures. */
  private async order(item: Item): Promise<void> {
    const { composer, projects, start } = this;
    const { useOnlinecart } = this.carts;
    start.accept?.(item);
    if (!useOnlinecart) await start.save(item, projects.isCurrentProjectOnline());
    const added = await composer.addItemToCart(item);
    if (useOnlinecart) await start.save(item, true);
    composer.editor?.setCartItem(null);
    composer.setProductChanged(false);
    projects.setCurrentProject(null);
    await this.workflow.gotoCart(added);
  }
}

function countPages(item: Item): number {
  return item.getComposition()?.getPageCount() ?? 0;
}
