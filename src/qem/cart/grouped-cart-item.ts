import { IllegalStateError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { sumPrices } from "../core/price";
import type { Product } from "../portfolio/product";
import { ProductTag } from "../records/catalogue";
import type { OptionChoice } from "../records/values";
import type { CartItem } from "./items/cart-item";
import { isThumbnailCartItem } from "./items/kinds";
import { mergePrints } from "./merge-prints";

/** One row of the cart: all prints of one format and paper, or any other item by itself. */
export class GroupedCartItem {
  static {
    register(this, "qem.cart.GroupedCartItem");
  }

  constructor(
    private readonly items: readonly [CartItem, ...CartItem[]],
    /** The options that all items of the row share; all of them when absent. */
    private readonly optionIds?: readonly string[],
  ) {}

  /** The first item stands for the row. */
  getCartItem(): CartItem {
    return this.items[0];
  }

  getCartItemIds(): number[] {
    return this.items.map((item) => item.getId());
  }

  getProduct(): Product {
    return this.getCartItem().getProduct();
  }

  isPhotoProduct(): boolean {
    return this.getProduct().hasTag(ProductTag.PHOTO_PRODUCT);
  }

  getOptions(): OptionChoice {
    const { optionIds } = this;
    const options = Object.entries(this.getCartItem().getOptions());
    return Object.fromEntries(options.filter(([id]) => !optionIds || optionIds.includes(id)));
  }

  getQuantity(): number {
    return this.items.reduce((sum, item) => sum + item.getQuantity(), 0);
  }

  /** Several photos keep their own numbers of prints. */
  setQuantity(quantity: number): void {
    if (this.items.length > 1) {
      throw new IllegalStateError(`${this.items.length} photos can't share the number ${quantity}`);
    }
    this.getCartItem().setQuantity(quantity);
  }

  getPrice(): number {
    return sumPrices(this.getPricedItems().map((item) => item.getPrice()));
  }

  getUnitPrice(): number {
    return this.getPricedItems()[0]!.getUnitPrice();
  }

  /** Prices of prints may depend on their total number. */
  private getPricedItems(): readonly CartItem[] {
    return mergePrints(this.items).map(({ item }) => item);
  }

  getProjectName(): string | null {
    const item = this.getCartItem() as Partial<{ getProjectName(): string | null }>;
    return item.getProjectName?.() ?? null;
  }

  getThumbnailDataUrl(): string | null {
    const item = this.getCartItem();
    return (isThumbnailCartItem(item) && item.getThumbnailDataUrl()) || null;
  }

  hasThumbnailDataUrl(): boolean {
    return this.getThumbnailDataUrl() !== null;
  }
}
