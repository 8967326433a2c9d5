import { register } from "@/nuvel/core/registry";
import type { DeliveryPeriodRecord, QuantityRestrictionRecord } from "../records/catalogue";

export const QuantityRestrictionType = {
  NONE: "NONE",
  STEP: "STEP",
  FIXED_VALUES: "FIXED_VALUES",
} as const;
export type QuantityRestrictionType =
  (typeof QuantityRestrictionType)[keyof typeof QuantityRestrictionType];

/** The quantities in which a product is sold. */
export class QuantityRestriction {
  static {
    register(this, "qem.portfolio.QuantityRestriction");
  }

  constructor(private readonly record: QuantityRestrictionRecord) {}

  getType(): QuantityRestrictionType {
    return this.record.type;
  }

  getMinimum(): number {
    return this.record.minimum;
  }

  getMaximum(): number {
    return this.record.maximum;
  }

  getStepSize(): number {
    return this.record.stepSize;
  }

  getAllowedValues(): readonly number[] {
    return this.record.allowedValues;
  }

  /** The quantity, or more where the product is not sold in so few pieces. */
  raise(quantity: number): number {
    const { type, minimum, allowedValues } = this.record;
    if (type === QuantityRestrictionType.FIXED_VALUES) {
      return allowedValues.find((value) => value >= quantity) ?? quantity;
    }
    return type === QuantityRestrictionType.STEP && quantity < minimum ? minimum : quantity;
  }

  toObject(): QuantityRestrictionRecord {
    return this.record;
  }

  static fromObject(record: QuantityRestrictionRecord): QuantityRestriction {
    return new QuantityRestriction(record);
  }
}

/** From the shortest to the longest delivery time in working days. */
export class DeliveryPeriod {
  static {
    register(this, "qem.portfolio.DeliveryPeriod");
  }

  constructor(
    private readonly minimum: number,
    private readonly maximum: number,
  ) {}

  getMinimum(): number {
    return this.minimum;
  }

  getMaximum(): number {
    return this.maximum;
  }

  /** Shown as one number. */
  isSingle(): boolean {
    return this.minimum === this.maximum;
  }

  toObject(): DeliveryPeriodRecord {
    return { minimum: this.minimum, maximum: this.maximum };
  }

  static fromObject(record: DeliveryPeriodRecord): DeliveryPeriod {
    return new DeliveryPeriod(record.minimum, record.maximum);
  }
}
