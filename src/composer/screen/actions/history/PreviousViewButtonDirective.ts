import { Directive } from "@angular/core";
import { ViewNavigationButtonDirective } from "./ViewNavigationButtonDirective";

@Directive({ selector: "[previousViewButton][composer]", exportAs: "previousViewButton" })
export class PreviousViewButtonDirective extends ViewNavigationButtonDirective {
  updateState(): void {
    this.disabled =
      this.getEditor().isFirstView() || (this.disableOnEmpty && this.isPreviousViewEmpty());
  }

  execute(): void {
    this.getEditor().gotoPreviousView();
  }
}
