import { inject } from "@angular/core";
import { ProjectService } from "../../project/ProjectService";
import { DialogService } from "../../services/dialog/DialogService";
import { ComposerService } from "../ComposerService";
import { SaveReminderDialog } from "../frame/SaveReminderDialog";

/** Invites the user to save, some time after the first change that follows the last reminder. */
export class SaveReminder {
  private readonly composer = inject(ComposerService);
  private readonly dialogs = inject(DialogService);
  private readonly projects = inject(ProjectService);
  private timer: number | null = null;

  constructor() {
    this.composer.onProductChanged().add(this.follow, this);
  }

  destroy(): void {
    this.composer.onProductChanged().remove(this.follow, this);
    this.cancel();
  }

  private follow(isChanged: boolean): void {
    if (isChanged) this.arm();
    else this.cancel();
  }

  private arm(): void {
    const { saveReminderTimeout, projectStorageDisabled, productChanged } = this.composer;
    if (!saveReminderTimeout || projectStorageDisabled || !productChanged) return;
    this.timer ??= window.setTimeout(() => this.remind(), saveReminderTimeout * 1000);
  }

  private cancel(): void {
    if (this.timer !== null) clearTimeout(this.timer);
    this.timer = null;
  }

  private async remind(): Promise<void> {
    this.timer = null;
    const wantsToSave =
      !this.dialogs.hasOpenDialogs(true) &&
      (await this.dialogs.openWithPromiseEx<boolean>({
        template: "SaveReminderDialog.ng.html",
        controller: SaveReminderDialog,
        controllerAs: "saveReminderDialog",
        center: true,
        defaultCloseResult: false,
      }));
    if (wantsToSave) await this.projects.openSaveProjectDialog();
    else this.arm();
  }
}
