import { component, inject } from "../../../utils/bridge/marks";
import type { PrintsService } from "../PrintsService";

/** Lists the problems of the whole order, and leads from each kind to the troubleshooter. */
@component({ template: `<button type="button" class="problems-button"></button>` })
@inject("$scope", "$element", "PrintsService")
export class PrintsProblemsButton {
  private viewer!: qem.prints.ProblemViewer;
  private printList: qem.prints.PrintList | null = null;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly printsService: PrintsService,
  ) {}

  $onInit(): void {
    this.viewer = new qem.prints.ProblemViewer(this.element.children()[0]);
    this.viewer.setText(nuvel.message("app.prints.problemsButton"));
    this.viewer.onMultiSelected().add(this.solve, this);
    this.printsService.printListListeners.add(this.setPrintList, this, this.scope);
  }

  $onDestroy(): void {
    if (!this.viewer.isDestroyed()) this.viewer.destroy();
  }

  private setPrintList(list: qem.prints.PrintList | null): void {
    this.printList = list;
    if (list) this.viewer.setPrintList(list);
  }

  private solve([problem]: readonly unknown[]): void {
    const { QUALITY, ASPECT_RATIO } = qem.prints.troubleshooter.ProblemSolverType;
    const isQuality = problem instanceof qem.prints.validation.PrintQualityProblem;
    // The troubleshooter is empty until an action has loaded it.
    this.printList?.getAction("setupTroubleShooterAll")?.execute();
    this.printsService.openTroubleShooter(isQuality ? QUALITY : ASPECT_RATIO);
    this.viewer.closePopup();
  }
}
