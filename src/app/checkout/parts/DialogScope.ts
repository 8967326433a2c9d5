/** The scope of a component whose template declares a dialog with `nuvel-dialog`. */
export interface DialogScope extends angular.IScope {
  readonly dialog?: nuvel.ui.Dialog;
}
