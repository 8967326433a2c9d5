import { Dimension } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import { fromObjectMap } from "@/nuvel/core/values";
import type { CalculatedPrice } from "../core/price";
import {
  type DeliveryPeriodRecord,
  type ProductRecord,
  type ProductState,
  ProductTag,
} from "../records/catalogue";
import type { OptionChoice } from "../records/values";
import {
  DependentOption,
  type DependentOptionValue,
  getVariantAttribute,
} from "./dependent-options";
import { indexById, ProductOption, type ProductOptionValue } from "./options";
import { priceportfolio } from "./priceportfolio/price-portfolio";
import { PricePortfolioProduct } from "./priceportfolio/product";
import { ProductPrice, ProductPriceCalculationInfo } from "./prices";
import { DeliveryPeriod, QuantityRestriction } from "./quantity";

export { ProductTag };

/** A product as catalogues have written it: some name the delivery time by two members. */
type StoredProduct = Omit<ProductRecord, "productPrice" | "deliveryPeriod"> & {
  readonly productPrice?: ProductRecord["productPrice"] | null;
  readonly deliveryPeriod?: DeliveryPeriodRecord;
  readonly minDeliveryPeriod?: number;
  readonly maxDeliveryPeriod?: number;
};

/**
 * A product of the catalogue. Its options may lead to variants that differ in name, size, definition and more:
 * what takes an option choice answers for the variant. The object never changes, but where the price list knows
 * the product, prices, delivery time and availability come from there.
 */
export class Product {
  static {
    register(this, "qem.portfolio.Product");
  }

  private readonly optionIds: readonly string[];
  private readonly optionsById: ReadonlyMap<string, ProductOption>;
  /** Holds while the price list doesn't know the product. */
  private readonly catalogueEntry: PricePortfolioProduct;

  constructor(
    private readonly id: number,
    private readonly groupId: number | null,
    private readonly name: string,
    private readonly orderMixId: number,
    private readonly size: Dimension,
    private readonly resolution: number,
    private readonly coefficient: number,
    private readonly options: readonly ProductOption[],
    private readonly tags: readonly string[],
    private readonly dependentOption: DependentOption | null,
    private readonly quantityRestriction: QuantityRestriction,
    private readonly deliveryPeriod: DeliveryPeriod,
    private readonly definitionId: string,
    private readonly editable: boolean,
    private readonly type: string,
    private readonly description: string,
    private readonly priceCalculationInfo: Readonly<Record<string, ProductPriceCalculationInfo>>,
    private readonly conversionTargets: unknown,
    productPrice: ProductPrice | null,
    private readonly state: ProductState,
    private readonly productSelectionOptions: readonly ProductOption[] | null,
    private readonly productSelectionDependentOption: DependentOption | null,
    private readonly priceExpirationTime: Readonly<Record<string, number>>,
  ) {
    this.optionIds = options.map((option) => option.getId());
    this.optionsById = indexById(options);
    this.catalogueEntry = new PricePortfolioProduct(
      id,
      state,
      this.optionIds,
      dependentOption,
      deliveryPeriod,
      priceCalculationInfo,
      productPrice,
      priceExpirationTime,
    );
  }

  getId(): number {
    return this.id;
  }

  getGroupId(): number | null {
    return this.groupId;
  }

  getOrderMixId(): number {
    return this.orderMixId;
  }

  /** Names the presentation model. */
  getType(): string {
    return this.type;
  }

  getTags(): readonly string[] {
    return this.tags;
  }

  hasTag(tag: string): boolean {
    return this.tags.includes(tag);
  }

  isPhotobook(): boolean {
    return this.hasTag(ProductTag.PHOTOBOOK);
  }

  isCalendar(): boolean {
    return this.hasTag(ProductTag.CALENDAR);
  }

  /** Whether the product is designed in an editor. */
  isEditable(): boolean {
    return this.editable;
  }

  getConversionTargets(): unknown {
    return this.conversionTargets;
  }

  getName(options?: OptionChoice | null): string {
    return this.getDependentAttribute((value) => value.getProductName(), this.name, options);
  }

