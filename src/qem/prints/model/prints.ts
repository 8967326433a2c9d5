import type { CartItemRecord } from "../../records/cart";
import { countProblems, type ProblemsCountInfo } from "../validation/problems";
import type { PrintChangedIdEvent } from "./events";
import { Format } from "./format";
import { Print } from "./print";
import { getPrice, type PrintsContainer } from "./prints-container";
import { PrintsUpload } from "./progress";

type CartItem = qem.cart.CartItem;
type PhotoCartItem = qem.cart.PhotoCartItem;

/**
 * One order of prints while the user composes it. Its formats are the products with one tag.
 *
 * Named events: "initialized", "defaultPrintsContainerChanged", "printsChanged", "printsContainerCreated" (the
 * container), "printsContainerRemoved" (its id) and "validationChanged".
 */
export class Prints extends nuvel.Object {
  static {
    nuvel.register(this, "qem.prints.Prints");
  }

  private readonly validator = new nuvel.validation.Validator();
  private formats: readonly Format[] = [];
  private defaultFormat: Format | null = null;
  private defaultContainer: PrintsContainer | null = null;
  private productTag = "";
  private cart: qem.cart.Cart | null = null;
  private initialized = false;
  /** Tells an answer that comes after a reset, or after another tag was set. */
  private loadCount = 0;
  private isUpdating = false;
  private hasPendingChange = false;

  constructor() {
    super();
    this.validator.onChanged().add(() => this.trigger("validationChanged"));
    this.on("printsContainerRemoved", this.leaveRemovedContainer, this);
  }

  onPrintChangedId(): nuvel.ListenerList<PrintChangedIdEvent> {
    return nuvel.listOf(this, "onPrintChangedId");
  }

  onPrintsImported(): nuvel.ListenerList<Prints> {
    return nuvel.listOf(this, "onPrintsImported");
  }

  /** Prints are then read from this cart and saved to it, and not to the server. */
  setCart(cart: qem.cart.Cart | null): void {
    this.cart = cart;
  }

  getProductTag(): string {
    return this.productTag;
  }

  isInitialized(): boolean {
    return this.initialized;
  }

  /** Loads the formats, and the prints that are in the cart already. */
  async setProductTag(tag: string): Promise<void> {
    const load = ++this.loadCount;
    const { portfolio } = qem.portfolio;
    this.productTag = tag;
    await portfolio.loadProducts();
    if (load !== this.loadCount) return;
    this.setProducts(portfolio.getProductsByTag(tag));
    const items = this.cart
      ? this.getCartItems().map((item) => item.clone())
      : await new Promise<readonly CartItem[]>((resolve, reject) => {
          qem.cart.cartService.loadProductTagCartItems(tag, resolve, reject);
        });
    if (load === this.loadCount) this.addItems(items);
  }

  private setProducts(products: readonly qem.portfolio.Product[]): void {
    if (products.length === 0) throw new nuvel.IllegalArgumentError("No products available");
    this.removeFormats();
    this.formats = products.map((product) => new Format(product, this));
    for (const format of this.formats) {
      format.onPrintChangedId().add((event) => this.onPrintChangedId().trigger(event));
    }
    this.setDefaultFormat(
      this.formats.findLast((each) => each.isDefaultFormat()) ?? this.formats[0],
    );
  }

  private addItems(items: readonly CartItem[]): void {
    const entries = items.map((item) => {
      if (!(item instanceof qem.cart.PhotoCartItem)) {
        throw new nuvel.TypeError("A received cartitem is not a PhotoCartItem");
      }
      return { format: this.requireFormat(item.getProduct().getId()), item };
    });
    this.update(() => {
      for (const { format, item } of entries) format.addPrint(new Print(item));
      this.validator.validate(true);
      if (!this.defaultContainer) this.chooseDefaultContainer();
    });
    if (this.initialized) return;
    this.initialized = true;
    this.trigger("initialized");
  }

  reset(): void {
    this.loadCount++;
    this.initialized = false;
    this.removeFormats();
    this.productTag = "";
    this.cart = null;
  }

  private removeFormats(): void {
    this.update(() => {
      this.setDefaultPrintsContainer(null);
      for (const each of this.getAllPrintsContainer()) each.getFormat().removePrintsContainer(each);
      this.formats = [];
      this.defaultFormat = null;
    });
  }

  /** However many prints the function changes, they are validated and announced once. */
  update<T>(change: () => T): T {
    if (this.isUpdating) return change();
    this.isUpdating = true;
    this.validator.setBlocked(true);
    try {
      return change();
    } finally {
      this.isUpdating = false;
      this.validator.setBlocked(false);
      if (this.hasPendingChange) this.changed();
    }
  }

  /** Loading the prints of the cart is no change. */
  changed(): void {
    this.hasPendingChange = this.isUpdating;
    if (!this.isUpdating && this.initialized) this.trigger("printsChanged");
  }

  getFormats(): readonly Format[] {
    return this.formats;
  }

