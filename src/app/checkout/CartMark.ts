/**
 * Something that is true of the cart as it stands, such as "it has been uploaded". Once items are added, removed
 * or changed in number it holds no longer, so no entry of the browser's history can apply it to another cart.
 */
export class CartMark {
  private marked?: { readonly items: readonly qem.cart.CartItem[]; readonly quantities: string };

  constructor(private readonly cart: qem.cart.Cart) {}

  set(): void {
    this.marked = { items: this.cart.getItems(), quantities: this.getQuantities() };
  }

  clear(): void {
    this.marked = undefined;
  }

  /** The cart makes a new list whenever an item comes or goes. */
  holds(): boolean {
    const { marked } = this;
    return marked?.items === this.cart.getItems() && marked.quantities === this.getQuantities();
  }

  /** Returns whether it held, and uses it up. */
  take(): boolean {
    const held = this.holds();
    this.clear();
    return held;
  }

  private getQuantities(): string {
    return String(this.cart.getItems().map((item) => item.getQuantity()));
  }
}
