/*
 * Shows a price in the layout that `pagelocation` names; an unknown name shows nothing. The list
 * layout reads `listPrice`, the editor layouts read `unitPrice`, and each getter looks at the
 * item's methods to see whether it is of its kind. Both are getters, not stored values, so an item
 * that is changed in place still shows its current price.
 */
import { Component, inject, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { formatPrice } from "../filters/formatPrice";
import { MessagePipe } from "../pipes/MessagePipe";
import { formatListPrice, hasDeliveryLink, isPriceInfoShown } from "./listPrice";

interface ListEntry {
  getPrice(): qem.portfolio.ProductPrice | null;
}

/** The price of a list's entry, or of the cart item in an editor. It follows the item at every check. */
@downgrade()
@Component({
  selector: "price-info",
  imports: [MessagePipe],
  template: `
    @if (showPriceInfo) {
      @switch (pagelocation()) {
        @case ("productList") {
          @if (listPrice; as price) {
            @let isReduced = price.originalPrice !== price.price;
            <div class="prices">
              @if (isReduced) {
                <s class="original">{{ format(price.originalPrice, price.isFixed(), marker) }}</s>
              }
              <span class="highlight" [class.new]="isReduced">
                {{ format(price.price, price.isFixed(), marker) }}
              </span>
            </div>
          }
        }
        @case ("composerDesktop") {
          <div class="price right">{{ unitPrice }}</div>
        }
        @case ("gridPageLayoutEditor") {
          <div class="price right">{{ unitPrice }}</div>
        }
        @case ("composerTablet") {
          <div class="price">{{ unitPrice }}</div>
        }
        @case ("composerPhone") {
          <span>{{ "app.editor.composer.order.button.price" | message: unitPrice }}</span>
        }
      }
    }
  `,
  styles: `
    .prices { display: flex; flex-wrap: wrap; align-items: baseline; column-gap: var(--s2); }
    .original { font-size: var(--t14); }
    .new { color: var(--error); font-weight: 500; }
    .right { text-align: right; }
  `,
})
export class PriceInfo {
  /**
   * A cart item is recognised by having getUnitPrice(); anything else that is set is treated as a
   * list entry.
   */
  readonly item = input<ListEntry | Pick<qem.cart.CartItem, "getUnitPrice"> | null>();
  readonly pagelocation = input("");

  private readonly vrxApp = inject(VistrelXApp);
  /**
   * Read once at creation, as is the marker; later changes in the app are not followed.
   */
  protected readonly showPriceInfo = isPriceInfoShown(this.vrxApp);
  protected readonly marker = hasDeliveryLink(this.vrxApp) ? "*" : "";
  /**
   * Templates reach only members of their component, so the imported function is kept in a field.
   */
  protected readonly format = formatListPrice;

  /**
   * Null for a cart item or no item, which leaves the list layout empty.
   */
  protected get listPrice(): qem.portfolio.ProductPrice | null {
    const item = this.item();
    const price = item && !("getUnitPrice" in item) ? item.getPrice() : null;
    // A category in which nothing is sold has no lowest price.
    return price?.price === Number.POSITIVE_INFINITY ? null : price;
  }

  /**
   * Empty for a list entry or no item; the editor layouts still render their element then, just
   * without a price.
   */
  protected get unitPrice(): string {
    const item = this.item();
    return item && "getUnitPrice" in item ? formatPrice(item.getUnitPrice()) : "";
  }
}
