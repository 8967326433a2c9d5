import { Directive } from "@angular/core";
import { PageNavigationButtonDirective } from "./PageNavigationButtonDirective";

@Directive({ selector: "[previousPageButton][composer]", exportAs: "previousPageButton" })
export class PreviousPageButtonDirective extends PageNavigationButtonDirective {
  updateState(): void {
    this.disabled = this.getEditor().isFirstPage();
  }

  execute(): void {
    this.getEditor().gotoPreviousPage(this.animated);
  }
}
