import { Component, EventEmitter, Input, inject, Output } from "@angular/core";
import { Router } from "@angular/router";
import { CartItemService } from "../../../cart/CartItemService";
import { ProjectService } from "../../../project/ProjectService";
import { ConfirmService } from "../../../services/dialog/ConfirmService";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { injectByName } from "../../../utils/bridge/injectByName";
import { downgrade } from "../../../utils/bridge/marks";
import { ComposerService } from "../../ComposerService";
import { OrderSequence, type OrderStart } from "../../OrderSequence";
import { openInEditor } from "../../openInEditor";
import { PAGE_COUNT } from "../../shared/editor/pageCount";
import type { UpsellingService } from "../../upselling/UpsellingService";
import { WizardService } from "../service/WizardService";

type Item = qem.cart.CompositionCartItem;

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
      <button type="button" class="btn quiet" (click)="onClose.emit()">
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
export class EditorContinueDialog implements OrderStart {
  private readonly cartItems = inject(CartItemService);
  private readonly composer = inject(ComposerService);
  private readonly confirms = inject(ConfirmService);
  private readonly projects = inject(ProjectService);
  private readonly router = inject(Router);
  private readonly wizards = inject(WizardService);
  private readonly upselling = injectByName<UpsellingService>("UpsellingService");
  private readonly order = new OrderSequence(this);

  @Input({ required: true }) cartItem!: Item;
  @Output() readonly onClose = new EventEmitter<void>();

  toCart(): Promise<void> {
    this.onClose.emit();
    return this.order.addToCart();
  }

  toEditor(): Promise<void> {
    this.onClose.emit();
    return this.edit(this.cartItem);
  }

  async check(): Promise<Item | null> {
    const { cartItem, upselling } = this;
    const missing = this.wizards.countMissingPictures();
    if (missing > 0) {
      await this.confirms.confirm(
        nuvel.message("app.wizard.missingPictures.question", missing),
        undefined,
        nuvel.message("app.wizard.dialog.cart.button"),
      );
    }
    // After an order that has failed, the wizard still has the book without the offers that were taken.
    upselling.upsold = false;
    return (await this.composer.checkDesign(cartItem)) ? cartItem : null;
  }

  async checkLarger(item: Item): Promise<Item | null> {
    if (await this.composer.checkDesign(item)) return item;
    await this.edit(item);
    return null;
  }

  async edit(item: Item): Promise<void> {
    const pageCount = item.getOptions()[PAGE_COUNT];
    // In the editor added pages would be blank, but the wizard spreads its photos over them, too.
    if (pageCount !== this.cartItem.getOptions()[PAGE_COUNT])
      return this.wizards.setPageCount(Number(pageCount));
    await this.saveFromWizard(item, this.projects.isCurrentProjectOnline(), true);
    const { cartItems, composer, router } = this;
    await openInEditor({ cartItems, composer, router }, item, "photobookWizard");
  }

  save(item: Item, online: boolean): Promise<void> {
    return this.saveFromWizard(item, online, false);
  }

  private saveFromWizard(item: Item, online: boolean, isBeforeEditor: boolean): Promise<void> {
    const title = this.wizards.getCoverTitle();
    return this.projects.handleProjectSavingFromWizard(item, online, isBeforeEditor, title);
  }
}
