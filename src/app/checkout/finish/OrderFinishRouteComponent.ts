import { Component, Directive, ElementRef, Injector, inject } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

@Directive({ selector: "order-finish" })
export class OrderFinishWrapper extends UpgradeComponent {
  constructor() {
    super("orderFinish", inject(ElementRef), inject(Injector));
  }
}

@Component({
  selector: "order-finish-route",
  imports: [OrderFinishWrapper],
  template: `<order-finish class="root-component"></order-finish>`,
})
export class OrderFinishRouteComponent {}
