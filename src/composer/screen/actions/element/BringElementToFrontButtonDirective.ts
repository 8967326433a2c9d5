import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import type { Editor } from "../../../editor/Editor";
import type { Triggers } from "../../ComposerDirective";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[bringElementToFrontButton][composer]" })
export class BringElementToFrontButtonDirective extends SelectionButtonDirective {
  protected override getTriggers(editor: Editor): Triggers {
    return [editor.onSelectedElementsChange, editor.onElementsOrderChange];
  }

  protected isEnabled(elements: readonly PageElement[]): boolean {
    return elements.length === 1 && !elements[0].isAtFront();
  }

  execute(): void {
    this.getEditor().changeSelectedElements((element) => element.bringToFront());
  }
}
