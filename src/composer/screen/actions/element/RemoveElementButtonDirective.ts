import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { PictureElement } from "../../../composition/PictureElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[removeElementButton][composer]" })
export class RemoveElementButtonDirective extends SelectionButtonDirective {
  protected isEnabled(elements: readonly PageElement[]): boolean {
    return elements.length > 0 && elements.every((element) => element.isAllowed("remove"));
  }

  execute(): void {
    for (const element of this.getSelectedElements()) {
      if (element.isRestricted("remove")) {
        if (element instanceof PictureElement) element.clear();
      } else if (element.isOnPage()) {
        element.remove();
      }
    }
    this.commit();
  }
}
