import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import type { Editor } from "../../../editor/Editor";
import type { Triggers } from "../../ComposerDirective";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[sendElementToBackButton][composer]" })
export class SendElementToBackButtonDirective extends SelectionButtonDirective {
  protected override getTriggers(editor: Editor): Triggers {
    return [editor.onSelectedElementsChange, editor.onElementsOrderChange];
  }

  protected isEnabled(elements: readonly PageElement[]): boolean {
    return elements.length === 1 && !elements[0].isAtBack();
  }

  execute(): void {
    this.getEditor().changeSelectedElements((element) => element.sendToBack());
  }
}
