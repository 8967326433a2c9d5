import { BehaviorSubject, type Subscription } from "rxjs";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { stepBack, stepForward, type UpsellingStep } from "../../composer/upselling/upsellingSteps";
import type { DialogService } from "../../services/dialog/DialogService";
import { editorDialog } from "../../shared/dialogs/editorDialog";

type Wizard = qem.portfolio.UpsellingWizard;

export type UpsellingEvent = UpsellingStep;

export type EditCartItemCallback = (cartItem: CompositionCartItem) => unknown;

/** One run of the upselling dialog: it turns the wizard's steps into the events that the dialog shows. */
export class C3UpsellingDialogSession {
  private isStepping = false;

  constructor(
    private readonly wizard: Wizard,
    private readonly upsellingEventsSubject: BehaviorSubject<UpsellingEvent>,
    private readonly editCartItemCallback: EditCartItemCallback,
  ) {}

  /** Returns the item to order. Rejects when the user cancels, or takes the changed item back into the editor. */
  static async upsell(
    cartItem: CompositionCartItem,
    editCartItemCallback: EditCartItemCallback,
    dialogService: Pick<DialogService, "openWithPromise">,
  ): Promise<CompositionCartItem> {
    const isInCart = cartItem.getId() !== 0;
    if (isInCart) return cartItem;
    await qem.loadLateScript();
    const wizard = new qem.portfolio.UpsellingWizard(cartItem);
    const first = await C3UpsellingDialogSession.buildNextUpsellingEvent(wizard);
    if (first.finished) return cartItem;

    const events = new BehaviorSubject(first);
    const upsellingSession = new C3UpsellingDialogSession(wizard, events, editCartItemCallback);
    return dialogService.openWithPromise<CompositionCartItem>(
      editorDialog("c3-upselling-dialog", { cartItem, upsellingSession }),
    );
  }

  static buildNextUpsellingEvent(wizard: Wizard): Promise<UpsellingEvent> {
    return stepForward(wizard);
  }

  /** A quick second tap is ignored: it would skip an option. */
  async nextStep(): Promise<void> {
    if (this.isStepping) return;
    this.isStepping = true;
    try {
      const event = await C3UpsellingDialogSession.buildNextUpsellingEvent(this.wizard);
      this.upsellingEventsSubject.next(event);
    } finally {
      this.isStepping = false;
    }
  }

  undo(): void {
    if (this.isStepping) return;
    this.upsellingEventsSubject.next(stepBack(this.wizard));
  }

  end(): void {
    this.upsellingEventsSubject.complete();
  }

  /** The handler gets the present event at once. */
  subscribeToUpsellingEvents(handler: (event: UpsellingEvent) => void): Subscription {
    return this.upsellingEventsSubject.subscribe(handler);
  }

  restartEditorWithCartItem(cartItem: CompositionCartItem): void {
    this.editCartItemCallback(cartItem);
  }
}
