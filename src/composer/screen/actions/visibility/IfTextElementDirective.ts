/*
 * Supplies the text test that the base class runs against the current selection.
 */
import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { TextElement } from "../../../composition/TextElement";
import { VisibilityDirective } from "./VisibilityDirective";

/** Shows its host while only texts are selected. */
@Directive({ selector: "[ifTextElement][composer]" })
export class IfTextElementDirective extends VisibilityDirective {
  protected isVisible(elements: readonly PageElement[]): boolean {
    // An empty selection hides the host; every() alone would be true for it.
    return elements.length > 0 && elements.every((element) => element instanceof TextElement);
  }
}
