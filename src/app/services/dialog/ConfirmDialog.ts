import { applyScopeIfSafe } from "../../utils/bridge/applyScope";
import { inject } from "../../utils/bridge/marks";

export interface ConfirmDialogData {
  readonly title: string;
  readonly message: string;
  /** There is nothing to decline. */
  readonly alert: boolean;
  /** What the main button does. */
  readonly answer: string;
}

/** A question, or a notice, that is answered with a button. */
@inject("$scope")
export class ConfirmDialog {
  /** Bound by the dialog. */
  declare readonly ngDialogData: ConfirmDialogData;

  constructor(private readonly scope: angular.dialog.IDialogScope) {
    applyScopeIfSafe(scope);
  }

  ok(): void {
    this.scope.closeThisDialog(true);
  }

  cancel(): void {
    this.scope.closeThisDialog(false);
  }
}
