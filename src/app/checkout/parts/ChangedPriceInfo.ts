import { Component, computed, inject, input } from "@angular/core";
import { CartService } from "../../cart/CartService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** Tells that the server asks for other prices than the cart has shown. */
@downgrade()
@Component({
  selector: "changed-price-info",
  imports: [MessagePipe],
  template: `
    @if (visible()) {
      <div class="page-warning" role="status">
        <p><strong>{{ "app.checkout.changedPrices.title" | message }}</strong></p>
        <p>{{ "app.checkout.changedPrices" | message }}</p>
      </div>
    }
  `,
})
export class ChangedPriceInfo {
  private readonly carts = inject(CartService);
  private readonly isWanted =
    inject(WorkflowService).photosExtensionMode ||
    inject(VistrelXApp).getBrandingValue(["featureToggles", "priceChangeInfo"], true);
  readonly cartItems = input<readonly qem.cart.GroupedCartItem[]>();
  readonly visible = computed(
    () =>
      this.isWanted && Boolean(this.cartItems()?.some((row) => this.carts.hasChangedPrice(row))),
  );
}
