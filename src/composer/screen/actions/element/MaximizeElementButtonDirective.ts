import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { isOneReshapable } from "../selectionRules";

/** Lets the selected element fill its page. */
@Directive({ selector: "[maximizeElementButton][composer]" })
export class MaximizeElementButtonDirective extends SelectionButtonDirective {
  protected isEnabled(elements: readonly PageElement[]): boolean {
    return isOneReshapable(elements) && !elements[0].isMaximized();
  }

  execute(): void {
    this.getEditor().changeSelectedElements((element) => element.maximize());
  }
}
