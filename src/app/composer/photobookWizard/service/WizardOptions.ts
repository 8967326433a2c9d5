import { inject } from "../../../utils/bridge/marks";
import type { WizardService } from "./WizardService";

/** The dialog in which the user chooses how many pages the book gets. */
@inject("$scope", "$element", "WizardService")
export class WizardOptions {
  constructor(scope: angular.dialog.IDialogScope, element: JQuery, { wizard }: WizardService) {
    const [strategy, apply] = [element.find(".strategy")[0], element.find(".apply")[0]];
    if (!strategy || !apply) return;

    const chooser = new qem.arvix.WizardStrategy(strategy);
    chooser.setStrategy(wizard.getStrategy());
    chooser.setPictureQuantity(wizard.getPictureQuantity());
    chooser.setPageCount(wizard.getPageCounts(), wizard.getPageCount());

    const button = new nuvel.ui.Button(apply);
    button.onTrigger().add(() => {
      // Closing destroys the chooser. The arrangement itself starts only afterwards.
      applyChoice(chooser, wizard);
      scope.closeThisDialog();
    });
    scope.$on("$destroy", () => {
      chooser.destroy();
      button.destroy();
    });
  }
}

function applyChoice(chooser: qem.arvix.WizardStrategy, wizard: qem.arvix.BookWizard): void {
  const { AUTOMATIC, PICTURE_COUNT, PAGE_COUNT } = qem.arvix.Strategy;
  const strategy = chooser.getStrategy();
  if (strategy === AUTOMATIC) wizard.setStrategyAutomatic();
  if (strategy === PICTURE_COUNT) wizard.setStrategyPictureQuantity(chooser.getPictureQuantity());
  if (strategy === PAGE_COUNT) wizard.setStrategyPageCount(chooser.getPageCount());
}
