import { Directive, Input } from "@angular/core";
import { toRadians } from "@/zirca/math";
import type { PageElement } from "../../../composition/PageElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { areAllPictures, getPictures } from "../selectionRules";

/** Turns the crop, so that the picture turns the other way within its frame. */
@Directive({ selector: "[rotatePictureButton][composer]" })
export class RotatePictureButtonDirective extends SelectionButtonDirective {
  @Input() degrees = 90;

  protected isEnabled(elements: readonly PageElement[]): boolean {
    return areAllPictures(elements, (element) => !element.isEmpty());
  }

  execute(): void {
    const angle = toRadians(this.degrees % 360);
    for (const element of getPictures(this.getSelectedElements())) {
      if (!element.isEmpty()) element.setCropRotation(element.getCropRotation() + angle);
    }
    if (this.commitOnExecute) this.commit();
  }
}
