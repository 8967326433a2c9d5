/** A component that has a cart item, and fires "change" when that is another one or has changed. */
export interface CartItemProvider extends nuvel.ui.Component {
  getCartItem(): qem.cart.CartItem | null;
}

/** A component that shows one cart item and follows it, until it is given another. */
export abstract class CartItemWidget extends nuvel.ui.Component {
  protected cartItem: qem.cart.CartItem | null = null;
  private provider: CartItemProvider | null = null;

  /** Shows the item, or that there is none. */
  protected abstract showItem(): void;

  /** The events of the item that concern the widget. */
  protected getItemEvents(): readonly string[] {
    return ["change"];
  }

  protected handleItemEvent(): void {
    this.showItem();
  }

  getCartItem(): qem.cart.CartItem | null {
    return this.cartItem;
  }

  setCartItem(item: qem.cart.CartItem | null | undefined): this {
    if ((item ?? null) === this.cartItem) return this;
    this.follow(item ?? null);
    this.showItem();
    return this;
  }

  setProvider(provider: CartItemProvider | null): this {
    if (provider === this.provider) return this;
    this.provider?.off("change", this.takeProvidedItem, this);
    this.provider = provider;
    provider?.on("change", this.takeProvidedItem, this);
    this.takeProvidedItem();
    return this;
  }

  override destroy(): void {
    this.follow(null);
    if (!this.provider?.isDestroyed()) this.provider?.off("change", this.takeProvidedItem, this);
    super.destroy();
  }

  private takeProvidedItem(): void {
    this.setCartItem(this.provider?.getCartItem());
  }

  private follow(item: qem.cart.CartItem | null): void {
    for (const event of this.getItemEvents()) {
      if (!this.cartItem?.isDestroyed()) this.cartItem?.off(event, this.handleItemEvent, this);
      item?.on(event, this.handleItemEvent, this);
    }
    this.cartItem = item;
  }
}
