import type { Router } from "@angular/router";
import type { CartItemService } from "../../../cart/CartItemService";
import type { CartService } from "../../../cart/CartService";
import type { ToasterService } from "../../../services/ToasterService";
import { GlobalModule } from "../../../utils/bridge/GlobalModule";
import { inject } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import { AbstractPrintsDialog } from "../problems/AbstractPrintsDialog";
import "./upselling.css";

/** Pixels, of the longer side of an open booklet. */
const PREVIEW_SIZE = 288;

/** Offers a booklet of the pictures in the place of their prints. The page orders what the user chooses. */
@inject("CartItemService", "CartService", "Router", "ToasterService", "vrxApp")
export class QuickfoldUpsellingController extends AbstractPrintsDialog {
  showPreview = false;
  isFilling = false;
  printsPrice = 0;
  bookletPrice = 0;
  priceDiff = 0;
  priceDiffSign = "+";
  /** Names the booklet's picture. */
  productType?: string;
  previewCartItem: qem.cart.CompositionCartItem | null = null;

  private upselling?: qem.prints.SimpleUpselling;
  private views?: qem.composition.ViewList;

  constructor(
    private readonly cartItems: CartItemService,
    private readonly carts: CartService,
    private readonly router: Router,
    private readonly toaster: ToasterService,
    vrxApp: VistrelXApp,
    ...base: ConstructorParameters<typeof AbstractPrintsDialog>
  ) {
    super(...base);
    const config = nuvel.config.getSubConfig("qem.prints.SimpleUpselling");
    config.setValue("active", vrxApp.getBrandingValue(["simpleUpselling", "active"], false));
    config.setValue(
      "upsellingProductId",
      vrxApp.getBrandingValue(["simpleUpselling", "productId"], 0),
    );
    this.printsService.upsellingListeners.add(this.offer, this, this.scope);
  }

  $onDestroy(): void {
    if (!this.views?.isDestroyed()) this.views?.destroy();
  }

  /** Without its sign. */
  get priceDistance(): number {
    return Math.abs(this.priceDiff);
  }

  private offer(upselling: qem.prints.SimpleUpselling): void {
    const booklet = upselling.getUpsellCartItem();
    this.upselling = upselling;
    this.printsPrice = upselling.getPrints().getTotalPrice();
    if (booklet) {
      this.productType = booklet.getProduct().getType();
      this.bookletPrice = booklet.getPrice();
      this.priceDiff = this.bookletPrice - this.printsPrice;
      this.priceDiffSign = this.priceDiff >= 0 ? "+" : "-";
    }
    this.openDialog();
  }

  protected override onDialogHide(): void {
    this.upselling = undefined;
    this.back();
    this.scope.$applyAsync();
  }

  async preview(): Promise<void> {
    const { upselling } = this;
    if (!upselling || this.isFilling) return;
    this.isFilling = true;
    try {
      const booklet = await upselling.fillUpsellCartItem();
      // The dialog may have been closed meanwhile.
      if (upselling === this.upselling) this.show(booklet);
    } catch (error) {
      console.error("The booklet could not be filled:", error);
      this.toaster.showFailureToast(nuvel.message("app.prints.upselling.failed"));
    } finally {
      this.isFilling = false;
      this.scope.$applyAsync();
    }
  }

  private show(booklet: qem.cart.CompositionCartItem): void {
    if (!this.views) {
      this.views = new qem.composition.ViewList(this.element.find(".booklet-views")[0]);
      this.views.setSelectionMode(nuvel.ui.SelectionMode.NONE);
      this.views.setImageSize(PREVIEW_SIZE);
    }
    this.views.setComposition(booklet.getComposition() as qem.composition.Composition);
    this.previewCartItem = booklet;
    this.showPreview = true;
  }

  back(): void {
    this.showPreview = false;
  }

  /** The question about problems leads back to the photos, not to the offer. */
  selectPrints(): void {
    this.closeDialog();
    this.printsService.upsoldListeners.trigger(false);
  }

  selectBooklet(): void {
    if (this.previewCartItem) this.printsService.upsoldListeners.trigger(this.previewCartItem);
  }

  /**
   * The prints wait in the cart until the booklet takes their place. Nothing could take them out of a retailer's own cart,
   * so there their screen asks before it is left.
   */
  edit(): void {
    const { previewCartItem: booklet, carts, printsService } = this;
    if (!booklet) return;
    const { prints } = qem.prints;
    if (!carts.useOnlinecart) {
      const hasProblems = prints.getProblemsCountInfo().total > 0;
      prints.save();
      for (const print of prints.getCartItems()) print.hasUntoldProblems = hasProblems;
      printsService.deactivateAllowed = true;
    }
    booklet.replaces = prints.getCartItems();
    this.cartItems.setCartItem(booklet);
    // The id 0 means the current item, which the editor must not lay out anew.
    this.router.navigate(["/composer", { cartItemId: 0, denyApplyFirstLayout: true }]);
  }
}

GlobalModule.directive("quickfoldUpselling", () => ({
  restrict: "E",
  scope: true,
  controller: QuickfoldUpsellingController,
  controllerAs: "upselling",
  templateUrl: "QuickfoldUpselling.ng.html",
}));
