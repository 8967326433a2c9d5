import { Directive, EventEmitter, Output } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { PictureElement } from "../../../composition/PictureElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { areAllPictures } from "../selectionRules";

/** Asks the screen to let the user choose a frame. */
@Directive({ selector: "[setFrameButton][composer]" })
export class SetFrameButtonDirective extends SelectionButtonDirective {
  @Output() readonly setFrameButton = new EventEmitter<PictureElement>();

  protected isEnabled(elements: readonly PageElement[]): boolean {
    return (
      elements.length === 1 &&
      areAllPictures(elements, (element) => element.isAllowed("change-frame"))
    );
  }

  execute(): void {
    const element = this.getSelectedElement();
    if (element instanceof PictureElement) this.setFrameButton.emit(element);
  }
}
