import { Directive } from "@angular/core";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[copyElementButton][composer]" })
export class CopyElementButtonDirective extends SelectionButtonDirective {
  protected isEnabled(): boolean {
    return this.getEditor().canCopyElements();
  }

  execute(): void {
    this.getEditor().copySelectedElements();
  }
}
