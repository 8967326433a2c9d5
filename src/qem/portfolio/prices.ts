import { register } from "@/nuvel/core/registry";
import { type CalculatedPrice, calculatePrice } from "../core/price";
import type {
  PriceCalculationRecord,
  PriceFormulaRecord,
  ProductPriceRecord,
} from "../records/catalogue";
import type { OptionChoice } from "../records/values";

type DisplayType = ProductPriceRecord["displayType"];

/** The price that the shop shows of a product before its options are chosen. */
export class ProductPrice {
  static {
    register(this, "qem.portfolio.ProductPrice");
  }

  static readonly DISPLAY_TYPE_SINGLE: DisplayType = "SINGLE";
  /** All prints of one format are priced together, by their total number. */
  static readonly DISPLAY_TYPE_BLOCK: DisplayType = "BLOCK";

  constructor(
    readonly price: number,
    /** Before a reduction; equal to the price without one. */
    readonly originalPrice: number,
    readonly netPrice: number,
    /** False: the lowest of several prices. */
    private readonly fixed: boolean,
    readonly taxes: readonly unknown[],
    private readonly displayType: DisplayType,
  ) {}

  getPrice(): number {
    return this.price;
  }

  getOriginalPrice(): number {
    return this.originalPrice;
  }

  isFixed(): boolean {
    return this.fixed;
  }

  getDisplayType(): DisplayType {
    return this.displayType;
  }

  toObject(): ProductPriceRecord {
    const { price, originalPrice, fixed, displayType } = this;
    return { price, originalPrice, fixed, displayType };
  }

  static fromObject(record: ProductPriceRecord): ProductPrice {
    const { price, originalPrice, fixed, displayType } = record;
    return new ProductPrice(price, originalPrice, price, fixed, [], displayType);
  }
}

/** The forms in which catalogues have written the prices of a formula. */
interface StoredPriceFormula extends Partial<PriceFormulaRecord> {
  readonly refBasePrice?: number | string | null;
  readonly refAddonPrice?: number | string | null;
  readonly netBasePrice?: number | string | null;
  readonly netAddonPrice?: number | string | null;
}

/** What a quantity from the minimum on costs: the base price, and the add-on price for each further step. */
export class PriceFormula implements PriceFormulaRecord {
  static {
    register(this, "qem.portfolio.PriceFormula");
  }

  constructor(
    readonly minQuantity: number,
    readonly addonStep: number,
    readonly basePrice: number,
    readonly addonPrice: number,
    readonly origBasePrice: number | null,
    readonly origAddonPrice: number | null,
  ) {}

  toObject(): PriceFormulaRecord {
    const { minQuantity, addonStep, basePrice, addonPrice, origBasePrice, origAddonPrice } = this;
    return { minQuantity, addonStep, basePrice, addonPrice, origBasePrice, origAddonPrice };
  }

  static fromObject(record: StoredPriceFormula): PriceFormula {
    const { refBasePrice, refAddonPrice, netBasePrice, netAddonPrice } = record;
    const [base, addon, originalBase, originalAddon] = Number(refBasePrice)
      ? [refBasePrice, refAddonPrice, netBasePrice, netAddonPrice]
      : [
          ...(Number(netBasePrice)
            ? [netBasePrice, netAddonPrice]
            : [record.basePrice, record.addonPrice]),
          record.origBasePrice,
          record.origAddonPrice,
        ];
    return new PriceFormula(
      Number(record.minQuantity),
      Number(record.addonStep),
      Number(base),
      Number(addon),
      Number(originalBase) || null,
      Number(originalAddon) || null,
    );
  }
}

export class PriceFormulas {
  static {
    register(this, "qem.portfolio.PriceFormulas");
  }

  constructor(readonly formulas: readonly PriceFormula[]) {}

  toObject(): { readonly formulas: readonly PriceFormulaRecord[] } {
    return { formulas: this.formulas.map((formula) => formula.toObject()) };
  }

  static fromObject(record: { readonly formulas: readonly StoredPriceFormula[] }): PriceFormulas {
    return new PriceFormulas(record.formulas.map(PriceFormula.fromObject));
  }
}

type PriceMaps = Readonly<Record<string, Readonly<Record<string, number>>>>;

/** All that the price of a product with its options is made of. */
export class ProductPriceCalculationInfo {
  static {
    register(this, "qem.portfolio.ProductPriceCalculationInfo");
  }

  constructor(
    readonly productId: number,
    readonly optionPrices: PriceMaps,
    readonly multiplicatorOptions: readonly string[],
    readonly dependsOnOptions: readonly string[],
    readonly dependentOptionPrices: PriceMaps,
    readonly productPrice: ProductPrice | null,
    readonly priceFormulas: PriceFormulas | null,
    readonly basePrice: number | null,
  ) {}

  calculate(options: OptionChoice, quantity: number): CalculatedPrice {
    return calculatePrice(this, options, quantity);
  }

  toObject(): PriceCalculationRecord {
    return {
      productId: this.productId,
      optionPrices: this.optionPrices,
      multiplicatorOptions: this.multiplicatorOptions,
      dependsOnOptions: this.dependsOnOptions,
      dependentOptionPrices: this.dependentOptionPrices,
      productPrice: this.productPrice?.toObject() ?? null,
      priceFormulas: this.priceFormulas?.toObject() ?? null,
      basePrice: this.basePrice,
    };
  }

  static fromObject(
    record: PriceCalculationRecord & { readonly productDefinitionId?: number },
  ): ProductPriceCalculationInfo {
    const { productPrice, priceFormulas } = record;
    return new ProductPriceCalculationInfo(
      (record.productId ?? record.productDefinitionId) as number,
      toNumbers(record.optionPrices),
      record.multiplicatorOptions ?? [],
      record.dependsOnOptions ?? [],
      toNumbers(record.dependentOptionPrices),
      productPrice ? ProductPrice.fromObject(productPrice) : null,
      priceFormulas ? PriceFormulas.fromObject(priceFormulas) : null,
      Number(record.basePrice) || null,
    );
  }
}

/** Some servers write amounts as texts. */
function toNumbers(maps: PriceMaps | null | undefined): PriceMaps {
  return Object.fromEntries(
    Object.entries(maps ?? {}).map(([id, prices]) => [
      id,
      Object.fromEntries(Object.entries(prices).map(([value, price]) => [value, Number(price)])),
    ]),
  );
}