  getFormatById(id: number | string): Format | null {
    return this.formats.find((format) => format.getProductId() === Number(id)) ?? null;
  }

  requireFormat(id: number | string): Format {
    const format = this.getFormatById(id);
    if (format) return format;
    throw new nuvel.IllegalArgumentError(`The product ${id} is no format of ${this.productTag}`);
  }

  getDefaultFormat(): Format | null {
    return this.defaultFormat;
  }

  setDefaultFormat(format: Format): void {
    this.defaultFormat = format;
  }

  getAllPrintsContainer(): PrintsContainer[] {
    return this.formats.flatMap((format) => format.getAllPrintsContainer());
  }

  getPrintsContainerById(id: string): PrintsContainer | null {
    return this.getAllPrintsContainer().find((container) => container.getId() === id) ?? null;
  }

  /** The one being edited; null while the order has none. */
  getDefaultPrintsContainer(): PrintsContainer | null {
    return this.defaultContainer;
  }

  setDefaultPrintsContainer(container: PrintsContainer | null): void {
    if (container === this.defaultContainer) return;
    this.defaultContainer = container;
    this.trigger("defaultPrintsContainerChanged");
  }

  private chooseDefaultContainer(): void {
    const preferred = this.defaultFormat?.getAllPrintsContainer()[0];
    this.setDefaultPrintsContainer(preferred ?? this.getAllPrintsContainer()[0] ?? null);
  }

  private leaveRemovedContainer(_: unknown, id: string): void {
    if (this.defaultContainer?.getId() === id) this.chooseDefaultContainer();
  }

  getAllPrints(): Print[] {
    return this.formats.flatMap((format) => format.getAllPrints());
  }

  getAllPhotoCartItems(): PhotoCartItem[] {
    return this.getAllPrints().map((print) => print.getPhotoCartItem());
  }

  /** What the cart on the device has of the tag. */
  getCartItems(): readonly CartItem[] {
    return this.cart?.getTagItems(this.productTag) ?? [];
  }

  getTotalQuantity(): number {
    return this.formats.reduce((sum, format) => sum + format.getTotalQuantity(), 0);
  }

  getTotalPrice(): number {
    return getPrice(this.getPricedItems());
  }

  buildCart(): qem.cart.Cart {
    // Copies, because a cart listens to its items as long as they live.
    return new qem.cart.Cart(this.getPricedItems().map((item) => item.clone()));
  }

  private getPricedItems(): CartItem[] {
    return this.formats.flatMap((format) =>
      format.isPricedByBlock()
        ? format.getBlockItems()
        : format.getAllPrints().map((print) => print.getPhotoCartItem()),
    );
  }

  getValidator(): nuvel.validation.Validator {
    return this.validator;
  }

  getProblemsCountInfo(): ProblemsCountInfo {
    return countProblems(this.validator.getProblems(true));
  }

  /** Notes for the laboratory that the user has ordered in spite of them. They stay visible. */
  ignoreAllProblems(): void {
    const troubled = this.getAllPrints().filter((print) => print.getValidator().hasProblems());
    this.update(() => {
      for (const print of troubled) print.setModifiedByUser("IGNORE_ALL_PROBLEMS");
    });
  }

  /** Copies, since corrected cuts could merge prints, and an order that fails must leave them as they are. */
  private prepareForOrder(): PhotoCartItem[] {
    this.ignoreAllProblems();
    return this.getAllPhotoCartItems().map((item) => {
      const ordered = item.clone();
      ordered.prepareForOrder();
      return ordered;
    });
  }

  /** Replaces what the cart has of the tag. */
  save(onSaved?: (() => void) | null, onError?: (error: unknown) => void): void {
    const { cart, productTag } = this;
    const items = this.prepareForOrder();
    if (!cart) {
      qem.cart.cartService.setProductTagCartItems(productTag, items, () => onSaved?.(), onError);
      return;
    }
    cart.update(() => {
      for (const item of this.getCartItems()) cart.removeItem(item.getId());
      for (const item of items) {
        item.setId(0);
        cart.addItem(item);
      }
    });
    onSaved?.();
  }

  /** Saves to the cart on the server, pictures first. Whoever shows the progress also tells of its failure. */
  upload(onDone?: (() => void) | null): PrintsUpload {
    const upload = new PrintsUpload(this.productTag, this.prepareForOrder());
    upload.then(() => onDone?.(), nuvel.nopMethod);
    return upload;
  }

  /** For the device's project store, so it names the device's pictures rather than the server's copies. */
  exportPrints(): { readonly photoCartItems: readonly CartItemRecord[] } {
    return qem.io.HybridPicture.withoutUploadedPictures(() => ({
      photoCartItems: this.getAllPhotoCartItems().map((item) => item.toObject()),
    }));
  }

  importPrints(items: readonly PhotoCartItem[]): void {
    this.addItems(items);
    this.onPrintsImported().trigger(this);
  }
}

export const prints = new Prints();
