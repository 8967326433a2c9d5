import { type CalculatedPrice, calculatePrice } from "../../src/qem/core/price";
import type { PriceCartItemRecord } from "../../src/qem/records/cart";
import {
  type CatalogueRecord,
  type DependentOptionRecord,
  type DependentOptionValueRecord,
  type PricePortfolioRecord,
  type ProductRecord,
  ProductTag,
} from "../../src/qem/records/catalogue";
import type { OptionChoice } from "../../src/qem/records/values";
import { notFound } from "../http/Failure";

/** The products of the shop and what follows from their options. */
export class Catalogue {
  readonly #products: ReadonlyMap<number, ProductRecord>;

  constructor(readonly record: CatalogueRecord) {
    this.#products = new Map(record.products.map((product) => [product.id, product]));
  }

  find(id: number): ProductRecord | undefined {
    return this.#products.get(id);
  }

  get(id: number): ProductRecord {
    const product = this.find(id);
    if (!product) throw notFound(`Le produit ${id} n’est plus proposé.`);
    return product;
  }

  get tagProductIds(): Readonly<Record<string, readonly number[]>> {
    const ids: Record<string, number[]> = {};
    for (const { id, tags } of this.record.products) {
      for (const tag of tags) {
        for (const name of new Set([tag, tag.slice(tag.indexOf(".") + 1)])) {
          ids[name] ??= [];
          ids[name].push(id);
        }
      }
    }
    return ids;
  }

  get prices(): Omit<PricePortfolioRecord, "version"> {
    return {
      products: this.record.products.map((product) => ({
        id: product.id,
        state: product.state,
        options: product.options.map(({ id }) => id),
        dependentOption: product.dependentOption,
        deliveryPeriod: product.deliveryPeriod,
        priceCalculationInfo: product.priceCalculationInfo,
        productPrice: product.productPrice,
        priceExpirationTime: product.priceExpirationTime,
      })),
    };
  }

  priceOf({ productId, options, quantity }: PriceCartItemRecord): CalculatedPrice {
    const product = this.get(productId);
    const variant = variantOf(product, options)?.productId ?? product.id;
    const infos = product.priceCalculationInfo;
    const info = infos[variant] ?? infos[product.id];
    if (!info) throw new Error(`The product ${product.id} has no prices`);
    return calculatePrice(info, options, quantity);
  }

  /**
   * Whether the shop still sells this product in this quantity with these options, and none is left open. In a
   * price cart one item stands for the prints of many photos, while the limit is that of one photo.
   */
  isOrderable(
    { productId, options, quantity }: PriceCartItemRecord,
    isOfPriceCart = false,
  ): boolean {
    const product = this.find(productId);
    if (!product || product.state === "EXPIRED") return false;
    const variant = variantOf(product, options);
    if (variant?.productState === "EXPIRED") return false;
    const { minimum, maximum } = variant?.quantityRestriction ?? product.quantityRestriction;
    return (
      quantity >= minimum &&
      (quantity <= maximum || (isOfPriceCart && product.tags.includes(ProductTag.PHOTO_PRODUCT))) &&
      Object.entries(options).every(([id, value]) =>
        product.options.some(
          (option) => option.id === id && option.values.some((known) => known.id === value),
        ),
      ) &&
      !lacksOption(product, options)
    );
  }
}

type Level = DependentOptionRecord & { readonly chosen: DependentOptionValueRecord | undefined };

/** The dependent options that the choice leads through. */
function* levelsOf(product: ProductRecord, options: OptionChoice): Generator<Level> {
  let level = product.dependentOption;
  while (level) {
    const { id, values } = level;
    const chosen = values.find((value) => value.id === options[id]);
    yield { ...level, chosen };
    if (values.length > 0 && !chosen) break;
    level = (chosen ?? level).dependentOption;
  }
}

/** The deepest value of the dependent options that the choice leads to. */
function variantOf(
  product: ProductRecord,
  options: OptionChoice,
): DependentOptionValueRecord | undefined {
  return [...levelsOf(product, options)].findLast(({ chosen }) => chosen)?.chosen;
}

/** The choice of one option may leave another without values, such as the edges of a plate. */
function lacksOption(product: ProductRecord, options: OptionChoice): boolean {
  const closed = [...levelsOf(product, options)].filter(({ values }) => values.length === 0);
  return product.options.some(
    ({ id }) => options[id] === undefined && !closed.some((level) => level.id === id),
  );
}
