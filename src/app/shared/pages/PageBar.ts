import { DestroyRef, Directive, inject } from "@angular/core";
import { holdBodyClasses } from "../directives/bodyClass";

/** Keeps toasts above the bar at the foot of a page. AngularJS templates say `body-class="has-page-bar"`. */
@Directive({ selector: "footer.page-bar" })
export class PageBar {
  constructor() {
    inject(DestroyRef).onDestroy(holdBodyClasses("has-page-bar"));
  }
}
