import { register } from "@/nuvel/core/registry";
import { fromObjectMap } from "@/nuvel/core/values";
import type { PriceRecord, ProductState } from "../../records/catalogue";
import type { OptionChoice } from "../../records/values";
import {
  DependentOption,
  type DependentOptionValue,
  getVariantAttribute,
} from "../dependent-options";
import { ProductPrice, ProductPriceCalculationInfo } from "../prices";
import { DeliveryPeriod } from "../quantity";

/** The variants of a product as the price list knows them. */
export class PricePortfolioDependentOption extends DependentOption {
  static {
    register(this, "qem.priceportfolio.PricePortfolioDependentOption");
  }
}

/** What changes about a product between two catalogues: its prices, delivery time and availability. */
export class PricePortfolioProduct {
  static {
    register(this, "qem.priceportfolio.PricePortfolioProduct");
  }

  constructor(
    readonly id: number,
    readonly state: ProductState,
    /** Option ids. */
    readonly options: readonly string[],
    readonly dependentOption: DependentOption | null,
    readonly deliveryPeriod: DeliveryPeriod,
    readonly priceCalculationInfo: Readonly<Record<string, ProductPriceCalculationInfo>>,
    readonly productPrice: ProductPrice | null,
    readonly priceExpirationTime: Readonly<Record<string, number>>,
  ) {}

  getDependentAttribute<T>(
    getter: (value: DependentOptionValue) => T | null,
    defaultValue: T,
    options?: OptionChoice | null,
  ): T {
    return getVariantAttribute(this.options, this.dependentOption, getter, defaultValue, options);
  }

  toObject(): PriceRecord {
    return {
      id: this.id,
      state: this.state,
      options: this.options,
      dependentOption: this.dependentOption?.toObject() ?? null,
      deliveryPeriod: this.deliveryPeriod.toObject(),
      priceCalculationInfo: Object.fromEntries(
        Object.entries(this.priceCalculationInfo).map(([id, info]) => [id, info.toObject()]),
      ),
      productPrice: this.productPrice?.toObject() ?? null,
      priceExpirationTime: this.priceExpirationTime,
    };
  }

  static fromObject(record: PriceRecord): PricePortfolioProduct {
    const { dependentOption, productPrice } = record;
    return new PricePortfolioProduct(
      Number(record.id),
      record.state,
      record.options,
      dependentOption ? PricePortfolioDependentOption.fromObject(dependentOption) : null,
      DeliveryPeriod.fromObject(record.deliveryPeriod),
      fromObjectMap(record.priceCalculationInfo, ProductPriceCalculationInfo),
      productPrice ? ProductPrice.fromObject(productPrice) : null,
      record.priceExpirationTime ?? {},
    );
  }
}
