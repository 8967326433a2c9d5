import { Component, Directive, ElementRef, Injector, inject } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

@Directive({ selector: "cart" })
export class CartWrapper extends UpgradeComponent {
  constructor() {
    super("cart", inject(ElementRef), inject(Injector));
  }
}

@Component({
  selector: "cart-route",
  imports: [CartWrapper],
  template: `<cart class="root-component"></cart>`,
})
export class CartRouteComponent {}
