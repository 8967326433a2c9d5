import { Directive, Input } from "@angular/core";
import { View2D } from "../../../model/View2D";
import { ComposerButtonDirective } from "../ComposerButtonDirective";

/** A button whose state depends on the current view. */
@Directive()
export abstract class ViewNavigationButtonDirective extends ComposerButtonDirective {
  /** Also disables the button when the view that it leads to is empty. */
  @Input() disableOnEmpty = false;

  abstract updateState(): void;

  override init(): void {
    this.follow([this.getEditor().onSetView], () => this.updateState());
  }

  /** A view that does not exist is empty, a 3D view never. */
  isViewEmpty(index: number): boolean {
    const view = this.getEditor().getViews()[index];
    return view === undefined || (view instanceof View2D && view.isEmpty());
  }

  isPreviousViewEmpty(): boolean {
    return this.isViewEmpty(this.getEditor().getViewIndex() - 1);
  }

  isNextViewEmpty(): boolean {
    return this.isViewEmpty(this.getEditor().getViewIndex() + 1);
  }
}
