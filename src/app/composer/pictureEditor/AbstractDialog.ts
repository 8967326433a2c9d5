import { applyScopeIfSafe } from "../../utils/bridge/applyScope";
import { inject } from "../../utils/bridge/marks";

/** An AngularJS component whose own element is a toolkit dialog. The "nuvel-dialog" attribute makes and ends it. */
@inject("$scope", "$element", "$animate")
export class AbstractDialog {
  private dialog?: nuvel.ui.Dialog;

  constructor(
    protected readonly scope: angular.IScope,
    protected readonly element: JQuery,
    private readonly animate: angular.animate.IAnimateService,
  ) {}

  apply(): void {}

  cancel(): void {
    this.closeDialog();
  }

  closeDialog(): void {
    this.element.removeClass("open");
    this.animate.addClass(this.element, "closed").then(() => {
      if (!this.dialog?.isDestroyed()) this.dialog?.close();
    });
  }

  protected openDialog(): void {
    if (!this.dialog) {
      this.dialog = nuvel.ui.get(this.element[0], nuvel.ui.Dialog)!;
      this.dialog.onHide().add(this.onDialogHide, this);
    }
    this.dialog.open();
    applyScopeIfSafe(this.scope);
  }

  protected onDialogHide(): void {}
}
