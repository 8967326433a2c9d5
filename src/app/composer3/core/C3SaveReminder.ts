import { inject } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { ProjectService } from "../../project/ProjectService";
import {
  getReminderTimeout,
  offersSaveBeforeOrder,
  requiresSaveBeforeOrder,
} from "../../project/savePolicy";
import { DialogService } from "../../services/dialog/DialogService";
import { editorDialog } from "../../shared/dialogs/editorDialog";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** In seconds. */
const BUSY_DELAY = 10;

export interface OpenDesign {
  getActiveCartItem(): CompositionCartItem | null;
  projectHasUnsavedChanges(): Promise<boolean>;
  saveProject(): Promise<boolean>;
}

/** Decides when the user is asked to save: some time after a change, and before an order. */
export class C3SaveReminder {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly dialogs = inject(DialogService);
  private readonly toaster = inject(ToasterService);
  private readonly projects = inject(ProjectService);

  private readonly saveReminderDisabledByProductId = new Map<number, boolean>();
  private saveReminderTimeoutId: number | null = null;

  constructor(private readonly design: OpenDesign) {}

  /** In seconds; 0 means never. */
  getSaveReminderTimeout(): number {
    const item = this.design.getActiveCartItem();
    if (!item || this.saveReminderDisabledByProductId.get(item.getProduct().getId())) return 0;
    return getReminderTimeout(this.vrxApp);
  }

  setSaveReminderDisabled(disabled: boolean): void {
    const item = this.design.getActiveCartItem();
    if (item) this.saveReminderDisabledByProductId.set(item.getProduct().getId(), disabled);
  }

  /** A pending reminder stays as it is: the time counts from the first unsaved change. */
  async setSaveReminder(saveReminderTimeout = this.getSaveReminderTimeout()): Promise<void> {
    if (!(await this.design.projectHasUnsavedChanges())) return;
    // During the wait another call may have been first, or the editor may have been left.
    if (!this.design.getActiveCartItem()) return;
    if (!saveReminderTimeout) return;
    this.saveReminderTimeoutId ??= window.setTimeout(
      () => this.remind(),
      saveReminderTimeout * 1000,
    );
  }

  clearSaveReminder(): void {
    clearTimeout(this.saveReminderTimeoutId ?? undefined);
    this.saveReminderTimeoutId = null;
  }

  /** Rejects when the order must not go on. */
  async handleAutoSave(): Promise<void> {
    const item = this.design.getActiveCartItem();
    if (!item) return;
    if (this.isMandatorySave(item)) {
      await this.projects.tenzoPerformMandatoryProjectSave(item);
    } else if (offersSaveBeforeOrder(this.vrxApp)) {
      await this.projects.tenzoOfferSaveProject(item);
    }
  }

  isMandatorySave(cartItem: qem.cart.CartItem): boolean {
    return requiresSaveBeforeOrder(this.vrxApp, cartItem);
  }

  private async remind(): Promise<void> {
    this.saveReminderTimeoutId = null;
    if (this.isUserBusy()) return this.setSaveReminder(BUSY_DELAY);
    const isSaved = await this.dialogs
      .openWithPromise({
        ...editorDialog("c3-save-reminder-dialog"),
        className: "save-reminder-dialog",
      })
      .then(() => this.design.saveProject())
      // Skipping rejects, and a failed save has told the user by itself.
      .catch(() => false);
    if (!isSaved) await this.setSaveReminder();
  }

  private isUserBusy(): boolean {
    return (
      this.dialogs.hasOpenDialogs(true) ||
      nuvel.ui.layers.getLayers().some(({ isWorkplace }) => !isWorkplace) ||
      this.toaster.getActiveToast() !== null
    );
  }
}
