import { Directive, ElementRef, Injector } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

/** The desktop's head navigation in templates of the newer framework. */
@Directive({ selector: "head-navigation" })
export class HeadNavigationWrapper extends UpgradeComponent {
  constructor(element: ElementRef, injector: Injector) {
    super("headNavigation", element, injector);
  }
}
