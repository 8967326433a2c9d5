import { createComponent } from "../elements";
import { findListSelector } from "../options/list-selectors";
import {
  type Choice,
  createRadioGroup,
  createSelectBox,
  getOfferedValues,
  priceDifference,
  resolveOptionType,
  tryValue,
} from "../options/option-controls";
import { OptionSelectBox } from "../options/option-select-box";
import { type CartItemProvider, CartItemWidget } from "./cart-item-widget";

type CartItem = qem.cart.CartItem;
type ProductOption = qem.portfolio.ProductOption;

/** A control for each option of an item in which there is a choice. Fires "change" after each rebuild. */
export class CartItemOptions extends CartItemWidget {
  static {
    nuvel.register(this, "qem.ui.CartItemOptions");
  }

  private showDeltaPrices = this.getData("showDeltaPrices", "true") === "true";
  private creation = this.getData("creation", "true") === "true";
  private shownState = "";
  /** The controls that open dialogs. */
  private selectBoxes: OptionSelectBox[] = [];

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.setProvider(nuvel.ui.get<CartItemProvider>(this.getData("provider")));
    if (this.hasData("productId")) {
      qem.portfolio.portfolio.loadProduct(Number(this.getData("productId"))).then(
        (product) => this.isDestroyed() || this.setProduct(product),
        (error) => console.error("Unable to load the product of the options:", error),
      );
    }
  }

  /** Shows a new item of the product. */
  setProduct(product: qem.portfolio.Product): this {
    return this.setCartItem(new qem.cart.CartItem(0, product));
  }

  setShowDeltaPrices(show: boolean): this {
    if (show === this.showDeltaPrices) return this;
    this.showDeltaPrices = show;
    return this.updateOptions();
  }

  /** Whether the item is still to be designed: some options are chosen only later. */
  setCreation(creation: boolean): this {
    if (creation === this.creation) return this;
    this.creation = creation;
    return this.updateOptions();
  }

  /** Shows new prices. A dialog closes with its control, so they wait until the customer has chosen there. */
  updatePrices(): void {
    const dialog = this.selectBoxes.map((box) => box.dialog).find((dialog) => dialog.isOpen());
    if (dialog) dialog.one("popupClose", () => dialog.isBeingDestroyed() || this.updatePrices());
    else this.updateOptions();
  }

  updateOptions(): this {
    const active = document.activeElement as HTMLElement | null;
    const focused = active?.closest<HTMLElement>(".product-option");
    const focusedId = focused && this.element.contains(focused) && focused.dataset["productOption"];
    this.selectBoxes = [];
    const item = this.cartItem;
    if (!item) return this.empty();
    this.shownState = describeState(item);
    const product = item.getProduct();
    const options = product.isExpired(item.getOptions())
      ? product.getOptions()
      : product.getProductSelectionOptions();
    // Whenever the page is laid out while rows are missing, it scrolls up. WebKit does so where rows are built, all
    // browsers where a focus goes or comes.
    const rows = options.flatMap((option) => this.createRow(item, option) ?? []);
    if (focusedId) active?.blur();
    this.empty();
    for (const row of rows) this.append(row);
    rows
      .find((row) => row.getData("productOption") === focusedId)
      ?.element.querySelector<HTMLElement>("select, input:checked, button")
      ?.focus({ preventScroll: true });
    return this.trigger("change");
  }

  protected showItem(): void {
    this.updateOptions();
  }

  /** An item also changes with every edit of its design. */
  protected override handleItemEvent(): void {
    if (this.cartItem && describeState(this.cartItem) !== this.shownState) this.updateOptions();
  }

  private createRow(item: CartItem, option: ProductOption): nuvel.ui.Component | null {
    if (option.isHidden() || (this.creation && option.isHideOnCreation())) return null;
    const values = getOfferedValues(item, option);
    // The only value that is left must be offered when the chosen one is no longer sold.
    const chosen = item.getOptions()[option.getId()];
    if (values.every((value) => value.getId() === chosen)) return null;
    const choices = values.map((value) => ({
      value,
      priceText: this.describeDifference(item, option, value),
    }));
    const control = this.createControl(item, option, choices);
    if (!control) return null;
    const id = String(nuvel.UUID.randomUUID());
    const label = new nuvel.ui.Label().setFor(id).addClass("product-option-label");
    return createComponent("div", `product-option product-option-${option.getId()}`)
      .toggleClass("upselling", option.isUpselling())
      .setData("productOption", option.getId())
      .append(label.setText(option.getName()))
      .append(control.setId(id));
  }

  private createControl(
    item: CartItem,
    option: ProductOption,
    choices: readonly Choice[],
  ): nuvel.ui.Component | null {
    const type = resolveOptionType(option.getType(), choices.length);
    const currentId = item.getOptions()[option.getId()];
    const choose = (valueId: string) => this.choose(item, option, valueId);
    if (type === "COMBOBOX") return createSelectBox(option, choices, currentId, choose);
    if (type === "RADIO") return createRadioGroup(option, choices, currentId, choose);
    if (!findListSelector(type)) return null;
    const box = new OptionSelectBox(item, option);
    this.selectBoxes.push(box);
    return box;
  }

  /** The newer editors' items take their time, and may refuse: the control then shows the old value again. */
  private async choose(item: CartItem, option: ProductOption, valueId: string): Promise<void> {
    try {
      await item.setOptionValue(option, valueId, this.creation);
    } catch (error) {
      if (!this.isDestroyed()) this.updateOptions();
      throw error;
    }
    if (!this.isDestroyed()) this.handleItemEvent();
  }

  private describeDifference(
    item: CartItem,
    option: ProductOption,
    value: qem.portfolio.ProductOptionValue,
  ): string {
    if (!this.showDeltaPrices) return "";
    const price = tryValue(item, option, value, this.creation).getUnitPrice();
    const difference = priceDifference(price, item.getUnitPrice());
    const amount = nuvel.formatter.formatPrice(Math.abs(difference));
    return difference === 0 ? "" : `(${difference > 0 ? "+" : "-"} ${amount})`;
  }
}

/** All of an item that the controls depend on. */
function describeState(item: CartItem): string {
  return JSON.stringify([item.getOptions(), item.getQuantity()]);
}
