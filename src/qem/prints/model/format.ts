import { ProductTag } from "../../records/catalogue";
import type { OptionChoice } from "../../records/values";
import { toLandscape } from "../validation/sizes";
import type { PrintChangedIdEvent } from "./events";
import { FormatOptions, filterByKind } from "./format-options";
import type { Print } from "./print";
import type { Prints } from "./prints";
import { PrintsContainer } from "./prints-container";

/** For products that name no limit. */
const MAX_QUANTITY = 999;

/** One print product, with a container for each paper on which the order has it. */
export class Format extends nuvel.Object {
  static {
    nuvel.register(this, "qem.prints.Format");
  }

  private readonly options: FormatOptions;
  private containers: readonly PrintsContainer[] = [];

  constructor(
    private readonly product: qem.portfolio.Product,
    private readonly order: Prints,
  ) {
    super();
    this.options = new FormatOptions(product.getOptions());
  }

  onPrintChangedId(): nuvel.ListenerList<PrintChangedIdEvent> {
    return nuvel.listOf(this, "onPrintChangedId");
  }

  getPrintsInstance(): Prints {
    return this.order;
  }

  getProduct(): qem.portfolio.Product {
    return this.product;
  }

  getProductId(): number {
    return this.product.getId();
  }

  getName(): string {
    return this.product.getName();
  }

  /** With the defaults selected. */
  getOptions(): FormatOptions {
    return this.options;
  }

  /** Millimetres, landscape. */
  getProductSize(): nuvel.Dimension {
    return toLandscape(this.product.getSize());
  }

  /** The pixels of a landscape picture that still prints well. */
  getMinPictureSize(): nuvel.Dimension {
    const { product } = this;
    const pixelsPerMillimetre = (product.getResolution() * product.getCoefficient()) / 1000;
    return this.getProductSize().scale(pixelsPerMillimetre).round();
  }

  /** Whether the length of a print follows its picture. */
  isVariableFormat(): boolean {
    return this.product.hasTag(ProductTag.VARIABLE_FORMAT);
  }

  isDefaultFormat(): boolean {
    return this.product.hasTag(ProductTag.DEFAULT_FORMAT);
  }

  /** The most copies of one print. */
  getProductMaxQuantity(): number {
    const maximum = this.product.getQuantityRestriction().getMaximum();
    return maximum > 0 ? maximum : MAX_QUANTITY;
  }

  getAllPrintsContainer(): readonly PrintsContainer[] {
    return this.containers;
  }

  getAllPrints(): Print[] {
    return this.containers.flatMap((container) => container.getPrints());
  }

  getTotalQuantity(): number {
    return this.containers.reduce((sum, container) => sum + container.getQuantity(), 0);
  }

  /** The id of the container for these options. */
  getOptionsId(options: FormatOptions): string {
    const values = options.getSelectedOptionValues(FormatOptions.PRODUCT_SPECIFIC);
    return [this.getProductId(), ...Object.values(values).map(encodeURIComponent)].join("/");
  }

  /** Whether the format comes on the print's paper. */
  offersOptionsOf(print: Print): boolean {
    const values = Object.entries(print.getOptionValues(FormatOptions.PRODUCT_SPECIFIC));
    return values.every(([id, valueId]) => this.options.hasOptionValue(id, valueId));
  }

  /** Creates it when there is none yet. Only the product-specific values count. */
  getPrintsContainer(optionValues?: OptionChoice | null): PrintsContainer {
    const shared = filterByKind(optionValues ?? {}, FormatOptions.PRODUCT_SPECIFIC);
    const options = this.options.clone().setSelectedOptionValues(shared);
    const id = this.getOptionsId(options);
    const existing = this.containers.find((container) => container.getId() === id);
    if (existing) return existing;

    const container = new PrintsContainer(this, options);
    container.getValidator().setParent(this.order.getValidator());
    container.on("printsChanged", this.announce, this);
    container.onPrintChangedId().add(this.passOnId, this);
    this.containers = [...this.containers, container];
    this.sortPrintsContainer();
    this.order.trigger("printsContainerCreated", container);
    return container;
  }

  removePrintsContainer(container: PrintsContainer): void {
    if (!this.containers.includes(container)) return;
    this.order.update(() => {
      container.removeAllPrints();
      container.getValidator().setParent(null);
      container.off("printsChanged", this.announce, this);
      container.onPrintChangedId().remove(this.passOnId, this);
      this.containers = this.containers.filter((other) => other !== container);
      this.order.trigger("printsContainerRemoved", container.getId());
    });
  }

  sortPrintsContainer(): void {
    const getName = (container: PrintsContainer) => container.getProductSpecificContainerName();
    this.containers = this.containers.toSorted((a, b) => getName(a).localeCompare(getName(b)));
  }

  /** Returns the print that holds the copies. */
  addPrint(print: Print): Print {
    // The server refuses a print with an option value that is no longer sold.
    print.setOptions(this.options.clone().setSelectedOptionValues(print.getOptionValues()));
    return this.getPrintsContainer(print.getOptionValues()).addPrint(print);
  }

  private announce(): void {
    this.order.changed();
  }

  private passOnId(event: PrintChangedIdEvent): void {
    this.onPrintChangedId().trigger(event);
  }

  /** Whether the price depends on the number of all prints of the format together. */
  isPricedByBlock(): boolean {
    const displayType = this.product.getProductPrice()?.getDisplayType();
    return displayType === qem.portfolio.ProductPrice.DISPLAY_TYPE_BLOCK;
  }

  /** One item that stands for all prints; none without prints. */
  getBlockItems(optionValues?: OptionChoice): qem.cart.CartItem[] {
    const quantity = this.getTotalQuantity();
    return quantity > 0 ? [new qem.cart.CartItem(1, this.product, quantity, optionValues)] : [];
  }

  calculateUnitPrice(optionValues?: OptionChoice | null): number {
    const options = this.options.clone().setSelectedOptionValues(optionValues ?? {});
    return new qem.cart.CartItem(1, this.product, 1, options.getSelectedOptionValues()).getPrice();
  }
}
