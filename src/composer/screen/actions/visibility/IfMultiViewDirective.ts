import { Directive } from "@angular/core";
import { VisibilityDirective } from "./VisibilityDirective";

/** Shows its host while there are views to leaf through. */
@Directive({ selector: "[ifMultiView][composer]" })
export class IfMultiViewDirective extends VisibilityDirective {
  override init(): void {
    this.follow([this.getEditor().onViewModelChange], () => this.update());
  }

  protected isVisible(): boolean {
    return this.getEditor().getViewCount() > 1;
  }
}
