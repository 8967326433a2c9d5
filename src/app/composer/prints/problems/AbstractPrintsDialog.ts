import { inject } from "../../../utils/bridge/marks";
import { AbstractDialog } from "../../pictureEditor/AbstractDialog";
import type { PrintsService } from "../PrintsService";

/** A dialog that knows the print list of the screen. */
@inject("PrintsService")
export class AbstractPrintsDialog extends AbstractDialog {
  printList: qem.prints.PrintList | null = null;

  constructor(
    protected readonly printsService: PrintsService,
    ...base: ConstructorParameters<typeof AbstractDialog>
  ) {
    super(...base);
    printsService.printListListeners.add(this.keepPrintList, this, this.scope);
  }

  private keepPrintList(list: qem.prints.PrintList | null): void {
    this.printList = list ?? this.printList;
  }
}
