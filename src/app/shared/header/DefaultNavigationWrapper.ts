import { Directive, ElementRef, Injector } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

/** The header's buttons in templates of the newer framework. */
@Directive({ selector: "default-navigation" })
export class DefaultNavigationWrapper extends UpgradeComponent {
  constructor(element: ElementRef, injector: Injector) {
    super("defaultNavigation", element, injector);
  }
}
