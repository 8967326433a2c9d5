import { Directive, Input } from "@angular/core";
import type { Page } from "../../../composition/Page";
import type { PageGroup } from "../../../composition/PageGroup";
import { keepTextsReadable } from "../../../composition/readableTexts";
import type { Editor } from "../../../editor/Editor";
import type { Triggers } from "../../ComposerDirective";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

/**
 * Clears the backgrounds of the selected pages, that of their spread first, or all of the design. Without a
 * selection it means the page that a new background would go to.
 */
@Directive({ selector: "[clearBackgroundButton][composer]", exportAs: "clearBackgroundButton" })
export class ClearBackgroundButtonDirective extends SelectionButtonDirective {
  private executeOnComposition = false;

  @Input()
  set clearCompositionBackgrounds(isForComposition: boolean) {
    this.executeOnComposition = isForComposition;
    // The inputs arrive in the order of the template.
    if (this.composer) this.update();
  }

  protected override getTriggers(editor: Editor): Triggers {
    return [
      editor.onSelectedPagesChange,
      editor.onSetView,
      editor.getTransactionManager()?.onChange,
    ];
  }

  protected isEnabled(): boolean {
    const pages = this.getPages();
    const owners = this.executeOnComposition
      ? this.getAllOwners()
      : [...pages, ...getGroups(pages)];
    return owners.some((owner) => owner.getBackground() !== null);
  }

  execute(): void {
    const pages = this.getPages();
    if (!this.executeOnComposition && pages.length === 0) return;
    const [group] = getGroups(pages);
    const ofSelection = group?.getBackground() ? [group] : pages;
    const owners = this.executeOnComposition ? this.getAllOwners() : ofSelection;
    keepTextsReadable(this.getEditor().getComposition(), () => {
      for (const owner of owners) owner.setBackground(null);
    });
    this.update();
    if (this.commitOnExecute) this.commit();
  }

  private getPages(): Page[] {
    const selected = this.getSelectedPages();
    const target = this.getTargetPage();
    return selected.length > 0 || !target ? selected : [target];
  }

  private getAllOwners(): (Page | PageGroup)[] {
    const composition = this.getEditor().getComposition();
    return composition ? [...composition.getPages(), ...composition.getPageGroups()] : [];
  }
}

function getGroups(pages: readonly Page[]): PageGroup[] {
  return pages.filter((page) => page.isInPageGroup()).map((page) => page.getPageGroup());
}
