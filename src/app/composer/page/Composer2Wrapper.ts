import { Directive, ElementRef, Injector, Input } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import type { DesignOrigin } from "../openInEditor";
import "./Composer2Component";

/** The older editor's page in Angular's templates. */
@Directive({ selector: "composer2-component" })
export class Composer2Wrapper extends UpgradeComponent {
  @Input() cartItem?: qem.cart.CompositionCartItem;
  @Input() origin?: DesignOrigin;

  constructor(element: ElementRef, injector: Injector) {
    super("composer2Component", element, injector);
  }
}
