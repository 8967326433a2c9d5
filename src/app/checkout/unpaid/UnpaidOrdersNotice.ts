import { Component, inject, type OnInit, signal } from "@angular/core";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { CheckoutService } from "../CheckoutService";
import { UnpaidOrders } from "./UnpaidOrders";

/** Takes the payments for which the customer has left the thank-you page too early. */
@downgrade()
@Component({
  selector: "unpaid-orders-notice",
  imports: [MessagePipe],
  template: `
    @for (order of orders.list(); track order.id) {
      <div class="page-warning" role="status">
        <p>{{ "app.checkout.unpaidOrder" | message: order.id }}</p>
        <button
          type="button"
          class="btn quiet"
          [attr.aria-disabled]="isPaying()"
          (click)="pay(order.paymentUrl)"
        >
          {{ "app.checkout.finish.deferredPayment.button" | message }}
        </button>
      </div>
    }
  `,
  styles: `
    .btn { margin-top: var(--s2); }
  `,
})
export class UnpaidOrdersNotice implements OnInit {
  private readonly checkout = inject(CheckoutService);
  private readonly confirms = inject(ConfirmService);
  protected readonly orders = inject(UnpaidOrders);
  protected readonly isPaying = signal(false);

  ngOnInit(): void {
    this.orders.load();
  }

  protected async pay(paymentUrl: string): Promise<void> {
    if (this.isPaying()) return;
    this.isPaying.set(true);
    const isPaid = await this.checkout.openDeferredPaymentPopup(paymentUrl).then(
      () => true,
      () => false,
    );
    this.isPaying.set(false);
    const [text, title] = isPaid
      ? ["app.checkout.paymentSuccessfull.info", "app.checkout.paymentSuccessfull.title"]
      : ["app.checkout.finish.deferredPayment.notCompleted"];
    await this.confirms.alert(nuvel.message(text!), title && nuvel.message(title));
  }
}
