import { Directive, EventEmitter, Output } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { TextElement } from "../../../composition/TextElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

/** Asks the screen to edit the selected text. */
@Directive({ selector: "[editTextButton][composer]" })
export class EditTextButtonDirective extends SelectionButtonDirective {
  @Output() readonly editTextButton = new EventEmitter<TextElement>();

  protected isEnabled(elements: readonly PageElement[]): boolean {
    return (
      elements.length === 1 &&
      elements[0] instanceof TextElement &&
      elements[0].isAllowed("change-text")
    );
  }

  execute(): void {
    const element = this.getSelectedElement();
    if (element instanceof TextElement) this.editTextButton.emit(element);
  }
}
