import { Dimension } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import type {
  DependentOptionRecord,
  DependentOptionValueRecord,
  ProductState,
} from "../records/catalogue";
import type { OptionChoice } from "../records/values";
import { DeliveryPeriod, QuantityRestriction } from "./quantity";

/**
 * One level of the tree that ties option choices to variants of a product: it names an option and the values
 * that the choices above leave open. A level without values passes on to the next.
 */
export class DependentOption {
  static {
    register(this, "qem.portfolio.DependentOption");
  }

  constructor(
    private readonly id: string,
    private readonly values: readonly DependentOptionValue[],
    private readonly dependentOption: DependentOption | null,
  ) {}

  getId(): string {
    return this.id;
  }

  getValues(): readonly DependentOptionValue[] {
    return this.values;
  }

  getValue(id: string | undefined): DependentOptionValue | undefined {
    return this.values.find((value) => value.getId() === id);
  }

  getDependentOption(): DependentOption | null {
    return this.dependentOption;
  }

  /** The level that a chosen value leads to; without such a value this one stays. */
  getNext(valueId: string | undefined): DependentOption | null {
    if (this.values.length === 0) return this.dependentOption;
    const value = this.getValue(valueId);
    return value ? value.getDependentOption() : this;
  }

  toObject(): DependentOptionRecord {
    return {
      id: this.id,
      values: this.values.map((value) => value.toObject()),
      dependentOption: this.dependentOption?.toObject() ?? null,
    };
  }

  static fromObject(record: DependentOptionRecord): DependentOption {
    return new this(
      record.id,
      (record.values ?? []).map(DependentOptionValue.fromObject),
      record.dependentOption ? this.fromObject(record.dependentOption) : null,
    );
  }
}

/** A variant of a product. What it leaves empty is as for the product itself. */
export class DependentOptionValue {
  static {
    register(this, "qem.portfolio.DependentOptionValue");
  }

  constructor(
    private readonly id: string,
    private readonly dependentOption: DependentOption | null,
    private readonly productName: string | null,
    private readonly productDescription: string | null,
    private readonly size: Dimension | null,
    private readonly resolution: number | null,
    private readonly coefficient: number | null,
    private readonly quantityRestriction: QuantityRestriction | null,
    private readonly deliveryPeriod: DeliveryPeriod | null,
    private readonly productDefinitionId: string | null,
    private readonly productId: number | null,
    private readonly productState: ProductState | null,
  ) {}

  getId(): string {
    return this.id;
  }

  getDependentOption(): DependentOption | null {
    return this.dependentOption;
  }

  getProductName(): string | null {
    return this.productName;
  }

  getProductDescription(): string | null {
    return this.productDescription;
  }

  getSize(): Dimension | null {
    return this.size;
  }

  getResolution(): number | null {
    return this.resolution;
  }

  getCoefficient(): number | null {
    return this.coefficient;
  }

  getQuantityRestriction(): QuantityRestriction | null {
    return this.quantityRestriction;
  }

  getDeliveryPeriod(): DeliveryPeriod | null {
    return this.deliveryPeriod;
  }

  getProductDefinitionId(): string | null {
    return this.productDefinitionId;
  }

  getProductId(): number | null {
    return this.productId;
  }

  getProductState(): ProductState | null {
    return this.productState;
  }

  toObject(): DependentOptionValueRecord {
    return {
      id: this.id,
      dependentOption: this.dependentOption?.toObject() ?? null,
      productName: this.productName,
      productDescription: this.productDescription,
      size: this.size?.toObject() ?? null,
      resolution: this.resolution,
      coefficient: this.coefficient,
      quantityRestriction: this.quantityRestriction?.toObject() ?? null,
      deliveryPeriod: this.deliveryPeriod?.toObject() ?? null,
      productDefinitionId: this.productDefinitionId,
      productId: this.productId,
      productState: this.productState,
    };
  }

  static fromObject(record: DependentOptionValueRecord): DependentOptionValue {
    const { dependentOption, size, quantityRestriction, deliveryPeriod, productDefinitionId } =
      record;
    return new DependentOptionValue(
      record.id,
      dependentOption ? DependentOption.fromObject(dependentOption) : null,
      record.productName ?? null,
      record.productDescription || null,
      size ? Dimension.fromObject(size) : null,
      record.resolution ?? null,
      record.coefficient ?? null,
      quantityRestriction ? QuantityRestriction.fromObject(quantityRestriction) : null,
      deliveryPeriod ? DeliveryPeriod.fromObject(deliveryPeriod) : null,
      productDefinitionId ?? null,
      // Older catalogues name the variant's product by its definition.
      record.productId || (productDefinitionId ? Number(productDefinitionId) : null),
      record.productState ?? null,
    );
  }
}

/**
 * An attribute of the variant that the options choose. The deepest chosen value decides alone: where it leaves
 * the attribute empty the default holds, not what a value above it says.
 */
export function getVariantAttribute<T>(
  optionIds: readonly string[],
  root: DependentOption | null,
  getter: (value: DependentOptionValue) => T | null,
  defaultValue: T,
  options: OptionChoice | null | undefined,
): T {
  if (!options) return defaultValue;
  let level = root;
  let result: T | null = null;
  for (const id of optionIds) {
    if (!level) break;
    if (id !== level.getId()) continue;
    const value = level.getValue(options[id]);
    if (value) result = getter(value);
    level = level.getNext(options[id]);
  }
  return result || defaultValue;
}
