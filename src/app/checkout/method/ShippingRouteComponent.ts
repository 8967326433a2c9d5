import { Component, Directive, ElementRef, Injector, inject } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

@Directive({ selector: "shipping" })
export class ShippingWrapper extends UpgradeComponent {
  constructor() {
    super("shipping", inject(ElementRef), inject(Injector));
  }
}

@Component({
  selector: "shipping-route",
  imports: [ShippingWrapper],
  template: `<shipping class="root-component"></shipping>`,
})
export class ShippingRouteComponent {}
