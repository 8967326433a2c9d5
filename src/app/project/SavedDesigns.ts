import { Injectable, inject } from "@angular/core";
import { type ActivatedRouteSnapshot, RedirectCommand, Router } from "@angular/router";
import { CartItemService } from "../cart/CartItemService";
import { getProjectParameters, projectOf } from "../cart/storedProject";
import { LoaderService } from "../services/LoaderService";
import { WorkflowService } from "../services/routing/WorkflowService";
import { ToasterService } from "../services/ToasterService";
import { type DesignSave, ProjectService } from "./ProjectService";
import { StorageType } from "./storageType";

type CartItem = qem.cart.CartItem;

const { ONLINE } = StorageType;

/** An editor's URL names the project that it shows: Back, Forward and a reload read that as it was saved last. */
@Injectable({ providedIn: "root" })
export class SavedDesigns {
  private readonly projects = inject(ProjectService);
  private readonly cartItems = inject(CartItemService);
  private readonly workflow = inject(WorkflowService);
  private readonly loader = inject(LoaderService);
  private readonly toaster = inject(ToasterService);
  private readonly router = inject(Router);

  constructor() {
    this.projects.designSaved$.subscribe((save) => this.noteSave(save));
  }

  /** For each editor's route. The list of projects takes the place of what can't be had any more. */
  async read({
    paramMap,
  }: Pick<ActivatedRouteSnapshot, "paramMap">): Promise<CartItem | RedirectCommand | null> {
    const id = paramMap.get("projectId");
    if (!id) return null;
    // The list has handed over what it has read. The browser's history may lead here from another editor of the project.
    const isReturn = this.router.currentNavigation()?.trigger === "popstate";
    if (!isReturn && projectOf(this.cartItems.getCartItem())?.getId() === id) return null;
    this.loader.showLoader();
    try {
      const item = await this.projects.readProject(id, paramMap.get("projectType") as StorageType);
      if (item) {
        // The design replaces the row of the cart from which it was opened, while that is there, in as many copies.
        const rowId = Number(paramMap.get("cartItemId"));
        const row = await this.cartItems.getCartItemById(rowId).catch(() => undefined);
        item.setId(row?.getId() ?? 0);
        if (row) item.setQuantity(row.getQuantity());
        return item;
      }
    } catch (error) {
      console.warn(`The project ${id} could not be opened:`, error);
    } finally {
      this.loader.hideLoader();
    }
    return new RedirectCommand(this.router.parseUrl("/project/list"), { replaceUrl: true });
  }

  /** The cart keeps what it has. */
  private noteSave({ item, isRenamed }: DesignSave): void {
    const parameters = getProjectParameters(item);
    const { projectId, projectType } = parameters;
    // It joins the first one there, as one piece like every new design.
    if (isRenamed) {
      item.setId(0);
      item.setQuantity(1);
    }
    const isInCart = this.projects.isInCart(item);
    // A device doesn't notice when an older version is saved over the newer one.
    if (projectType !== ONLINE) {
      for (const row of this.projects.findInCart(projectId)) row.setStorageProject(null);
    }
    this.workflow.nameDesign(item, parameters);
    if (isInCart) this.toaster.addToToast(nuvel.message("app.editor.warning.cartStays"));
  }
}
