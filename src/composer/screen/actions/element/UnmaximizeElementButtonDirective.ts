import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { isOneReshapable } from "../selectionRules";

/** Gives an element that fills its page its former place. */
@Directive({ selector: "[unmaximizeElementButton][composer]" })
export class UnmaximizeElementButtonDirective extends SelectionButtonDirective {
  protected isEnabled(elements: readonly PageElement[]): boolean {
    return isOneReshapable(elements) && elements[0].isMaximized();
  }

  execute(): void {
    this.getEditor().changeSelectedElements((element) => element.unmaximize());
  }
}
