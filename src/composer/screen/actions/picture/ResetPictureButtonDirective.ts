import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { areAllPictures, getPictures } from "../selectionRules";

/** Takes back cropping and mirroring. */
@Directive({ selector: "[resetPictureButton][composer]" })
export class ResetPictureButtonDirective extends SelectionButtonDirective {
  protected isEnabled(elements: readonly PageElement[]): boolean {
    return areAllPictures(
      elements,
      (element) =>
        !element.isEmpty() && (element.isMirrored() || element.getCropping().hasEffect()),
    );
  }

  execute(): void {
    for (const element of getPictures(this.getSelectedElements())) {
      if (!element.isEmpty()) element.resetCropping().setMirrored(false);
    }
    this.commit();
  }
}
