import { keepTogether } from "../../src/locales/fr/keepTogether";
import { calculatePrice } from "../../src/qem/core/price";
import type {
  DependentOptionRecord,
  PriceCalculationRecord,
  PriceFormulaRecord,
  ProductOptionRecord,
  ProductOptionTypeName,
  ProductRecord,
} from "../../src/qem/records/catalogue";
import type { SizeRecord } from "../../src/qem/records/values";
import { presentationImage, presentationStencil } from "./presentation";

interface OptionDescription {
  readonly id: string;
  readonly name: string;
  readonly type?: ProductOptionTypeName;
  /** Value id, name and, where it costs more, the surcharge for one piece. The first is the default. */
  readonly values: readonly (readonly [id: string, name: string, surcharge?: number])[];
  /** Offered once more before the order, as something better. */
  readonly upselling?: string;
  readonly hiddenInCart?: boolean;
  /** By value id: a sentence about the value, which is then also shown by the drawing "option-value". */
  readonly illustrated?: Readonly<Record<string, string>>;
  /** By value id: the drawing that shows the value; for live lists, with the customer's design on it. */
  readonly drawings?: Readonly<Record<string, string>>;
}

interface ProductDescription {
  readonly id: number;
  readonly groupId?: number;
  readonly name: string;
  /** Also names the presentation model. */
  readonly type: string;
  /** Millimetres. */
  readonly size: readonly [width: number, height: number];
  readonly dpi?: number;
  readonly tags: readonly string[];
  readonly description: string;
  /** The ids of the products that a design of this one can be turned into. */
  readonly conversionTargets?: readonly number[];
  readonly definitionId?: string;
  readonly editable?: boolean;
  readonly options?: readonly OptionDescription[];
  readonly dependentOption?: DependentOptionRecord;
  /** For one piece with the default options; before a reduction where there is one. */
  readonly price: number;
  readonly reducedFrom?: number;
  /** Options that multiply the price. */
  readonly multipliedBy?: readonly string[];
  readonly dependentPrices?: Pick<
    PriceCalculationRecord,
    "dependsOnOptions" | "dependentOptionPrices"
  >;
  readonly maximum?: number;
  readonly days?: readonly [minimum: number, maximum: number];
  /** Prints are priced by their total number. */
  readonly block?: boolean;
  /** No longer sold, but still known to saved designs. */
  readonly expired?: boolean;
  /** Milliseconds since 1970 until which the price holds. */
  readonly priceUntil?: number;
}

/** With fewer dots per inch, a print looks blurred at arm's length. */
const ENOUGH_DPI = 150;

export const dotsPerMetre = (dpi: number) => Math.round((dpi * 1000) / 25.4);

export const size = ([width, height]: readonly [number, number]): SizeRecord => ({ width, height });

export function buildProduct(product: ProductDescription): ProductRecord {
  const { id, dpi = 300, options = [], price, reducedFrom = null, multipliedBy = [] } = product;
  const formula: PriceFormulaRecord = {
    minQuantity: 1,
    addonStep: 1,
    basePrice: price,
    addonPrice: price,
    origBasePrice: reducedFrom,
    origAddonPrice: reducedFrom,
  };
  const info: PriceCalculationRecord = {
    productId: id,
    optionPrices: Object.fromEntries(
      options
        .map(({ id, values }) => [
          id,
          Object.fromEntries(
            values.flatMap(([value, , surcharge]) => (surcharge ? [[value, surcharge]] : [])),
          ),
        ])
        .filter(([, prices]) => Object.keys(prices as object).length > 0),
    ),
    multiplicatorOptions: multipliedBy,
    dependsOnOptions: [],
    dependentOptionPrices: {},
    ...product.dependentPrices,
    productPrice: null,
    priceFormulas: { formulas: [formula] },
    basePrice: price,
  };
  const defaults = Object.fromEntries(options.map(({ id, values }) => [id, values[0]?.[0] ?? ""]));
  const lowest = calculatePrice(info, defaults, 1);
  const varies = Object.keys(info.optionPrices).length > 0 || multipliedBy.length > 0;
  const [minimum, maximum] = product.days ?? [3, 5];

  return {
    id,
    groupId: product.groupId ?? id,
    name: keepTogether(product.name),
    orderMixId: 1,
    size: size(product.size),
    resolution: dotsPerMetre(dpi),
    // Below this share of the dots, a photo is called too small. Large prints may lack a tenth.
    coefficient: Math.min(0.9, ENOUGH_DPI / dpi),
    options: options.map(buildOption),
    tags: product.tags,
    dependentOption: product.dependentOption ?? null,
    quantityRestriction: {
      type: "STEP",
      minimum: 1,
      maximum: product.maximum ?? 99,
      stepSize: 1,
      allowedValues: [],
    },
    deliveryPeriod: { minimum, maximum },
    definitionId: product.definitionId ?? "",
    editable: product.editable ?? true,
    type: product.type,
    description: keepTogether(product.description),
    priceCalculationInfo: { [id]: info },
    conversionTargets: product.conversionTargets ?? null,
    productPrice: {
      price: lowest.price,
      originalPrice: lowest.originalPrice ?? lowest.price,
      fixed: !varies,
      displayType: product.block ? "BLOCK" : "SINGLE",
    },
    state: product.expired ? "EXPIRED" : "ACTIVE",
    productSelectionOptions: null,
    productSelectionDependentOption: null,
    priceExpirationTime: product.priceUntil ? { [id]: product.priceUntil } : {},
  };
}

function buildOption(option: OptionDescription): ProductOptionRecord {
  const { id, name, type = "COMBOBOX", values, upselling, illustrated, drawings } = option;
  const drawingOf = (valueId: string) => drawings?.[valueId] ?? `${id}-${valueId}`;
  return {
    id,
    name,
    description: null,
    type,
    extendedType: null,
    values: values.map(([valueId, name], sortIndex) => ({
      id: valueId,
      name: keepTogether(name),
      description: illustrated?.[valueId] ?? "",
      sortIndex,
      presentationImage:
        illustrated || drawings ? { c: presentationImage(drawingOf(valueId)) } : null,
      presentationStencils: type.startsWith("LIVE_")
        ? [{ c: presentationStencil(drawingOf(valueId)) }]
        : null,
    })),
    defaultValue: values[0]?.[0] ?? "",
    upselling: upselling !== undefined,
    hideOnCreation: type === "HIDDEN",
    hiddenInCart: option.hiddenInCart ?? false,
    viewBackground: null,
    presentationImage: null,
    messages: {
      title: { c: name },
      ...(upselling !== undefined && { title_upselling: { c: keepTogether(upselling) } }),
    },
    presentationModelMetaData: {},
  };
}
