import type { ConfirmService } from "../../../services/dialog/ConfirmService";
import { GlobalModule } from "../../../utils/bridge/GlobalModule";
import { inject } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { PrintsService } from "../PrintsService";

/** One button for each format and paper in use, and the one that starts another. */
@inject("$scope", "$element", "ConfirmService", "PrintsService", "vrxApp")
export class PrintsContainerListController {
  formatsAvailable = false;
  private printList?: qem.prints.PrintList;
  private containerList!: qem.prints.PrintsContainerButtonList;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly confirms: ConfirmService,
    private readonly printsService: PrintsService,
    readonly vrxApp: VistrelXApp,
  ) {}

  $onInit(): void {
    const { printsService, scope } = this;
    this.containerList = new qem.prints.PrintsContainerButtonList(
      this.element.find(".containerList")[0],
    );
    this.containerList.onRemoveDefaultContainer().add(this.removeSelectedContainer, this);
    printsService.containerListeners.add(this.onContainersChanged, this, scope);
    printsService.formatsAvailableListeners.add(this.onFormatsAvailableChanged, this, scope);
    printsService.printListListeners.add(this.onPrintListChanged, this, scope);
    qem.portfolio.portfolio.onChanged().add(this.updatePriceDisplay, this);
  }

  $onDestroy(): void {
    this.printsService.formatsAvailableListeners.trigger(false);
    if (!this.containerList.isDestroyed()) this.containerList.destroy();
    qem.portfolio.portfolio.onChanged().remove(this.updatePriceDisplay, this);
  }

  private onPrintListChanged(list: qem.prints.PrintList | null): void {
    if (!list) return;
    this.printList = list;
    this.containerList.setPrintList(list);
  }

  private onFormatsAvailableChanged(available: boolean): void {
    this.formatsAvailable = available;
  }

  /** The buttons stand in the order of the formats, so the new one need not be the last. */
  private onContainersChanged(): void {
    requestAnimationFrame(() => {
      this.element.find(".selected")[0]?.scrollIntoView({ block: "nearest", inline: "nearest" });
    });
  }

  private updatePriceDisplay(): void {
    this.printList?.trigger("listChanged");
  }

  triggerAddPrintsContainer(): void {
    this.printList?.trigger("needPrintsContainer", this.printList);
  }

  private async removeSelectedContainer(): Promise<void> {
    const list = this.printList;
    const container = list?.getPrints().getDefaultPrintsContainer();
    if (!list || !container) return;
    const name = container.getProductSpecificContainerName();
    const question = nuvel.message("app.prints.confirmDeleteContainer", name);
    const isConfirmed = await this.confirms
      .confirm(question, undefined, nuvel.message("app.prints.removeButton"))
      .catch(() => false);
    if (!isConfirmed || list.isDestroyed()) return;
    list.removeDefaultPrintsContainer();
    // The pressed button has gone with its format.
    requestAnimationFrame(() =>
      this.element.find(".selected > button, .prints-add-format")[0]?.focus(),
    );
  }
}

GlobalModule.directive("printsContainerList", () => ({
  restrict: "E",
  scope: true,
  controller: PrintsContainerListController,
  controllerAs: "printsContainerList",
  templateUrl: "PrintsContainerList.ng.html",
}));
