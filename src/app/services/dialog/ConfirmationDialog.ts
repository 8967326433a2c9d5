import { Component, Inject } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

export interface ConfirmationDialogData {
  readonly title: string;
  readonly message: string;
  readonly cancelText: string;
  readonly confirmText: string;
}

/** The content of a dialog that asks a question. It closes the dialog with the answer. */
@downgrade()
@Component({
  selector: "confirmation-dialog",
  template: `
    <h1 id="confirmation-dialog-title">{{ data.title }}</h1>
    <div class="dialog-content">
      <p>{{ data.message }}</p>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close(false)">{{ data.cancelText }}</button>
      <button type="button" class="btn continue" (click)="close(true)">{{ data.confirmText }}</button>
    </div>
  `,
})
export class ConfirmationDialog {
  readonly data: ConfirmationDialogData;

  constructor(@Inject("$scope") private readonly dialogScope: angular.dialog.IDialogScope) {
    this.data = dialogScope.ngDialogData as ConfirmationDialogData;
  }

  close(confirmed: boolean): void {
    this.dialogScope.closeThisDialog(confirmed);
  }
}
