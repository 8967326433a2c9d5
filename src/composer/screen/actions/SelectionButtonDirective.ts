import { Directive } from "@angular/core";
import type { PageElement } from "../../composition/PageElement";
import type { Editor } from "../../editor/Editor";
import type { Triggers } from "../ComposerDirective";
import { ComposerButtonDirective } from "./ComposerButtonDirective";

/** A button that is enabled by a rule, which by default is asked when the selected elements change. */
@Directive()
export abstract class SelectionButtonDirective extends ComposerButtonDirective {
  protected abstract isEnabled(elements: readonly PageElement[]): boolean;

  protected getTriggers(editor: Editor): Triggers {
    return [editor.onSelectedElementsChange];
  }

  override init(): void {
    this.follow(this.getTriggers(this.getEditor()), () => this.update());
  }

  update(): void {
    this.disabled = !this.isEnabled(this.getSelectedElements());
  }
}
