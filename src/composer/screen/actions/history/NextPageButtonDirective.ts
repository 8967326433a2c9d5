import { Directive } from "@angular/core";
import { PageNavigationButtonDirective } from "./PageNavigationButtonDirective";

@Directive({ selector: "[nextPageButton][composer]", exportAs: "nextPageButton" })
export class NextPageButtonDirective extends PageNavigationButtonDirective {
  updateState(): void {
    this.disabled = this.getEditor().isLastPage();
  }

  execute(): void {
    this.getEditor().gotoNextPage(this.animated);
  }
}
