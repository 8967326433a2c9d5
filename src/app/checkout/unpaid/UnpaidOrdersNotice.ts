import { Component, inject, type OnInit, signal } from "@angular/core";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { CheckoutService } from "../CheckoutService";
import { type UnpaidOrder, UnpaidOrders } from "./UnpaidOrders";

/** Takes the payments for which the customer has left the thank-you page too early. */
@downgrade()
@Component({
  selector: "unpaid-orders-notice",
  imports: [MessagePipe],
  template: `
    @for (order of orders.list(); track order.id) {
      <div class="page-warning" role="status">
        <p>{{ describe(order) }}</p>
        @if (orders.isUncertain(order.paymentUrl)) {
          <button type="button" class="btn" (click)="ask(order)">
            {{ "app.checkout.retry" | message }}
          </button>
        }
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
    .btn { margin: var(--s2) var(--s2) 0 0; }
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

  protected describe({ id, paymentUrl }: UnpaidOrder): string {
    const text = nuvel.message("app.checkout.unpaidOrder", id);
    const isUncertain = this.orders.isUncertain(paymentUrl);
    return isUncertain ? nuvel.message("app.checkout.order.notPaid", text) : text;
  }

  /** The shop may have heard of the payment since. */
  protected async ask({ id }: UnpaidOrder): Promise<void> {
    await this.orders.load();
    await this.tell(this.orders.list().every((order) => order.id !== id));
  }

  protected async pay(paymentUrl: string): Promise<void> {
    if (this.isPaying()) return;
    this.isPaying.set(true);
    const isPaid = await this.checkout.openDeferredPaymentPopup(paymentUrl).then(
      () => true,
      () => false,
    );
    this.isPaying.set(false);
    await this.tell(isPaid);
  }

  private async tell(isPaid: boolean): Promise<void> {
    const [text, title] = isPaid
      ? ["app.checkout.paymentSuccessfull.info", "app.checkout.paymentSuccessfull.title"]
      : ["app.checkout.finish.deferredPayment.notCompleted"];
    await this.confirms.alert(nuvel.message(text!), title && nuvel.message(title));
  }
}
