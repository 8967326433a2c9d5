import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import type { PictureElement } from "../../../composition/PictureElement";
import type { Editor } from "../../../editor/Editor";
import type { Triggers } from "../../ComposerDirective";
import { SelectionButtonDirective } from "../SelectionButtonDirective";
import { getPictures } from "../selectionRules";

@Directive({ selector: "[clearFrameButton][composer]", exportAs: "clearFrameButton" })
export class ClearFrameButtonDirective extends SelectionButtonDirective {
  protected override getTriggers(editor: Editor): Triggers {
    return [editor.onSelectedElementsChange, editor.getTransactionManager()?.onChange];
  }

  protected isEnabled(elements: readonly PageElement[]): boolean {
    return getFramed(elements).length > 0;
  }

  execute(): void {
    for (const element of getFramed(this.getSelectedElements())) element.setFrame(null);
    this.update();
    if (this.commitOnExecute) this.commit();
  }
}

function getFramed(elements: readonly PageElement[]): PictureElement[] {
  return getPictures(elements).filter(
    (element) => element.getFrame() !== null && element.isAllowed("change-frame"),
  );
}
