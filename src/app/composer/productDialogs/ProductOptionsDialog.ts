import { GlobalModule } from "../../utils/bridge/GlobalModule";
import { inject } from "../../utils/bridge/marks";
import type { ComposerService } from "../ComposerService";

/** Lets the user choose other options on a copy of the edited item, and gives them to the editor in one step. */
@inject("$scope", "ComposerService")
export class ProductOptionsDialogController {
  /** Null once its options have been applied. */
  cartItem: qem.cart.CartItem | null;

  constructor(
    private readonly scope: angular.dialog.IDialogScope & { cartItem: qem.cart.CartItem },
    private readonly composer: Pick<ComposerService, "editor">,
  ) {
    this.cartItem = scope.cartItem;
  }

  applyOptions(): void {
    const { editor } = this.composer;
    if (!editor) return;
    if (this.cartItem) editor.changeOptions(this.cartItem.getOptions());
    this.cartItem = null;
    this.scope.closeThisDialog();
  }
}

GlobalModule.controller("ProductOptionsDialog", ProductOptionsDialogController);
