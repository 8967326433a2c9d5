import { Directive, ElementRef, Injector, Input } from "@angular/core";
import type { ActivatedRoute } from "@angular/router";
import { UpgradeComponent } from "@angular/upgrade/static";
import type { WizardStep } from "../service/WizardStep";
import "./Wizard";

@Directive({ selector: "wizard" })
export class WizardWrapper extends UpgradeComponent {
  @Input() cartItem!: qem.cart.CompositionCartItem;
  @Input() currentStep!: WizardStep;
  @Input() route!: ActivatedRoute;

  constructor(element: ElementRef, injector: Injector) {
    super("wizard", element, injector);
  }
}
