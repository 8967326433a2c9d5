import type { Dialog } from "../../../../services/dialog/Dialog";
import type { DialogService } from "../../../../services/dialog/DialogService";
import { component, inject, input, output } from "../../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../../vrx/VistrelXApp";
import type { WizardService } from "../../service/WizardService";
import { countPages, createPreviews, setItemsPerLine } from "./previews";
import { type ThemesDialogValues, WizardThemesController } from "./WizardThemesController";

/** The last step. On phones it shows the pages itself, and keeps the themes in a dialog. */
@component({ templateUrl: "ThemeSelectionStep.ng.html" })
@inject("$scope", "$element", "WizardService", "DialogService", "vrxApp")
export class ThemeSelectionStep {
  @input() displayThemeSelection = true;
  @input() themeSelected = false;
  @output() onNext?: () => void;

  readonly cartItem: qem.cart.CompositionCartItem;
  readonly showPriceInfo: boolean;
  bookViewList?: qem.composition.ViewList;
  private dialog?: Dialog;
  private readonly wizard: qem.arvix.BookWizard;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly wizards: WizardService,
    private readonly dialogs: DialogService,
    vrxApp: VistrelXApp,
  ) {
    this.wizard = wizards.wizard;
    this.cartItem = this.wizard.getCompositionCartItem();
    this.showPriceInfo = vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
  }

  $onInit(): void {
    // Only the phone's template has it.
    const [previews] = this.element.find(".phone-previews > .bookViewList");
    if (!previews) return;
    if (this.displayThemeSelection && !this.themeSelected) this.openThemeSelectionDialog();

    const list = createPreviews(previews, this.wizard, this.scope);
    this.bookViewList = list;
    setItemsPerLine(list, 1);
    list.onResize().add(() => list.getWidth() && setItemsPerLine(list, 1));
    // A locked theme has been applied before this step was there.
    if (this.themeSelected) list.setComposition(this.wizard.getComposition());
  }

  $onChanges(): void {
    if (!this.displayThemeSelection) this.closeThemeSelectionDialog();
  }

  $onDestroy(): void {
    this.closeThemeSelectionDialog();
  }

  get pageCount(): number {
    return countPages(this.wizard);
  }

  nextStep(): void {
    this.onNext?.();
  }

  openThemeSelectionDialog(): void {
    if (this.dialog) {
      this.dialog.show();
      return;
    }
    const values: ThemesDialogValues = {
      bookViewList: this.bookViewList,
      bookViewListItemsPerLine: 1,
      themeListItemsPerLine: 1,
    };
    this.dialog = this.dialogs.open({
      template: "WizardThemesDialog.ng.html",
      controller: WizardThemesController,
      controllerAs: "themeSelection",
      className: "theme-selection-dialog",
      fullsize: true,
      hideOnClose: true,
      closeByNavigation: false,
      scope: values,
    });
    // Escape does close it.
    this.dialog.closePromise.then(() => {
      this.dialog = undefined;
    });
  }

  closeThemeSelectionDialog(): void {
    this.dialog?.close();
  }

  openWizardOptions(): void {
    this.wizards.openOptionsDialog();
  }
}
