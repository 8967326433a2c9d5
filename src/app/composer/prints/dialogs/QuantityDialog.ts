import { inject } from "../../../utils/bridge/marks";
import { createQuantitySpinner } from "../editor/quantitySpinner";
import type { PrintListScope } from "./PrintListScope";

/** Sets the quantity of the selected prints on touch screens, without bringing up their keyboard. */
@inject("$scope", "$element")
export class QuantityDialog {
  constructor(scope: PrintListScope, element: JQuery) {
    const field = element.find(".prints-spinner")[0];
    createQuantitySpinner(field, scope.printList, scope).setTextFieldReadOnly(true);
  }
}
