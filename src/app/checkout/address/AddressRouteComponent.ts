import { Component, Directive, ElementRef, Injector, inject } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

@Directive({ selector: "address" })
export class AddressWrapper extends UpgradeComponent {
  constructor() {
    super("address", inject(ElementRef), inject(Injector));
  }
}

@Component({
  selector: "address-route",
  imports: [AddressWrapper],
  template: `<address class="root-component"></address>`,
})
export class AddressRouteComponent {}