  /** Markdown. */
  getDescription(options?: OptionChoice | null): string {
    const { description } = this;
    return this.getDependentAttribute(
      (value) => value.getProductDescription(),
      description,
      options,
    );
  }

  /** Millimetres. */
  getSize(options?: OptionChoice | null): Dimension {
    return this.getDependentAttribute((value) => value.getSize(), this.size, options);
  }

  /** Dots per metre. */
  getResolution(options?: OptionChoice | null): number {
    return this.getDependentAttribute((value) => value.getResolution(), this.resolution, options);
  }

  getCoefficient(options?: OptionChoice | null): number {
    return this.getDependentAttribute((value) => value.getCoefficient(), this.coefficient, options);
  }

  getDefinitionId(options?: OptionChoice | null): string {
    const { definitionId } = this;
    return this.getDependentAttribute(
      (value) => value.getProductDefinitionId(),
      definitionId,
      options,
    );
  }

  getQuantityRestriction(options?: OptionChoice | null): QuantityRestriction {
    const { quantityRestriction } = this;
    return this.getDependentAttribute(
      (value) => value.getQuantityRestriction(),
      quantityRestriction,
      options,
    );
  }

  getDeliveryPeriod(options?: OptionChoice | null): DeliveryPeriod {
    const { deliveryPeriod } = this.current;
    return this.current.getDependentAttribute(
      (value) => value.getDeliveryPeriod(),
      deliveryPeriod,
      options,
    );
  }

  isExpired(options?: OptionChoice | null): boolean {
    const { state } = this.current;
    const getState = (value: DependentOptionValue) => value.getProductState();
    return this.current.getDependentAttribute(getState, state, options) === "EXPIRED";
  }

  getProductPrice(): ProductPrice | null {
    return this.current.productPrice;
  }

  /** For the whole quantity; null for a product without prices. */
  calculatePrice(options: OptionChoice, quantity: number): CalculatedPrice | null {
    const { priceCalculationInfo } = this.current;
    const info = priceCalculationInfo[this.getVariantId(options)] ?? priceCalculationInfo[this.id];
    return info?.calculate(options, quantity) ?? null;
  }

  /** Milliseconds since 1970 until which the price holds; null without an end. */
  getPriceExpirationTime(options: OptionChoice): number | null {
    const { priceExpirationTime } = this.current;
    return priceExpirationTime[this.getVariantId(options)] ?? priceExpirationTime[this.id] ?? null;
  }

  getOptions(): readonly ProductOption[] {
    return this.options;
  }

  getOption(id: string): ProductOption | undefined {
    return this.optionsById.get(id);
  }

  hasOption(id: string): boolean {
    return this.optionsById.has(id);
  }

  hasVisibleOptions(): boolean {
    return this.options.some((option) => !option.isHidden());
  }

  getDependentOption(): DependentOption | null {
    return this.dependentOption;
  }

  hasDependentOptions(): boolean {
    return this.dependentOption !== null;
  }

  getDependentAttribute<T>(
    getter: (value: DependentOptionValue) => T | null,
    defaultValue: T,
    options?: OptionChoice | null,
  ): T {
    return getVariantAttribute(this.optionIds, this.dependentOption, getter, defaultValue, options);
  }

  /** The values that the other choices leave open, in the order in which they are shown. */
  getValidOptionValues(
    option: ProductOption | string,
    options: OptionChoice,
  ): readonly ProductOptionValue[] {
    return this.findValidOptionValues(option, options, this.options, this.dependentOption);
  }

  /** The options with which the shop offers the product; catalogues may keep some for existing designs alone. */
  getProductSelectionOptions(): readonly ProductOption[] {
    return this.productSelectionOptions ?? this.options;
  }

  getValidOptionValuesForProductSelection(
    option: ProductOption | string,
    options: OptionChoice,
  ): readonly ProductOptionValue[] {
    return this.productSelectionOptions
      ? this.findValidOptionValues(
          option,
          options,
          this.productSelectionOptions,
          this.productSelectionDependentOption,
        )
      : this.getValidOptionValues(option, options);
  }

