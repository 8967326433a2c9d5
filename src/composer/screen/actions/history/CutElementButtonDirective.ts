import { Directive } from "@angular/core";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[cutElementButton][composer]" })
export class CutElementButtonDirective extends SelectionButtonDirective {
  protected isEnabled(): boolean {
    return this.getEditor().canCutElements();
  }

  execute(): void {
    this.getEditor().cutSelectedElements();
  }
}
