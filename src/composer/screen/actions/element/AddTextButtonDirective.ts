import { Directive } from "@angular/core";
import { AddButtonDirective } from "./AddButtonDirective";

/** Adds an empty text element to the target page, and selects it. */
@Directive({ selector: "[addTextButton][composer]" })
export class AddTextButtonDirective extends AddButtonDirective {
  protected readonly operation = "add-texts";

  execute(): void {
    const page = this.getTargetPage();
    if (page === null) return;
    this.getEditor().setSelectedElement(page.addTextElement());
    this.commit();
  }
}
