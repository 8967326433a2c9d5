import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { PictureElement } from "../../../composition/PictureElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { areAllPictures } from "../selectionRules";

/** Lets the user choose a picture, which is an undo step of its own when it arrives. */
@Directive({ selector: "[setPictureButton][composer]" })
export class SetPictureButtonDirective extends SelectionButtonDirective {
  protected isEnabled(elements: readonly PageElement[]): boolean {
    return areAllPictures(elements, (element) => element.isAllowed("change-picture"));
  }

  execute(): void {
    const element = this.getSelectedElement();
    if (!(element instanceof PictureElement)) return;
    this.composer.selectPicture(element);
    this.commit();
  }
}
