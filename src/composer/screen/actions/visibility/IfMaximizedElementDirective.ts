import { booleanAttribute, Directive, Input } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { VisibilityDirective } from "./VisibilityDirective";

/** Shows its host while the one selected element could fill its page, and does or does not. */
@Directive({ selector: "[ifMaximizedElement][composer]" })
export class IfMaximizedElementDirective extends VisibilityDirective {
  private condition = true;

  @Input({ transform: booleanAttribute })
  set ifMaximizedElement(condition: boolean) {
    this.condition = condition;
    if (this.composer) this.update();
  }

  protected isVisible(elements: readonly PageElement[]): boolean {
    const [element] = elements;
    return (
      elements.length === 1 && element.isMaximizable() && element.isMaximized() === this.condition
    );
  }
}
