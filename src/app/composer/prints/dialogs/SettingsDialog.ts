import type { ToasterService } from "../../../services/ToasterService";
import { inject } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { PrintsService } from "../PrintsService";
import type { PrintListScope } from "./PrintListScope";

/** Sets the options that each print has for itself, and offers to move the selected prints to another container. */
@inject("$scope", "PrintsService", "ToasterService", "vrxApp")
export class SettingsDialog {
  readonly formatName: string;
  readonly optionName: string;
  readonly printsOptionsList = this.scope.printList.getPrintsOptionsList();
  readonly options: Record<string, string> = {};

  constructor(
    private readonly scope: PrintListScope,
    private readonly printsService: PrintsService,
    private readonly toaster: ToasterService,
    readonly vrxApp: VistrelXApp,
  ) {
    const container = scope.printList.getPrints().getDefaultPrintsContainer();
    const shared = container?.getSelectedOptionsNames(qem.prints.FormatOptions.PRODUCT_SPECIFIC);
    this.formatName = container?.getFormat().getName() ?? "";
    this.optionName = shared?.map(({ value }) => value).join(" ") ?? "";
    for (const option of this.printsOptionsList) {
      const selected = option.getSelectedValue();
      if (selected) this.options[option.id] = selected.id;
    }
  }

  apply(): void {
    const { printList } = this.scope;
    printList.setPrintsOptions(this.options);
    this.toaster.showCount(
      nuvel.message("app.editor.toast.printsChanged", printList.getSelectionCount()),
    );
    this.scope.closeThisDialog(true);
  }

  async movePrints(): Promise<void> {
    const { printList } = this.scope;
    const choice = await this.printsService.openContainerDialog(printList).catch(() => null);
    if (!choice) return;
    printList.movePrints(choice.formatId, { ...this.options, ...choice.formatOption });
    // Prints that had this format and paper already have not moved, and are still selected.
    printList.setPrintsOptions(this.options);
    this.scope.closeThisDialog(true);
  }
}
