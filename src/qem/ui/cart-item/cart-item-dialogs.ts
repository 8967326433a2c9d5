import { createComponent } from "../elements";
import { CartItemOptions } from "./cart-item-options";
import { CartItemPrice } from "./cart-item-price";

type CartItem = qem.cart.CartItem;
type Product = qem.portfolio.Product;
type OnOk = (item: CartItem) => unknown;

/** Edits a temporary item, so that cancelling leaves the dialog's own as it was. */
abstract class CartItemDialog extends nuvel.ui.Dialog {
  protected readonly options = new CartItemOptions();
  private cartItem: CartItem | null = null;
  private okCallback?: OnOk | null;
  private cancelCallback?: (() => unknown) | null;

  constructor(titleKey: string, source?: HTMLElement | string | null) {
    super(source);
    this.setClosable(true).setModal(true).setTitle(nuvel.message(titleKey));
    this.addButton(nuvel.message("nuvel.ui.button.ok")).onTrigger().add(this.handleOkClick, this);
    const cancel = this.addButton(nuvel.message("nuvel.ui.button.cancel"));
    cancel.onTrigger().add(this.handleCancelClick, this);
  }

  /** Fills the dialog with a temporary item for the given one. */
  protected abstract edit(item: CartItem): void;

  /** The item that the customer has confirmed. */
  protected abstract apply(item: CartItem, edited: CartItem): Promise<CartItem>;

  getCartItem(): CartItem | null {
    return this.cartItem;
  }

  setCartItem(item: CartItem | null): this {
    this.cartItem = item;
    return this;
  }

  override open(okCallback?: OnOk | null, cancelCallback?: (() => unknown) | null): this {
    if (!this.cartItem) throw new nuvel.IllegalStateError("No cart item set");
    this.okCallback = okCallback ?? this.okCallback;
    this.cancelCallback = cancelCallback ?? this.cancelCallback;
    this.edit(this.cartItem);
    return super.open();
  }

  override async handleOkClick(): Promise<void> {
    const { cartItem, okCallback } = this;
    const edited = this.options.getCartItem();
    this.close();
    if (!cartItem || !edited) return;
    const result = await this.apply(cartItem, edited);
    okCallback?.(result);
  }

  override handleCancelClick(): void {
    const { cancelCallback } = this;
    this.close();
    cancelCallback?.();
  }
}

/** Changes the options of an existing item. With the class "upselling" it shows only those that offer more. */
export class OptionsDialog extends CartItemDialog {
  static {
    nuvel.register(this, "qem.ui.OptionsDialog");
  }

  constructor(source?: HTMLElement | string | null) {
    super("qem.ui.optionsDialog.title", source);
    this.append(this.options.setCreation(false));
  }

  protected edit(item: CartItem): void {
    this.options.setCartItem(item.getPriceCartItem().clone());
  }

  protected async apply(item: CartItem, edited: CartItem): Promise<CartItem> {
    await item.setOptions(edited.getOptions());
    return item;
  }
}

/** Chooses another product for an item. The OK callback gets a bare item of that product, and moves the design. */
export class ConversionDialog extends CartItemDialog {
  static {
    nuvel.register(this, "qem.ui.ConversionDialog");
  }

  private readonly productBox = new nuvel.ui.SelectBox();
  private readonly price = new CartItemPrice();
  private products: readonly Product[] = [];

  constructor(source?: HTMLElement | string | null) {
    super("qem.ui.conversionDialog.title", source);
    const loading = nuvel.message("qem.ui.conversionDialog.loading");
    this.append(createComponent("div", "loading-text", loading))
      .append(createSection("product", this.productBox))
      .append(createComponent("section", "options").append(this.options))
      .append(createSection("price", this.price));
    this.setOfflinePrice(this.getData("offlinePrice") === "true");
    this.price.setProvider(this.options);
    this.productBox.onChange().add(this.handleProductChange, this);
  }

  setOfflinePrice(offline: boolean): this {
    this.price.setOffline(offline);
    return this;
  }

  protected edit(item: CartItem): void {
    const product = item.getProduct();
    this.addClass("loading");
    this.options.setCartItem(new qem.cart.CartItem(0, product, 1, item.getOptions()));
    loadConversionTargets(product)
      .catch((error) => {
        console.error("Unable to load the conversion targets:", error);
        return [];
      })
      .then((targets) => {
        const isCurrent = !this.isDestroyed() && item === this.getCartItem();
        if (isCurrent) this.showProducts([product, ...targets]);
      });
  }

  protected async apply(_item: CartItem, edited: CartItem): Promise<CartItem> {
    return edited;
  }

  private showProducts(products: readonly Product[]): void {
    this.products = products;
    this.productBox.empty();
    for (const product of products) {
      this.productBox.addOption(String(product.getId()), product.getName());
    }
    this.removeClass("loading").resize();
  }

  /** The other product keeps those choices that it has too. */
  private handleProductChange(id: string): void {
    const product = this.products.find((other) => String(other.getId()) === id);
    if (!product) return;
    const item = new qem.cart.CartItem(0, product);
    const chosen = Object.entries(this.options.getCartItem()?.getOptions() ?? {});
    for (const [option, value] of chosen) {
      if (item.isValidOptionValue(option, value)) item.setOptionValue(option, value);
    }
    this.options.setCartItem(item);
  }
}

/** The catalogue lists them by their ids. */
async function loadConversionTargets(product: Product): Promise<readonly Product[]> {
  const targets = product.getConversionTargets();
  const ids = Array.isArray(targets) ? targets.map(Number) : [];
  const products = await qem.portfolio.portfolio.loadProductList(ids);
  return ids.flatMap((id) => products[id] ?? []);
}

function createSection(name: string, control: nuvel.ui.Component): nuvel.ui.Component {
  const id = `${name}-${nuvel.UUID.randomUUID()}`;
  const text = nuvel.message(`qem.ui.conversionDialog.${name}`);
  return createComponent("section", name)
    .append(new nuvel.ui.Label().setFor(id).setText(text))
    .append(control.setId(id));
}
