import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { areAllPictures, getPictures } from "../selectionRules";

/** Empties the selected picture elements. */
@Directive({ selector: "[clearPictureButton][composer]" })
export class ClearPictureButtonDirective extends SelectionButtonDirective {
  protected isEnabled(elements: readonly PageElement[]): boolean {
    return areAllPictures(
      elements,
      (element) => !element.isEmpty() && element.isAllowed("change-picture"),
    );
  }

  execute(): void {
    for (const element of getPictures(this.getSelectedElements())) element.clear();
    this.commit();
  }
}
