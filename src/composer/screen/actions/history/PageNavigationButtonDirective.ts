import { Directive, Input } from "@angular/core";
import { ComposerButtonDirective } from "../ComposerButtonDirective";

/** A button whose state depends on the target page. */
@Directive()
export abstract class PageNavigationButtonDirective extends ComposerButtonDirective {
  @Input() animated = false;

  abstract updateState(): void;

  override init(): void {
    const { onZoomChange, onViewOffsetChange, onPageSelectionChange, onSetView } = this.getEditor();
    this.follow([onZoomChange, onViewOffsetChange, onPageSelectionChange, onSetView], () =>
      this.updateState(),
    );
  }
}