  /** Whether every chosen value can still be ordered together with the others. */
  isValidOptionsConfig(options: OptionChoice): boolean {
    return Object.entries(options).every(
      ([id, valueId]) =>
        this.hasOption(id) &&
        this.getValidOptionValues(id, options).some((value) => value.getId() === valueId),
    );
  }

  /** Without the display price, which the price list gives again. */
  toObject(): Omit<ProductRecord, "productPrice"> {
    return {
      id: this.id,
      groupId: this.groupId,
      name: this.name,
      orderMixId: this.orderMixId,
      size: this.size.toObject(),
      resolution: this.resolution,
      coefficient: this.coefficient,
      options: this.options.map((option) => option.toObject()),
      tags: this.tags,
      dependentOption: this.dependentOption?.toObject() ?? null,
      quantityRestriction: this.quantityRestriction.toObject(),
      deliveryPeriod: this.deliveryPeriod.toObject(),
      definitionId: this.definitionId,
      editable: this.editable,
      type: this.type,
      description: this.description,
      priceCalculationInfo: Object.fromEntries(
        Object.entries(this.priceCalculationInfo).map(([id, info]) => [id, info.toObject()]),
      ),
      conversionTargets: this.conversionTargets,
      state: this.state,
      productSelectionOptions:
        this.productSelectionOptions?.map((option) => option.toObject()) ?? null,
      productSelectionDependentOption: this.productSelectionDependentOption?.toObject() ?? null,
      priceExpirationTime: this.priceExpirationTime,
    };
  }

  static fromObject(record: StoredProduct): Product {
    const { groupId, dependentOption, productPrice } = record;
    const { deliveryPeriod, minDeliveryPeriod, maxDeliveryPeriod } = record;
    const { productSelectionOptions, productSelectionDependentOption } = record;
    return new Product(
      Number(record.id),
      groupId == null ? null : Number(groupId),
      record.name,
      record.orderMixId,
      Dimension.fromObject(record.size),
      Number(record.resolution),
      Number(record.coefficient),
      ProductOption.fromObjects(record.options),
      record.tags,
      dependentOption ? DependentOption.fromObject(dependentOption) : null,
      QuantityRestriction.fromObject(record.quantityRestriction),
      deliveryPeriod
        ? DeliveryPeriod.fromObject(deliveryPeriod)
        : new DeliveryPeriod(Number(minDeliveryPeriod), Number(maxDeliveryPeriod)),
      record.definitionId,
      record.editable,
      record.type,
      record.description || "",
      fromObjectMap(record.priceCalculationInfo, ProductPriceCalculationInfo),
      record.conversionTargets,
      productPrice ? ProductPrice.fromObject(productPrice) : null,
      record.state,
      productSelectionOptions ? ProductOption.fromObjects(productSelectionOptions) : null,
      productSelectionDependentOption
        ? DependentOption.fromObject(productSelectionDependentOption)
        : null,
      record.priceExpirationTime ?? {},
    );
  }

  static fromObjects(records: readonly StoredProduct[]): Product[] {
    return records.map(Product.fromObject);
  }

  /** Where prices, delivery time and availability are read. */
  private get current(): PricePortfolioProduct {
    return priceportfolio.getProduct(this.id) ?? this.catalogueEntry;
  }

  private getVariantId(options: OptionChoice): number {
    return this.current.getDependentAttribute((value) => value.getProductId(), this.id, options);
  }

  private findValidOptionValues(
    optionOrId: ProductOption | string,
    options: OptionChoice,
    offered: readonly ProductOption[],
    root: DependentOption | null,
  ): readonly ProductOptionValue[] {
    const option = typeof optionOrId === "string" ? this.getOption(optionOrId) : optionOrId;
    if (!option) return [];
    let level = root;
    for (const entry of offered) {
      if (!level) break;
      const id = entry.getId();
      if (id === option.getId()) {
        if (id !== level.getId()) return entry.getValues();
        return option.getValues().filter((value) => level?.getValue(value.getId()));
      }
      if (id === level.getId()) level = level.getNext(options[id]);
    }
    return option.getValues();
  }
}
