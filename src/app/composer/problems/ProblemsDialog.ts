import { component, inject } from "../../utils/bridge/marks";
import type { ComposerService } from "../ComposerService";

/** The check on the way to the cart: sums the problems up, and lets the user pass unless one is an error. */
@component({ templateUrl: "ProblemsDialog.ng.html" })
@inject("$element", "$scope", "ComposerService")
export class ProblemsDialog {
  hasErrors = false;
  /** The check has its answer, so that hiding the dialog gives no second one. */
  private dialogClosed = false;
  declare private dialog: nuvel.ui.Dialog;
  declare private summary: qem.composer.ProblemsSummary;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly composer: Pick<
      ComposerService,
      "editor" | "problemsDialogListeners" | "problemsDialogClosed"
    >,
  ) {}

  $postLink(): void {
    this.summary = new qem.composer.ProblemsSummary(this.element.find("#problemsSummary")[0]);
    this.dialog = nuvel.ui.get(this.element[0], nuvel.ui.Dialog)!;
    this.dialog.onHide().add(this.cancel, this);
    this.composer.problemsDialogListeners.add(this.dialogOpen, this);
  }

  $onDestroy(): void {
    this.composer.problemsDialogListeners.remove(this.dialogOpen, this);
  }

  dialogOpen(hasErrors: boolean): void {
    const { editor } = this.composer;
    if (editor) this.summary.setEditor(editor);
    this.hasErrors = hasErrors && (editor?.getProblems().some(preventsOrder) ?? true);
    this.dialogClosed = false;
    this.dialog.open();
    this.scope.$applyAsync();
  }

  cancel(): void {
    this.answer(false);
  }

  proceed(): void {
    this.answer(true);
  }

  private answer(proceed: boolean): void {
    if (this.dialogClosed) return;
    this.dialogClosed = true;
    this.dialog.close();
    this.composer.problemsDialogClosed(proceed);
  }
}

/** A text whose font is missing can still be printed, in another font. */
function preventsOrder(problem: nuvel.validation.Problem): boolean {
  const { validation, ElementError } = qem.composition;
  if (!(problem instanceof validation.ElementProblem)) return problem.isError();
  const error = problem.getElement().getError();
  return Boolean(error) && error !== ElementError.MISSING_FONT;
}
