import { Component, EventEmitter, Input, inject, Output } from "@angular/core";
import { Router } from "@angular/router";
import { CartItemService } from "../../../cart/CartItemService";
import { CartService } from "../../../cart/CartService";
import { ProjectService } from "../../../project/ProjectService";
import { ConfirmService } from "../../../services/dialog/ConfirmService";
import { WorkflowService } from "../../../services/routing/WorkflowService";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { injectByName } from "../../../utils/bridge/injectByName";
import { downgrade } from "../../../utils/bridge/marks";

type Item = qem.cart.CompositionCartItem;

/** What the dialog needs of the older editor's service. */
interface OlderEditor {
  checkDesign(cartItem: Item): PromiseLike<boolean>;
  startUpselling(cartItem: Item): PromiseLike<Item | null | undefined>;
  addItemToCart(cartItem: Item): PromiseLike<Item>;
  setProductChanged(changed: boolean): void;
}

interface Wizard {
  getCoverTitle(): string;
  countMissingPictures(): number;
}

/** Ends the photo-book wizard: the finished book goes to the older editor or into the cart. */
@downgrade()
@Component({
  selector: "editor-continue-dialog",
  imports: [MessagePipe],
  template: `
    <h1 id="editor-continue-dialog-title">{{ "app.wizard.dialog.subTitle" | message }}</h1>
    <div class="dialog-content">
      <p>{{ "app.wizard.dialog.question.text" | message }}</p>
      <button type="button" class="btn quiet" (click)="toEditor()">
        {{ "app.wizard.dialog.manual.button" | message }}
      </button>
      <p class="divider">{{ "app.wizard.dialog.or" | message }}</p>
      <button type="button" class="btn" (click)="toCart()">
        {{ "app.wizard.dialog.cart.button" | message }}
      </button>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet left" (click)="onClose.emit()">
        {{ "app.wizard.dialog.close" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../../shared/dialogs/editorDialog.css",
  styles: `
    .divider { display: flex; align-items: center; gap: var(--s3); color: var(--ink-soft); }
    .divider::before, .divider::after { content: ""; flex: 1; border-top: 1px solid var(--line); }
  `,
})
export class EditorContinueDialog {
  private readonly cartItems = inject(CartItemService);
  private readonly carts = inject(CartService);
  private readonly confirms = inject(ConfirmService);
  private readonly projects = inject(ProjectService);
  private readonly router = inject(Router);
  private readonly workflow = inject(WorkflowService);
  private readonly olderEditor = injectByName<OlderEditor>("ComposerService");
  private readonly wizard = injectByName<Wizard>("WizardService");

  @Input({ required: true }) cartItem!: Item;
  @Output() readonly onClose = new EventEmitter<void>();

  /** With the online cart the project is saved afterwards, so that it refers to the uploaded pictures. */
  toCart(): Promise<void> {
    return this.closeAndRun(async () => {
      const { useOnlinecart } = this.carts;
      const missing = this.wizard.countMissingPictures();
      if (missing > 0) {
        await this.confirms.confirm(nuvel.message("app.wizard.missingPictures.question", missing));
      }
      if (!(await this.olderEditor.checkDesign(this.cartItem))) return;
      const item = await this.olderEditor.startUpselling(this.cartItem);
      if (!item) return;
      if (!useOnlinecart) await this.save(item, this.projects.isCurrentProjectOnline(), false);
      const added = await this.olderEditor.addItemToCart(item);
      if (useOnlinecart) await this.save(item, true, false);
      this.cartItems.removeCartItem();
      this.olderEditor.setProductChanged(false);
      this.projects.setCurrentProject(null);
      await this.workflow.gotoCart(added);
    });
  }

  toEditor(): Promise<void> {
    return this.closeAndRun(async () => {
      const item = this.cartItem;
      await this.save(item, this.projects.isCurrentProjectOnline(), true);
      this.olderEditor.setProductChanged(false);
      this.cartItems.setCartItem(item);
      await this.router.navigate(["/composer", { cartItemId: item.getId() }]);
    });
  }

  private async save(item: Item, online: boolean, isBeforeGoToEditor: boolean): Promise<void> {
    const title = this.wizard.getCoverTitle();
    await this.projects.handleProjectSavingFromWizard(item, online, isBeforeGoToEditor, title);
  }

  private async closeAndRun(steps: () => Promise<void>): Promise<void> {
    this.onClose.emit();
    try {
      await steps();
    } catch (reason) {
      // A dialog that the user has turned down rejects too, but with no error.
      if (reason instanceof Error) throw reason;
    }
  }
}
