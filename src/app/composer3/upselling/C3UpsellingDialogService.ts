import { Injectable, inject } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { DialogService } from "../../services/dialog/DialogService";
import { C3UpsellingDialogSession, type EditCartItemCallback } from "./C3UpsellingDialogSession";

/** Offers better options before an item goes into the cart. */
@Injectable({ providedIn: "root" })
export class C3UpsellingDialogService {
  private readonly dialogs = inject(DialogService);

  /** Returns the item to order; rejects when the user doesn't want to order now. */
  upsell(
    cartItem: CompositionCartItem,
    editCartItemCallback: EditCartItemCallback,
  ): Promise<CompositionCartItem> {
    return C3UpsellingDialogSession.upsell(cartItem, editCartItemCallback, this.dialogs);
  }
}
