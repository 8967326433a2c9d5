import {
  Component,
  type ElementRef,
  effect,
  inject,
  input,
  type OnDestroy,
  signal,
  viewChild,
} from "@angular/core";
import { MessagePipe } from "../shared/pipes/MessagePipe";
import { hasDeliveryLink, isPriceInfoShown } from "../shared/price/listPrice";
import { downgrade } from "../utils/bridge/marks";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { LegalInfo } from "./LegalInfo";

/** The price on a product's page. It follows the item's options and the price list. */
@downgrade()
@Component({
  selector: "cart-item-price-info",
  imports: [LegalInfo, MessagePipe],
  template: `
    @if (showPriceInfo) {
      <div class="priceBox" [class.desktop]="isDesktop">
        <div class="price">
          <span #price id="productPrice" class="priceValue" data-offline="true" aria-live="polite"></span>
          @if (showAsterisk && cartItem()) {
            <span>*</span>
          }
        </div>
        @if (!showDeliveryLink) {
          <div class="details-price-disclaimer secondary">
            {{ "app.products.details.price.disclaimer" | message: "" }}
          </div>
        }
        @if (isDesktop) {
          <legal-info
            priceInfoTextKey="app.products.details.deliveryPriceInfo"
            orderInfoTextKey="app.products.details.deliveryOrderInfo"
            paymentInfoTextKey="app.products.details.paymentInfo"
            [deliveryBreak]="true"
          />
        }
      </div>
    }
  `,
  styles: `
    .priceBox { display: flex; flex-direction: column-reverse; }
    .desktop { flex-direction: column; gap: var(--s1); text-align: right; }
    .price { min-height: 1.25em; font-size: var(--t24); font-weight: 500; line-height: 1.25; }
  `,
})
export class CartItemPriceInfo implements OnDestroy {
  readonly cartItem = input<qem.cart.CartItem | null>(null);

  private readonly vrxApp = inject(VistrelXApp);
  protected readonly showPriceInfo = isPriceInfoShown(this.vrxApp);
  protected readonly showDeliveryLink = hasDeliveryLink(this.vrxApp);
  protected readonly isDesktop = this.vrxApp.device === "desktop";
  protected readonly showAsterisk =
    this.vrxApp.device === "tablet" &&
    nuvel.message("app.products.details.deliveryPriceInfo") !== "";

  private readonly priceElement = viewChild<ElementRef<HTMLElement>>("price");
  private readonly isScriptLoaded = signal(false);
  private widget?: qem.ui.CartItemPrice;

  constructor() {
    qem.portfolio.portfolio.onChanged().add(this.updateView, this);
    qem.loadLateScript().then(
      () => this.isScriptLoaded.set(true),
      // The page around the price offers to try again.
      (error) => console.warn("The price can't be shown:", error),
    );
    effect(() => {
      const element = this.priceElement()?.nativeElement;
      if (!element || !this.isScriptLoaded()) return;
      this.widget ??= new qem.ui.CartItemPrice(element);
      this.widget.setCartItem(this.cartItem());
    });
  }

  ngOnDestroy(): void {
    qem.portfolio.portfolio.onChanged().remove(this.updateView, this);
    this.widget?.destroy();
  }

  private updateView(): void {
    this.widget?.updatePrice();
  }
}
