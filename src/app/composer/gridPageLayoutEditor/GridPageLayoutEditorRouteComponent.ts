import {
  Component,
  Directive,
  ElementRef,
  Injector,
  Input,
  inject,
  type OnDestroy,
  signal,
} from "@angular/core";
import { ActivatedRoute } from "@angular/router";
import { UpgradeComponent } from "@angular/upgrade/static";
import { CartItemService } from "../../cart/CartItemService";
import { CartItemWorkflowService } from "../../cart/cartItemWorkflow/CartItemWorkflowService";
import { askToLeave } from "../../services/dialog/askToLeave";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { LoaderService } from "../../services/LoaderService";
import { StartPageService } from "../../services/routing/StartPageService";
import { ComposerService } from "../ComposerService";

type Item = qem.cart.CompositionCartItem;

@Directive({ selector: "grid-page-layout-editor" })
export class GridPageLayoutEditorWrapper extends UpgradeComponent {
  @Input() cartItem?: Item | null;

  constructor() {
    super("gridPageLayoutEditor", inject(ElementRef), inject(Injector));
  }
}

/** Creates the item that the grid editor fills, and asks before a changed one is left behind. */
@Component({
  imports: [GridPageLayoutEditorWrapper],
  template: `<grid-page-layout-editor class="root-component" [cartItem]="cartItem()" />`,
})
export class GridPageLayoutEditorRouteComponent implements OnDestroy {
  private readonly route = inject(ActivatedRoute);
  private readonly composer = inject(ComposerService);
  private readonly confirms = inject(ConfirmService);
  private readonly loader = inject(LoaderService);
  private readonly cartItems = inject(CartItemService);
  private readonly workflow = inject(CartItemWorkflowService);
  private readonly startPage = inject(StartPageService);

  protected readonly cartItem = signal<Item | null>(null);
  private isDestroyed = false;

  constructor() {
    this.composer.setProductChanged(false);
    this.open();
  }

  ngOnDestroy(): void {
    this.isDestroyed = true;
    if (!this.cartItem()) this.loader.hideLoader();
  }

  async canDeactivate(): Promise<boolean> {
    if (!this.composer.productChanged) return true;
    const question = nuvel.message("app.gridPageLayoutEditor.warning.compositionChanged");
    const mayLeave = await askToLeave(this.confirms, question);
    if (mayLeave) this.composer.setProductChanged(false);
    return mayLeave;
  }

  private async open(): Promise<void> {
    this.loader.showLoader();
    try {
      const item = await this.cartItems.getLegacyCartItemForActivatedRoute(
        this.route.snapshot,
        true,
      );
      if (!item) throw new Error("The route names no item that can be opened");
      // Before the page listens, which would take the first layout for a change by the user.
      await this.workflow.applyFirstLayoutAndLockCartItem(item);
      if (this.isDestroyed) return;
      this.cartItem.set(item);
      this.loader.hideLoader();
    } catch (error) {
      console.error("The grid editor could not be opened:", error);
      if (this.isDestroyed) return;
      this.loader.hideLoader();
      this.startPage.leaveFailedEditor(error);
    }
  }
}
