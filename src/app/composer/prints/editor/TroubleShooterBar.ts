import { component, inject } from "../../../utils/bridge/marks";
import type { PrintsService } from "../PrintsService";

/** Tells of the problems of the selected prints, and opens the troubleshooter for them. */
@component({
  template: `
    <div>
      <button type="button" data-problem-solver="QUALITY"></button>
      <button type="button" data-problem-solver="ASPECT_RATIO"></button>
    </div>`,
})
@inject("$scope", "$element", "PrintsService")
export class TroubleShooterBar {
  private bar!: qem.prints.troubleshooter.TroubleshooterBar;
  private buttons: nuvel.ui.Button[] = [];

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly printsService: PrintsService,
  ) {}

  $postLink(): void {
    const { QUALITY, ASPECT_RATIO } = qem.prints.troubleshooter.ProblemSolverType;
    this.buttons = [QUALITY, ASPECT_RATIO].map((type) => {
      const element = this.element.find(`[data-problem-solver="${type}"]`)[0];
      const button = nuvel.ui.Component.fromElement(element, nuvel.ui.Button);
      button.onTrigger().add(() => this.printsService.openTroubleShooter(type));
      return button;
    });
    this.bar = new qem.prints.troubleshooter.TroubleshooterBar(this.element.children()[0]);
    this.printsService.printListListeners.add(this.setPrintList, this, this.scope);
  }

  $onDestroy(): void {
    if (!this.bar.isDestroyed()) this.bar.destroy();
  }

  private setPrintList(list: qem.prints.PrintList | null): void {
    if (!list) return;
    const action = list.getAction("setupTroubleShooterSelected");
    for (const button of this.buttons) button.setAction(action);
    this.bar.setPrintList(list);
  }
}
