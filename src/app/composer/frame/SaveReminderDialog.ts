import { inject } from "../../utils/bridge/marks";
import type { ComposerService } from "../ComposerService";

/** Reminds the user of the older editor to save. True means saving. */
@inject("$scope", "ComposerService")
export class SaveReminderDialog {
  noReminder = false;

  constructor(
    private readonly scope: angular.dialog.IDialogScope,
    private readonly composer: Pick<ComposerService, "setSaveReminderDisabled">,
  ) {}

  openSaveDialog(): void {
    this.scope.closeThisDialog(true);
  }

  skipSave(): void {
    this.scope.closeThisDialog(false);
  }

  toggleReminder(noReminder: boolean): void {
    this.composer.setSaveReminderDisabled(noReminder);
  }
}
