import { promiseCallbacks } from "@/nuvel/core/async/cancelable-promise";
import { config } from "@/nuvel/core/config";
import { IllegalArgumentError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import { del, get, type OnFailure, type OnSuccess, post, put } from "../core/ajax";
import { Creations } from "../core/creations";
import { paths } from "../core/paths";
import { getCopyId } from "../io/hybrid";
import { portfolio } from "../portfolio/portfolio";
import { Product } from "../portfolio/product";
import type {
  CartItemRecord,
  CartPriceRecord,
  PriceCartItemRecord,
  RejectedCouponRecord,
  ReservationStatusRecord,
} from "../records/cart";
import type { PaymentRecord, ShippingRecord } from "../records/checkout";
import { Cart, type CartRecord } from "./cart";
import type { CartOptions } from "./cart-options";
import { CartItem, CompositionCartItem, isThumbnailCartItem, prepareItems } from "./items";
import { findProduct } from "./items/cart-item";
import { Payment, Shipping } from "./methods";
import { CartItemPrice, CartPrice, RejectedCoupon } from "./prices";

/** How far the server is with fetching the pictures of an order. */
export class ReservationStatus {
  static {
    register(this, "qem.cart.ReservationStatus");
  }

  constructor(private readonly record: ReservationStatusRecord) {}

  isError(): boolean {
    return this.record.error;
  }

  getPending(): number {
    return this.record.pending;
  }
}

/** The cart on the server, and the server's prices for those on the device. */
export class CartService {
  static {
    register(this, "qem.cart.CartService");
  }

  private uploadedItemIds: readonly number[] = [];
  private readonly creations = new Creations();

  /** The server's ids of what this window has added since it emptied the cart. An order is started with them. */
  getUploadedItemIds(): readonly number[] {
    return this.uploadedItemIds;
  }

  /** Whether the server's cart holds these and nothing else. It may list them as it likes. */
  async hasOnlyUploadedItems(): Promise<boolean> {
    const { items } = await get<CartRecord>(paths.cart.cart);
    const found = new Set(items.map(({ id }) => id));
    const { uploadedItemIds } = this;
    return items.length === uploadedItemIds.length && uploadedItemIds.every((id) => found.has(id));
  }

  /** Loads the cart of an order that was finished. */
  loadOrderedCart(
    id: number | string,
    onSuccess?: OnSuccess<Cart>,
    onFailure?: OnFailure,
  ): Promise<Cart> {
    const load = async () => {
      const record = await get<CartRecord | null>(paths.checkout.orderedCart(id));
      if (!record) throw new IllegalArgumentError(`Ordered cart with ID ${id} not found`);
      return Cart.read(record);
    };
    return promiseCallbacks(load(), onSuccess, onFailure);
  }

  async loadCart(): Promise<Cart> {
    const record = await get<CartRecord>(paths.cart.cart);
    return Cart.read({ ...record, items: await findOffered(record.items) });
  }

  async loadCartItem(id: number): Promise<CartItem> {
    return readItem(await get<CartItemRecord>(paths.cart.item(id)));
  }

  /** Looks through the whole cart: a server in trouble may say of any item that it isn't there. */
  async hasCartItem(id: number): Promise<boolean> {
    const { items } = await get<CartRecord>(paths.cart.cart);
    return items.some((item) => Number(item.id) === id);
  }

  /** Adds a copy of the item, whatever its id. */
  addCartItem(
    item: CartItem,
    onSuccess?: OnSuccess<CartItem>,
    onFailure?: OnFailure,
  ): Promise<CartItem> {
    const add = async (added: CartItem) => {
      if (isThumbnailCartItem(added) && !added.getThumbnailDataUrl()) {
        await added.updateThumbnail().catch((error) => {
          console.warn("An item goes into the cart without its preview image:", error);
        });
      }
      const timeout = config.getInt("qem.checkout.xhrTimeout", 0);
      const record = await this.creations.create<CartItemRecord>(item, {
        create: (once) => post(paths.cart.add, added, { timeout, once }),
        update: ({ id }) => put(paths.cart.item(id), added),
      });
      this.uploadedItemIds = [...this.uploadedItemIds, record.id];
      return readItem(record);
    };
    const copy = isDesigned(item) ? copyDesign(item) : null;
    // Otherwise the copy would follow the design, which it shares with the item, for good.
    const adding = copy ? add(copy).finally(() => copy.destroy()) : add(item);
    return promiseCallbacks(adding, onSuccess, onFailure);
  }

  /** Replaces an item that the server has. */
  async updateCartItem(item: CartItem): Promise<CartItem> {
    return readItem(await put<CartItemRecord>(paths.cart.item(item.getId()), item));
  }

  async clearCart(): Promise<void> {
    await del(paths.cart.cart);
    this.uploadedItemIds = [];
    this.creations.forget();
  }

  /** Has the server design a new item, for a product or for an item with chosen options. */
  createCompositionCartItem(
    source: Product | CartItem | number,
    onSuccess?: OnSuccess<CompositionCartItem>,
    onFailure?: OnFailure,
  ): Promise<CompositionCartItem> {
    if (onSuccess || onFailure) warnOfCallbacks("createCompositionCartItem");
    const create = async () => {
      const record =
        source instanceof CartItem
          ? await post<CartItemRecord>(paths.cart.create, source)
          : await createForProduct(source);
      await prepareItems([record]);
      const item = CompositionCartItem.fromObject(record);
      await item.loadComposition();
      return item;
    };
    return promiseCallbacks(create(), onSuccess, onFailure);
  }

  loadProductTagCartItems(
    tag: string,
    onSuccess: OnSuccess<readonly CartItem[]>,
    onFailure?: OnFailure,
  ): void {
    get<readonly CartItemRecord[]>(paths.cart.tagItems(tag))
      .then(findOffered)
      .then(readItems)
      .done(onSuccess, onFailure);
  }

  setProductTagCartItems(
    tag: string,
    items: readonly CartItem[],
    onSuccess?: OnSuccess<readonly CartItem[]>,
    onFailure?: OnFailure,
  ): void {
    put<readonly CartItemRecord[]>(paths.cart.tagItems(tag), items)
      .then(readItems)
      .done(onSuccess as OnSuccess<unknown>, onFailure);
  }

  /** An id stands for an item in the server's cart. */
  loadCartItemPrice(
    itemOrId: CartItem | number,
    onSuccess?: OnSuccess<CartItemPrice>,
    onFailure?: OnFailure,
  ): Promise<CartItemPrice> {
    if (onSuccess || onFailure) warnOfCallbacks("loadCartItemPrice");
    const map = CartItemPrice.fromObject;
    const price =
      itemOrId instanceof CartItem
        ? post(paths.cart.priceOfItem, itemOrId.getPriceCartItem(), { map })
        : get(paths.cart.itemPrice(itemOrId), { map });
    return promiseCallbacks(price, onSuccess, onFailure);
  }

  /** With the items' prices by the rows in which the cart is shown. */
  loadCartPrice(priceCart: Cart): Promise<CartPrice> {
    const rows = priceCart.getGroupedItems().map((row) => row.getCartItemIds());
    const map = (record: CartPriceRecord) => CartPrice.fromObject(record, rows);
    return post(paths.cart.price, priceCart, { map });
  }

  /** The items that can no longer be ordered. */
  async validateCartItems(priceCart: Cart): Promise<readonly CartItem[]> {
    const records = await post<readonly PriceCartItemRecord[]>(paths.cart.validate, priceCart);
    return records.flatMap(({ id }) => priceCart.getSourceItems(Number(id)));
  }

  /** Has the server keep its pictures for the order, and fetch those that lie in other stores. */
  async reservePictures(pictures: readonly Picture[]): Promise<void> {
    const ids = pictures.filter((picture) => !picture.isLocal()).map(getCopyId);
    if (ids.length > 0) await post(paths.cart.reservePictures, [...new Set(ids)]);
  }

  loadReservationStatus(): Promise<ReservationStatus> {
    return get(paths.cart.reservationStatus, {
      map: (record: ReservationStatusRecord) => new ReservationStatus(record),
    });
  }

  loadShippings(priceCart: Cart): Promise<readonly Shipping[]> {
    return post(paths.checkout.shippings, priceCart, {
      map: (records: readonly ShippingRecord[]) => records.map(Shipping.fromObject),
    });
  }

  loadPayments(priceCart: Cart): Promise<readonly Payment[]> {
    return post(paths.checkout.payments, priceCart, {
      map: (records: readonly PaymentRecord[]) => records.map(Payment.fromObject),
    });
  }

  async setShipping(shipping: Shipping): Promise<void> {
    await post(paths.cart.shipping, shipping);
  }

  async setPayment(payment: Payment): Promise<void> {
    await post(paths.cart.payment, payment);
  }

  async setCartOptions(options: CartOptions): Promise<void> {
    await post(paths.cart.options, options);
  }

  /** Resolves with the server's reasons for refusing the code; without any it is accepted. */
  addCouponCode(couponCode: string): Promise<readonly RejectedCoupon[]> {
    return post(
      paths.cart.coupons,
      { couponCode },
      {
        map: (records: readonly RejectedCouponRecord[]) => records.map(RejectedCoupon.fromObject),
      },
    );
  }
}

function warnOfCallbacks(operation: string): void {
  console.error(`Deprecation warning! Please convert call to ${operation} to Promise API`);
}

async function createForProduct(source: Product | number): Promise<CartItemRecord> {
  const product = source instanceof Product ? source : await portfolio.loadProduct(source);
  return post(paths.cart.createForProduct(product.getId()));
}

function isDesigned(item: CartItem): item is CompositionCartItem {
  return item instanceof CompositionCartItem && item.hasComposition();
}

/** Thumbnail and project name belong to the item on the device. */
function copyDesign(item: CompositionCartItem): CompositionCartItem {
  return new CompositionCartItem(
    0,
    item.getProduct(),
    item.getQuantity(),
    item.getOptions(),
    item.getComposition(),
    item.getCompositionMetaInfo(),
    item.getStorageProject(),
  );
}

/** Without the products that the shop has withdrawn: one of them must not hide all other items. */
async function findOffered(records: readonly CartItemRecord[]): Promise<readonly CartItemRecord[]> {
  await portfolio.loadProductList(records.map(({ productId }) => Number(productId)));
  return records.filter((record) => {
    try {
      return findProduct(record);
    } catch (error) {
      console.warn(`The cart's item ${record.id} is left out:`, error);
      return false;
    }
  });
}

async function readItems(records: readonly CartItemRecord[]): Promise<readonly CartItem[]> {
  await prepareItems(records);
  return records.map(CartItem.fromObject);
}

async function readItem(record: CartItemRecord): Promise<CartItem> {
  const [item] = await readItems([record]);
  return item!;
}

export const cartService = new CartService();
