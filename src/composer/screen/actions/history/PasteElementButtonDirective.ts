import { Directive } from "@angular/core";
import type { Editor } from "../../../editor/Editor";
import type { Triggers } from "../../ComposerDirective";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[pasteElementButton][composer]" })
export class PasteElementButtonDirective extends SelectionButtonDirective {
  protected override getTriggers(editor: Editor): Triggers {
    return [editor.onClipboardChange, editor.onSelectedPagesChange, editor.onSetView];
  }

  protected isEnabled(): boolean {
    return this.getEditor().canPasteElements();
  }

  execute(): void {
    this.getEditor().pasteElements();
  }
}
