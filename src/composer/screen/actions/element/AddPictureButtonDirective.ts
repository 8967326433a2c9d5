import { Directive } from "@angular/core";
import { AddButtonDirective } from "./AddButtonDirective";

/** Adds an empty picture element to the target page, and selects it. */
@Directive({ selector: "[addPictureButton][composer]" })
export class AddPictureButtonDirective extends AddButtonDirective {
  protected readonly operation = "add-pictures";

  execute(): void {
    const page = this.getTargetPage();
    if (page === null) return;
    this.getEditor().setSelectedElement(page.addPictureElement());
    this.commit();
  }
}
