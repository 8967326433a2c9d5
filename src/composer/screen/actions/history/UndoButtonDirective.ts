import { Directive } from "@angular/core";
import type { Editor } from "../../../editor/Editor";
import type { Triggers } from "../../ComposerDirective";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[undoButton][composer]" })
export class UndoButtonDirective extends SelectionButtonDirective {
  protected override getTriggers(editor: Editor): Triggers {
    return [editor.onTransactionManagerChange];
  }

  protected isEnabled(): boolean {
    return this.getTransactionManager()?.canUndo() ?? false;
  }

  execute(): void {
    // A change that takes a while, such as another option, may be half done.
    if (this.isEnabled()) this.getTransactionManager()?.undo();
  }
}
