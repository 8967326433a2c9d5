import { applyScopeIfSafe } from "../../utils/bridge/applyScope";
import { inject } from "../../utils/bridge/marks";
import { ConfirmQuitDecision } from "./ConfirmQuitDecision";

export interface ComposerConfirmDialogData {
  readonly message: string;
  readonly projectStorageDisabled: boolean;
}

@inject("$scope")
export class ComposerConfirmDialog {
  /** Bound by the dialog. */
  declare readonly ngDialogData: ComposerConfirmDialogData;

  constructor(private readonly scope: angular.dialog.IDialogScope) {
    applyScopeIfSafe(scope);
  }

  cancel(): void {
    this.scope.closeThisDialog(ConfirmQuitDecision.DontQuit);
  }

  ok(): void {
    this.scope.closeThisDialog(ConfirmQuitDecision.DiscardChanges);
  }

  save(): void {
    this.scope.closeThisDialog(ConfirmQuitDecision.SaveAndQuit);
  }
}
