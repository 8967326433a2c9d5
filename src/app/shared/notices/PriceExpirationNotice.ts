import { Component, Input, inject, type OnDestroy, viewChild } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { MessagePipe } from "../pipes/MessagePipe";
import { PopOver } from "../popover/PopOver";
import { PopOverToggle } from "../popover/PopOverToggle";
import { isPriceInfoShown } from "../price/listPrice";

/** Milliseconds in which the editor lays itself out. */
const delay = 1000;

/** Tells until when the item's price holds: soon after it gets the item, after each change, and on a click. */
@downgrade()
@Component({
  selector: "price-expiration-notice",
  imports: [MessagePipe, PopOver, PopOverToggle],
  template: `
    <pop-over [autoCloseTimeout]="15">
      <pop-over-toggle popOverDirection="up" [disabled]="disabled"><ng-content /></pop-over-toggle>
      <div class="pop-over-content" role="status" (click)="close()">
        {{ "app.products.price.expirationNotice.text" | message: priceExpirationTime }}
      </div>
    </pop-over>
  `,
  styles: `
    .pop-over-content { max-width: 280px; padding: var(--s3); font-size: 0.8em; line-height: 1.5; }
  `,
})
export class PriceExpirationNotice implements OnDestroy {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly isOffered =
    isPriceInfoShown(this.vrxApp) &&
    this.vrxApp.getBrandingValue<boolean>(["featureToggles", "showProductPriceExpiration"], false);
  private readonly toggle = viewChild(PopOverToggle);
  private item: qem.cart.CartItem | null | undefined;
  private timer?: number;

  @Input() set cartItem(item: qem.cart.CartItem | null | undefined) {
    if (item === this.item) return;
    clearTimeout(this.timer);
    this.item?.onChanged().remove(this.show, this);
    this.item = item;
    if (!item) return;
    item.onChanged().add(this.show, this);
    this.timer = window.setTimeout(() => this.show(), delay);
  }

  get disabled(): boolean {
    return !(this.isOffered && this.item?.getPriceExpirationDate());
  }

  get priceExpirationTime(): string {
    const date = this.item?.getPriceExpirationDate();
    const locale = this.vrxApp.locale.replace("_", "-");
    return date?.toLocaleDateString(locale, { hour: "2-digit", minute: "2-digit" }) ?? "";
  }

  close(): void {
    this.toggle()?.closePopOver();
  }

  ngOnDestroy(): void {
    this.cartItem = null;
  }

  private show(): void {
    const toggle = this.toggle();
    if (!toggle) return;
    toggle.closePopOver();
    // The change may have brought an expiry, or taken it away, before the binding follows.
    toggle.disabled = this.disabled;
    toggle.openPopOver();
  }
}
