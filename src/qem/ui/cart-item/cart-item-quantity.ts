import { CartItemWidget } from "./cart-item-widget";

/** Chooses among the quantities in which an item's product is sold. */
export class CartItemQuantity extends CartItemWidget {
  static {
    nuvel.register(this, "qem.ui.CartItemQuantity");
  }

  private readonly fieldName = this.getData("name", "quantity");
  private chooser: nuvel.ui.FormComponent<number | string> | null = null;

  initChooser(): void {
    this.empty();
    this.chooser = null;
    const item = this.cartItem;
    if (!item) return;
    const restriction = item.getProduct().getQuantityRestriction(item.getOptions());
    const chooser = qem.cart.createQuantityChooser(restriction);
    this.chooser = chooser;
    this.showQuantity();
    chooser.setName(this.fieldName);
    chooser.onChanged().add(() => item.setQuantity(Number(chooser.getValue())));
    this.append(chooser);
  }

  protected override getItemEvents(): readonly string[] {
    return ["change", "optionsChanged"];
  }

  /** Other options may be sold in other quantities; any other change keeps the chooser, and its focus. */
  protected override handleItemEvent(event?: { readonly type: string }): void {
    if (event?.type === "optionsChanged") this.initChooser();
    else this.showQuantity();
  }

  protected showItem(): void {
    this.initChooser();
  }

  private showQuantity(): void {
    const { chooser } = this;
    const quantity = this.cartItem?.getQuantity() ?? 1;
    if (Number(chooser?.getValue()) !== quantity) chooser?.setValue(quantity);
  }
}
