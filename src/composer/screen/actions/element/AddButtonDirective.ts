import { Directive } from "@angular/core";
import type { PageRestriction } from "../../../composition/Page";
import type { Editor } from "../../../editor/Editor";
import type { Triggers } from "../../ComposerDirective";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

/** A button that is enabled while the target page takes more of one kind of element. */
@Directive()
export abstract class AddButtonDirective extends SelectionButtonDirective {
  protected abstract readonly operation: PageRestriction;

  protected override getTriggers(editor: Editor): Triggers {
    return [editor.onPageSelectionChange, editor.onTargetPageChange, editor.onSetView];
  }

  protected isEnabled(): boolean {
    return this.getTargetPage()?.isAllowed(this.operation) ?? false;
  }
}
