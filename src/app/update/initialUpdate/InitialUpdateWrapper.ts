import { Directive, ElementRef, Injector } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

/** The older framework's screen in a route of the newer one. */
@Directive({ selector: "initial-update" })
export class InitialUpdateWrapper extends UpgradeComponent {
  constructor(element: ElementRef, injector: Injector) {
    super("initialUpdate", element, injector);
  }
}
