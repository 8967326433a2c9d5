/*
 * Supplies the picture test that the base class runs against the current selection.
 */
import { Directive } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { PictureElement } from "../../../composition/PictureElement";
import { VisibilityDirective } from "./VisibilityDirective";

/** Shows its host while only pictures are selected. */
@Directive({ selector: "[ifPictureElement][composer]" })
export class IfPictureElementDirective extends VisibilityDirective {
  protected isVisible(elements: readonly PageElement[]): boolean {
    // An empty selection hides the host; every() alone would be true for it.
    return elements.length > 0 && elements.every((element) => element instanceof PictureElement);
  }
}
