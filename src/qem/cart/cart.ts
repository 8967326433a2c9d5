import { IllegalArgumentError } from "@/nuvel/core/errors";
import { type EventChannel, ObjectEventChannel } from "@/nuvel/core/event-channel";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import { findClass } from "../core/find-class";
import { sumPrices } from "../core/price";
import { portfolio } from "../portfolio/portfolio";
import { Product } from "../portfolio/product";
import { DeliveryPeriod } from "../portfolio/quantity";
import type { CartItemRecord } from "../records/cart";
import type { PaymentRecord, ShippingRecord } from "../records/checkout";
import type { OptionChoice } from "../records/values";
import { CartOptions } from "./cart-options";
import { groupByOptions, groupItems } from "./group-items";
import type { GroupedCartItem } from "./grouped-cart-item";
import { CartItem, prepareItems } from "./items";
import { mergePrints } from "./merge-prints";
import { Payment, Shipping } from "./methods";
import type { AbstractUpload } from "./progress/abstract-upload";

export interface CartRecord {
  readonly items: readonly CartItemRecord[];
  readonly options?: Readonly<Record<string, unknown>> | null;
  readonly couponCodes?: readonly string[] | null;
  /** Servers may name the chosen methods by their ids alone. */
  readonly shipping?: Partial<ShippingRecord> | null;
  readonly payment?: Partial<PaymentRecord> | null;
}

/** What the customer is about to order. */
export class Cart extends NuvelObject {
  static {
    register(this, "qem.cart.Cart");
  }

  private items: readonly CartItem[];
  private nextId = 1;
  private couponCodes: readonly string[];
  private isUpdating = false;
  private sources: ReadonlyMap<number, readonly CartItem[]> = new Map();

  constructor(
    items: readonly CartItem[] = [],
    private readonly options = new CartOptions(),
    couponCodes: readonly string[] = [],
    private shipping: Shipping | null = null,
    private payment: Payment | null = null,
  ) {
    super();
    this.items = [...items];
    this.couponCodes = [...couponCodes];
    for (const item of items) this.adopt(item);
  }

  /** Reads a stored cart, after loading the products and design models that its items need. */
  static async read(record: CartRecord): Promise<Cart> {
    await prepareItems(record.items);
    return Cart.fromObject(record);
  }

  /** `prepareItems` must have been awaited for the items. */
  static fromObject(record: CartRecord): Cart {
    const { items, options, couponCodes, shipping, payment } = record;
    return new Cart(
      items.map(CartItem.fromObject),
      CartOptions.fromObject(options ?? {}),
      couponCodes ?? [],
      shipping ? Shipping.fromObject(shipping as ShippingRecord) : null,
      payment ? Payment.fromObject(payment as PaymentRecord) : null,
    );
  }

  private adopt(item: CartItem): void {
    this.skipIds(item.getId());
    item.onChanged().add(this.change, this);
  }

  /** New items get later ids than this one. */
  skipIds(id: number): void {
    this.nextId = Math.max(this.nextId, id + 1);
  }

  /** The catalogue is only followed while somebody looks: carts that are made for a price go unnoticed. */
  override onChanged(): ListenerList<unknown> {
    return listOf<unknown, Cart, void>(
      this,
      "onChanged",
      function () {
        portfolio.onChanged().add(this.refresh, this);
      },
      function () {
        portfolio.onChanged().remove(this.refresh, this);
      },
    );
  }

  /** Listening to the event by its name keeps the prices as new as `onChanged` does. */
  protected override createEventChannel(): EventChannel {
    const looker = () => {};
    const listeners = this.onChanged();
    return new ObjectEventChannel(this, (type, isUsed) => {
      if (type === "change") listeners[isUsed ? "add" : "remove"](looker);
    });
  }

  /** The items read their prices anew; those who show them hear of it. */
  private refresh(): void {
    this.update(() => {
      for (const item of this.items) item.change();
    });
  }

  onItemAdded(): ListenerList<CartItem> {
    return listOf(this, "onItemAdded");
  }

  onItemRemoved(): ListenerList<CartItem> {
    return listOf(this, "onItemRemoved");
  }

  /** However many items the function adds or removes, the cart changes once. */
  update(changeItems: () => void): void {
    this.isUpdating = true;
    try {
      changeItems();
    } finally {
      this.isUpdating = false;
    }
    this.change();
  }

  override change(): this {
    if (this.isUpdating) return this;
    super.change();
    this.trigger("change");
    return this;
  }

  /** Keeps and returns a copy. One with the same id gives way, as do all when the product can't join them. */
  addItem(item: CartItem): CartItem;
  addItem(product: Product, options?: OptionChoice): CartItem;
  addItem(itemOrProduct: CartItem | Product, options?: OptionChoice): CartItem {
    const item =
      itemOrProduct instanceof Product
        ? this.createItem(itemOrProduct, options)
        : itemOrProduct.clone();
    if (!this.allowsProduct(item.getProduct())) this.clear();
    if (!item.getId()) item.setId(this.nextId);
    if (this.hasCartItem(item.getId())) this.removeItem(item.getId());

    this.items = [...this.items, item];
    this.adopt(item);
    this.onItemAdded().trigger(item);
    this.trigger("add", item);
    this.change();
    return item;
  }

