import { Directive, Input } from "@angular/core";
import type { MirrorOrientation } from "../../../composition/mirroring";
import type { Page } from "../../../composition/Page";
import type { PageGroup } from "../../../composition/PageGroup";
import { ComposerButtonDirective } from "../ComposerButtonDirective";

/** In milliseconds: the test is too slow for every frame of a gesture. */
const UPDATE_DELAY = 100;

/** Mirrors the target pages, or their spread where they make it up or share a layout. */
@Directive({ selector: "[mirrorPageButton][composer]" })
export class MirrorPageButtonDirective extends ComposerButtonDirective {
  @Input() orientation: MirrorOrientation = "horizontal";

  private timer: number | undefined;

  override init(): void {
    const editor = this.getEditor();
    this.follow([editor.onPageSelectionChange, editor.onCompositionChange], () => {
      clearTimeout(this.timer);
      this.timer = window.setTimeout(() => this.update(), UPDATE_DELAY);
    });
  }

  override destroy(): void {
    clearTimeout(this.timer);
  }

  update(): void {
    const targets = this.getTargets();
    this.disabled =
      targets.length === 0 || targets.some((target) => !target.canBeMirrored(this.orientation));
  }

  execute(): void {
    const targets = this.getTargets();
    for (const target of targets) target.mirror(this.orientation);
    if (targets.length > 0 && this.commitOnExecute) this.commit();
  }

  private getTargets(): readonly (Page | PageGroup)[] {
    const pages = this.getTargetPages();
    if (!pages[0]?.isInPageGroup()) return [];
    const group = pages[0].getPageGroup();
    const isWholeGroup =
      pages.length === group.getNumPages() &&
      pages.every((page) => group.getPages().includes(page));
    return isWholeGroup || pages[0].isMultipageLayouted() ? [group] : pages;
  }
}
