import { Directive } from "@angular/core";
import { ViewNavigationButtonDirective } from "./ViewNavigationButtonDirective";

@Directive({ selector: "[nextViewButton][composer]", exportAs: "nextViewButton" })
export class NextViewButtonDirective extends ViewNavigationButtonDirective {
  updateState(): void {
    this.disabled =
      this.getEditor().isLastView() || (this.disableOnEmpty && this.isNextViewEmpty());
  }

  execute(): void {
    this.getEditor().gotoNextView();
  }
}
