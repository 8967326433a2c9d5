import { unsavedWork } from "../services/unsavedWork";
import { inject, service } from "../utils/bridge/marks";
import { StorageListenerList } from "../utils/StorageListenerList";
import type { VistrelXApp } from "../vrx/VistrelXApp";
import type { UploadService } from "./upload/UploadService";

/** What has a price and a quantity on the cart's page: a row, or an item by itself. */
type Line = qem.cart.GroupedCartItem | qem.cart.CartItem;

const idOf = (line: Line) =>
  (line instanceof qem.cart.GroupedCartItem ? line.getCartItem() : line).getId();

const cents = (amount: number) => Math.round(amount * 100);

/** A server may spell a code in another way than the customer. */
const isCoupon = (coupon: qem.cart.RejectedCoupon, code: string) =>
  coupon.getCouponCode().trim().toUpperCase() === code.trim().toUpperCase();

/** Holds the application's one cart. In the web edition that stays empty: items go to the server at once. */
@service()
@inject("UploadService", "vrxApp")
export class CartService {
  private readonly cart = new qem.cart.Cart();
  readonly cartChangedListeners = new StorageListenerList<qem.cart.Cart>(this.cart);
  readonly useOnlinecart: boolean;
  /** The server's latest price; while there is none, the catalogue's prices are shown. */
  cartPrice?: qem.cart.CartPrice;
  /** As it was before: 0 for an item that is new in the cart. */
  lastAddedItemId?: number;

  constructor(
    private readonly uploads: Pick<UploadService, "startUploadWithInfo">,
    vrxApp: Pick<VistrelXApp, "platform">,
  ) {
    this.useOnlinecart = vrxApp.platform === "lumora";
    this.cart.onChanged().add(this.announce, this);
    unsavedWork.keep({ place: "application", isUnsaved: () => !this.cart.isEmpty() });
  }

  getCart(): qem.cart.Cart {
    return this.cart;
  }

  getCartProducts(): qem.cart.GroupedCartItem[] {
    return this.cart.getGroupedItems();
  }

  /** The device's cart keeps a copy, which is returned: callers go on with that one. */
  async addItem<Item extends qem.cart.CartItem>(item: Item): Promise<Item> {
    this.lastAddedItemId = item.getId();
    const allowed = item.getProduct().getQuantityRestriction(item.getOptions());
    // New items are one piece, but some products are sold from several on.
    item.setQuantity(allowed.raise(item.getQuantity()));
    await this.reserveCartItemPictures([item]);
    const added = this.useOnlinecart ? await this.addOnServer(item) : this.cart.addItem(item);
    for (const row of added.replaces) {
      // The customer may have deleted or ordered it meanwhile.
      if (this.cart.getItem(row.getId()) === row) this.removeItem(row);
    }
    added.replaces = [];
    return added as Item;
  }

  private async addOnServer(item: qem.cart.CartItem): Promise<qem.cart.CartItem> {
    const id = item.getId();
    if (id !== 0 && !(await qem.cart.cartService.hasCartItem(id))) item.setId(0);
    await this.uploads.startUploadWithInfo(item);
    return item;
  }

  /** When it may not, adding it empties the cart first. */
  async allowedToAdd(product: qem.portfolio.Product | number): Promise<boolean> {
    return product instanceof qem.portfolio.Product
      ? this.cart.allowsProduct(product)
      : this.cart.allowsProductId(product);
  }

  reserveCartItemPictures(items: readonly qem.cart.CartItem[]): Promise<void> {
    return qem.cart.cartService.reservePictures(items.flatMap((item) => item.getPictures()));
  }

  updateItemQuantity(line: Line | number, quantity: number): void {
    (typeof line === "number" ? this.cart.getItem(line) : line)?.setQuantity(quantity);
  }

  removeItem(line: Line | number): boolean {
    const ids = getItemIds(line);
    if (!ids) return false;
    for (const id of ids) this.cart.removeItem(id);
    this.announce();
    return true;
  }

