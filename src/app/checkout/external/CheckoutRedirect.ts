import { Component, inject, type OnInit } from "@angular/core";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { SvgIcon } from "../../shared/buttons/SvgIcon";
import { CheckoutHeader } from "../../shared/header/CheckoutHeader";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { ExternalCheckoutService } from "./ExternalCheckoutService";

/** Milliseconds in which a second press counts as part of the first. */
const debounceTime = 1000;

/** Stays behind while the retailer's own shop takes the order, and opens that again on request. */
@Component({
  selector: "checkout-redirect",
  imports: [CheckoutHeader, MessagePipe, SvgIcon],
  template: `
    <checkout-header step="checkout" />
    <main class="page-content form-page narrow">
      <section class="form-box closing-words">
        <h1>{{ "app.externalCheckout.headerText" | message }}</h1>
        <svg-icon class="external-sign" path="images/checkout/external_checkout" />
        <p>{{ "app.externalCheckout.adviseText" | message }}</p>
        <button type="button" class="btn" (click)="checkout()">
          <svg-icon path="images/checkout/external_link" />
          {{ "app.externalCheckout.checkout" | message }}
        </button>
      </section>
      <button type="button" class="btn quiet" (click)="continue()">
        {{ "app.externalCheckout.continueShopping" | message }}
      </button>
    </main>
  `,
})
export class CheckoutRedirect implements OnInit {
  private readonly externalCheckout = inject(ExternalCheckoutService);
  private readonly workflow = inject(WorkflowService);
  private debounce = false;

  ngOnInit(): void {
    this.externalCheckout.startExternalCheckout();
  }

  checkout(): void {
    if (this.debounce) return;
    this.debounce = true;
    setTimeout(() => {
      this.debounce = false;
    }, debounceTime);
    this.externalCheckout.checkout();
  }

  continue(): void {
    this.workflow.goToStartPage();
  }
}
