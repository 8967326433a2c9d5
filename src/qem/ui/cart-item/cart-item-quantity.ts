import { CartItemWidget } from "./cart-item-widget";

/** Chooses among the quantities in which an item's product is sold. */
export class CartItemQuantity extends CartItemWidget {
  static {
    nuvel.register(this, "qem.ui.CartItemQuantity");
  }

  private readonly fieldName = this.getData("name", "quantity");
  private chooser: nuvel.ui.Spinner | nuvel.ui.SelectBox | null = null;

  initChooser(): void {
    this.empty();
    this.chooser = null;
    const item = this.cartItem;
    if (!item) return;
    const chooser = createChooser(item.getProduct().getQuantityRestriction(item.getOptions()));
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
    if (Number(chooser?.getValue()) === quantity) return;
    if (chooser instanceof nuvel.ui.Spinner) chooser.setValue(quantity);
    else chooser?.setValue(String(quantity));
  }
}

function createChooser(restriction: qem.portfolio.QuantityRestriction) {
  const type = restriction.getType();
  switch (type) {
    case "NONE":
      return new nuvel.ui.Spinner().setMin(1);
    case "STEP":
      return new nuvel.ui.Spinner()
        .setMin(restriction.getMinimum())
        .setMax(restriction.getMaximum())
        .setStep(restriction.getStepSize());
    case "FIXED_VALUES": {
      const box = new nuvel.ui.SelectBox();
      for (const value of restriction.getAllowedValues()) box.addOption(`${value}`, `${value}`);
      return box;
    }
    default:
      throw new TypeError(`Unsupported quantity restriction type: ${type}`);
  }
}
