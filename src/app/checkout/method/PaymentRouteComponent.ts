import { Component, Directive, ElementRef, Injector, inject } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

@Directive({ selector: "payment" })
export class PaymentWrapper extends UpgradeComponent {
  constructor() {
    super("payment", inject(ElementRef), inject(Injector));
  }
}

@Component({
  selector: "payment-route",
  imports: [PaymentWrapper],
  template: `<payment class="root-component"></payment>`,
})
export class PaymentRouteComponent {}