  private createItem(product: Product, options: OptionChoice = {}): CartItem {
    const item = new CartItem(0, product);
    item.setOptions(options);
    return item;
  }

  removeItem(id: number): CartItem {
    const item = this.getItem(id);
    if (!item) throw new IllegalArgumentError(`No cart item with id ${id} found for deletion`);
    this.items = this.items.filter((other) => other !== item);
    this.announceRemoval(item);
    this.change();
    item.onChanged().remove(this.change, this);
    return item;
  }

  private announceRemoval(item: CartItem): void {
    this.onItemRemoved().trigger(item);
    this.trigger("remove", item);
  }

  clear(): void {
    const { items } = this;
    this.items = [];
    for (const item of items) {
      item.onChanged().remove(this.change, this);
      this.announceRemoval(item);
    }
    this.change();
  }

  getItems(): readonly CartItem[] {
    return this.items;
  }

  /** The items whose product has the tag. */
  getTagItems(tag: string): readonly CartItem[] {
    return this.items.filter((item) => item.getProduct().hasTag(tag));
  }

  getItem(id: number): CartItem | undefined {
    return this.items.find((item) => item.getId() === Number(id));
  }

  hasCartItem(id: number): boolean {
    return this.getItem(id) !== undefined;
  }

  isEmpty(): boolean {
    return this.items.length === 0;
  }

  getTotalQuantity(): number {
    return this.items.reduce((sum, item) => sum + item.getQuantity(), 0);
  }

  /** By the catalogue's prices, without fees. Prints are only summed up right in the price cart. */
  getPrice(): number {
    return sumPrices(this.items.map((item) => item.getPrice()));
  }

  /** The order leaves as one parcel, so the slowest item counts. */
  getDeliveryPeriod(): DeliveryPeriod {
    const periods = this.items.map((item) => item.getDeliveryPeriod());
    return new DeliveryPeriod(
      Math.max(0, ...periods.map((period) => period.getMinimum())),
      Math.max(0, ...periods.map((period) => period.getMaximum())),
    );
  }

  /** Those that are not on the server yet, each once. */
  getLocalPictures(): readonly Picture[] {
    const pictures = this.items.flatMap((item) => item.getPictures());
    const local = pictures.filter((picture) => picture.isLocal());
    return [...new Map(local.map((picture) => [picture.getId(), picture])).values()];
  }

  /** One order goes to one laboratory: the products' mix ids say which ones may go together. */
  allowsProduct(product: Product): boolean {
    const mixId = product.getOrderMixId();
    return this.items.every((item) => item.getProduct().getOrderMixId() === mixId);
  }

  async allowsProductId(id: number): Promise<boolean> {
    return this.allowsProduct(await portfolio.loadProduct(id));
  }

  getOptions(): CartOptions {
    return this.options;
  }

  getShipping(): Shipping | null {
    return this.shipping;
  }

  setShipping(shipping: Shipping | null): void {
    this.shipping = shipping;
    this.change();
  }

  getPayment(): Payment | null {
    return this.payment;
  }

  setPayment(payment: Payment | null): void {
    this.payment = payment;
    this.change();
  }

  getCouponCodes(): readonly string[] {
    return this.couponCodes;
  }

  setCouponCode(code: string): void {
    if (!this.couponCodes.includes(code)) this.setCouponCodes([...this.couponCodes, code]);
  }

  removeCouponCode(code: string): void {
    this.setCouponCodes(this.couponCodes.filter((other) => other !== code));
  }

  clearCouponCodes(): void {
    this.setCouponCodes([]);
  }

  private setCouponCodes(codes: readonly string[]): void {
    if (codes.length === this.couponCodes.length) return;
    this.couponCodes = codes;
    this.change();
  }

  /** The items that an item of a price cart stands for; any other item stands for itself. */
  getSourceItems(id: number): readonly CartItem[] {
    return this.sources.get(id) ?? this.items.filter((item) => item.getId() === id);
  }

  /** A light copy, which the server prices and checks. */
  getPriceCart(): Cart {
    const { options, couponCodes, shipping, payment } = this;
    const merged = mergePrints(this.items);
    const items = merged.map(({ item }) => item);
    const priceCart = new Cart(items, options, couponCodes, shipping, payment);
    priceCart.sources = new Map(merged.map(({ item, sources }) => [item.getId(), sources]));
    return priceCart;
  }

  /** The rows in which the cart is shown. */
  getGroupedItems(): GroupedCartItem[] {
    return groupItems(this.items);
  }

  /** Rows of the items with a tag: one for each product and choice of the given options, or of all. */
  getGroupedTagItems(tag: string, optionIds?: readonly string[]): GroupedCartItem[] {
    return groupByOptions(this.getTagItems(tag), optionIds);
  }

  /** Sends everything that the server needs to start the order. */
  upload(): AbstractUpload {
    type UploadClass = new (cart: Cart) => AbstractUpload;
    return new (findClass<UploadClass>("qem.cart.progress.CartUpload"))(this);
  }

  toObject(): CartRecord {
    const { items, options, couponCodes, shipping, payment } = this;
    return {
      items: items.map((item) => item.toObject()),
      options: options.toObject(),
      couponCodes,
      shipping: shipping?.toObject() ?? null,
      payment: payment?.toObject() ?? null,
    };
  }
}
