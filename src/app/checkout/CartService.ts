import { service } from "../utils/bridge/marks";
import { StorageListenerList } from "../utils/StorageListenerList";

export interface CartEntry {
  getId(): number;
  getPrice(): number;
  getProductName(): string;
}

/** The customer's cart. */
export class Cart {
  private readonly items: CartEntry[] = [];

  getItems(): readonly CartEntry[] {
    return this.items;
  }

  getItem(id: number): CartEntry {
    const item = this.items.find((entry) => entry.getId() === id);
    if (!item) throw new Error(`The cart has no item ${id}`);
    return item;
  }

  isEmpty(): boolean {
    return this.items.length === 0;
  }

  getTotalQuantity(): number {
    return this.items.length;
  }

  getPrice(): number {
    return this.items.reduce((sum, item) => sum + item.getPrice(), 0);
  }
}

@service()
export class CartService {
  private readonly cart = new Cart();
  readonly cartChangedListeners = new StorageListenerList<Cart>(this.cart);

  getCart(): Cart {
    return this.cart;
  }

  removeItem(_item: CartEntry | number): boolean {
    return false;
  }
}
