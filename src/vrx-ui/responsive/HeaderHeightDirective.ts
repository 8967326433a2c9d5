/*
 * Gives its host a height of 8% of the window's, bounded by a minimum of 52 and a maximum of 72.
 */
import { Directive } from "@angular/core";
import { createStyleClass } from "../branding/styleClass";
import { injectHostElement } from "../hostElement";

@Directive({ selector: "[uiHeaderHeight]" })
export class HeaderHeightDirective {
  constructor() {
    injectHostElement().classList.add(
      createStyleClass({ "": { minHeight: 52, height: "8vh", maxHeight: 72 } }),
    );
  }
}
