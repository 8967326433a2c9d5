import { Component, Directive, ElementRef, Injector, inject } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";

@Directive({ selector: "order-summary" })
export class OrderSummaryWrapper extends UpgradeComponent {
  constructor() {
    super("orderSummary", inject(ElementRef), inject(Injector));
  }
}

@Component({
  selector: "order-summary-route",
  imports: [OrderSummaryWrapper],
  template: `<order-summary class="root-component"></order-summary>`,
})
export class OrderSummaryRouteComponent {}
