import { CartItemWidget } from "./cart-item-widget";

/** A form whose hidden fields describe an item. Its markup says where it is sent. */
export class CartItemForm extends CartItemWidget {
  static {
    nuvel.register(this, "qem.ui.CartItemForm");
  }

  protected override createElement(): HTMLElement {
    return document.createElement("form");
  }

  updateForm(): void {
    const item = this.cartItem;
    if (!item) return;
    this.setField("id", item.getId());
    this.setField("productId", item.getProduct().getId());
    this.setField("quantity", item.getQuantity());
    const values = item.getOptions();
    for (const option of item.getProduct().getOptions().toReversed()) {
      const name = `options[${option.getId()}]`;
      const value = values[option.getId()];
      if (value !== undefined) this.setField(name, value);
      else for (const field of this.findFields(name)) field.remove();
    }
    this.removeClass("loading");
  }

  protected showItem(): void {
    this.updateForm();
  }

  private findFields(name: string): HTMLInputElement[] {
    return [...this.element.querySelectorAll<HTMLInputElement>(`[name="${CSS.escape(name)}"]`)];
  }

  private setField(name: string, value: string | number): void {
    const field = this.findFields(name).find(({ type }) => type === "hidden");
    if (field) field.value = String(value);
    else this.prepend(new nuvel.ui.HiddenField().setName(name).setValue(String(value)));
  }
}