  /** At the end of an order: what was ordered goes, in the number that was ordered. By default that is everything. */
  clearCart(ordered?: ReadonlyMap<qem.cart.CartItem, number>): void {
    if (ordered) this.cart.update(() => this.takeOut(ordered));
    else this.cart.clear();
    if (this.cart.isEmpty()) this.cart.clearCouponCodes();
    this.announce();
    this.removeCartPrice();
  }

  private takeOut(ordered: ReadonlyMap<qem.cart.CartItem, number>): void {
    for (const item of this.cart.getItems()) {
      const left = item.getQuantity() - (ordered.get(item) ?? 0);
      if (left > 0) item.setQuantity(left);
      else this.cart.removeItem(item.getId());
    }
  }

  /** Removes what can no longer be ordered, and returns whether everything has stayed as it was. */
  async validateCartItems(): Promise<boolean> {
    const refused = await qem.cart.cartService.validateCartItems(this.cart.getPriceCart());
    if (refused.length === 0) return true;
    // The offer may have changed since the page was opened.
    await qem.portfolio.portfolio.reload();
    for (const item of refused) {
      if (item.followCatalogue()) continue;
      // The customer may have deleted it while the server was asked.
      if (this.cart.hasCartItem(item.getId())) this.removeItem(item.getId());
    }
    this.cart.change();
    return false;
  }

  async loadOnlinePrices(): Promise<qem.cart.CartPrice> {
    const price = await this.loadPrice();
    this.dropRejectedCoupons(price);
    this.cartPrice = price;
    return price;
  }

  /** A coupon that has run out would fail the upload at its very end. */
  private dropRejectedCoupons(price: qem.cart.CartPrice): void {
    const rejected = price.getRejectedCoupons();
    for (const code of this.cart.getCouponCodes()) {
      if (rejected.some((coupon) => isCoupon(coupon, code))) this.cart.removeCouponCode(code);
    }
  }

  removeCartPrice(): void {
    this.cartPrice = undefined;
  }

  /** Returns the price with the coupon. A code that couldn't be checked stays, and is checked with the next price. */
  async setCoupon(code: string): Promise<qem.cart.CartPrice> {
    this.cart.setCouponCode(code);
    const price = await this.loadPrice();
    this.dropRejectedCoupons(price);
    const rejected = price.getRejectedCoupons().find((coupon) => isCoupon(coupon, code));
    if (rejected) throw new qem.cart.CouponRejectedError(rejected.getMessage());
    return price;
  }

  /** By the catalogue's prices and without fees. */
  getCartTotalPrice(): string {
    return nuvel.formatter.formatPrice(this.cart.getPriceCart().getPrice());
  }

  /** Nothing where the server gives one piece no price of its own. */
  getCartItemUnitPrice(line: Line): string | undefined {
    const unitPrice = this.getPriced(line).getUnitPrice();
    return unitPrice === null ? undefined : nuvel.formatter.formatPrice(unitPrice ?? 0);
  }

  getCartItemQuantityPrice(line: Line): string {
    return nuvel.formatter.formatPrice(this.getPriced(line).getPrice());
  }

  /** Whether the server asks for something else than the catalogue has shown. */
  hasChangedPrice(row: qem.cart.GroupedCartItem): boolean {
    const online = this.cartPrice?.getItemPrice(idOf(row));
    if (!online) return false;
    const unitPrice = online.getUnitPrice() ?? row.getUnitPrice();
    return (
      cents(online.getPrice()) !== cents(row.getPrice()) ||
      cents(unitPrice) !== cents(row.getUnitPrice())
    );
  }

  private getPriced(line: Line): Line | qem.cart.CartItemPrice {
    return this.cartPrice?.getItemPrice(idOf(line)) ?? line;
  }

  private loadPrice(): Promise<qem.cart.CartPrice> {
    return qem.cart.cartService.loadCartPrice(this.cart.getPriceCart());
  }

  private announce(): void {
    this.cartChangedListeners.trigger(this.cart);
  }
}

/** Older templates may pass anything. */
function getItemIds(line: unknown): readonly number[] | undefined {
  if (line instanceof qem.cart.GroupedCartItem) {
    return line.isPhotoProduct() ? line.getCartItemIds() : [idOf(line)];
  }
  if (line instanceof qem.cart.CartItem) return [line.getId()];
  return typeof line === "number" ? [line] : undefined;
}
