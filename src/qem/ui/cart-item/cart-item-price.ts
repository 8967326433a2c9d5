import { createComponent, endLoading } from "../elements";
import { CartItemWidget } from "./cart-item-widget";

const FROM_KEY = "app.products.price.from.text";

/** The price of an item, as the server asks it or, offline, as the catalogue gives it. */
export class CartItemPrice extends CartItemWidget {
  static {
    nuvel.register(this, "qem.ui.CartItemPrice");
  }

  private unitPrice = false;
  private offline = this.getData("offline") === "true";
  /** Counts the updates: the server's answer to an earlier one is dropped. */
  private updates = 0;

  isUnitPrice(): boolean {
    return this.unitPrice;
  }

  setUnitPrice(unitPrice: boolean): this {
    if (unitPrice === this.unitPrice) return this;
    this.unitPrice = unitPrice;
    return this.updatePrice();
  }

  isOffline(): boolean {
    return this.offline;
  }

  setOffline(offline: boolean): this {
    if (offline === this.offline) return this;
    this.offline = offline;
    return this.updatePrice();
  }

  updatePrice(): this {
    const item = this.cartItem;
    const update = ++this.updates;
    if (!item) return this.empty();
    if (this.offline) return this.setText(this.describeLocalPrice(item));
    qem.cart.cartService.loadCartItemPrice(item).then(
      (price) => !this.isDestroyed() && update === this.updates && this.setCartItemPrice(price),
      (error) => console.warn("Unable to load the price of the cart item:", error),
    );
    return this;
  }

  setCartItemPrice(price: qem.cart.CartItemPrice): this {
    endLoading(this);
    if (this.offline) return this;
    const markup = (amount: number) => nuvel.formatter.formatPrice(amount, true);
    if (this.unitPrice) {
      return this.setHTML(markup(price.getUnitPrice() ?? this.cartItem?.getUnitPrice() ?? 0));
    }
    const original = price.getOriginalPrice();
    if (!price.isPromotion() || !original) return this.setHTML(markup(price.getPrice()));
    const percent = nuvel.formatter.formatNumber(Math.round(price.getReductionInPercent()));
    const reduction = nuvel.message("qem.ui.cartItemPrice.reductionInPercent", percent);
    this.empty().element.append(
      createComponent("span", "reduction-percent", reduction).element,
      " ",
      createComponent("span", "promotion").setHTML(markup(price.getPrice())).element,
      " ",
      createComponent("span", "original").setHTML(markup(original)).element,
    );
    return this;
  }

  /** The number of pages or pieces is chosen only in the editor, so the price may still rise. */
  isCartItemWithFromPriceOnDetailPage(): boolean {
    const item = this.cartItem;
    return ["pagecount", "itemCount"].some((id) => {
      const option = item?.hasOption(id) ? item.getProduct().getOption(id) : undefined;
      return option?.isHidden() && option.getValues().length > 1;
    });
  }

  protected showItem(): void {
    this.updatePrice();
  }

  private describeLocalPrice(item: qem.cart.CartItem): string {
    const text = nuvel.formatter.formatPrice(
      this.unitPrice ? item.getUnitPrice() : item.getPrice(),
    );
    if (!this.isCartItemWithFromPriceOnDetailPage()) return text;
    if (nuvel.isMessagePresent(FROM_KEY)) return nuvel.message(FROM_KEY, text);
    console.log(`message key '${FROM_KEY}' is not found, falling back to plain price`);
    return text;
  }
}
