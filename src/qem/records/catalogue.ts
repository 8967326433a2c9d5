import type { LocalizedPresentationRecord } from "./presentation";
import type { LocalizedText, SizeRecord } from "./values";

const WORKFLOW = "option_tag.tagproductcreationworkflow:";

export const ProductTag = {
  PRINT: "product_type.print",
  POSTER: "product_type.poster",
  PHOTOBOOK: "product_type.photobook",
  CALENDAR: "product_type.calendar",
  COMPOSITION_PRODUCT: "qem_metadata.composition_product",
  PHOTO_PRODUCT: "qem_metadata.photo_product",
  /** Prints whose length follows the photo; the product's size is the longest. */
  VARIABLE_FORMAT: "qem_metadata.variable_format",
  /** The print format that an order shows first. */
  DEFAULT_FORMAT: "qem_metadata.default_format",
  TENZO_PRODUCT: "qem_metadata.tenzo_product",
  APPLY_FIRST_LAYOUT: `${WORKFLOW}applyfirstlayout`,
  COMPOSER_MULTI_PAGE_SIMPLE: `${WORKFLOW}composermultipagesimple`,
  COMPOSER_WALL_DECOR: `${WORKFLOW}composerwalldecor`,
} as const;

export type ProductOptionTypeName =
  | "ADAPTIVE"
  | "COMBOBOX"
  | "RADIO"
  | "LIST"
  | "LIVE_LIST"
  | "SIZE_LIST"
  | "LIVE_SIZE_LIST"
  | "HIDDEN";

export interface ProductOptionValueRecord {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  /** Values are kept and shown in ascending order of this. */
  readonly sortIndex: number;
  readonly presentationImage: LocalizedPresentationRecord | null;
  readonly presentationStencils: readonly LocalizedPresentationRecord[] | null;
}

export interface ProductOptionRecord {
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
  readonly type: ProductOptionTypeName;
  readonly extendedType: ProductOptionTypeName | null;
  readonly values: readonly ProductOptionValueRecord[];
  readonly defaultValue: string;
  readonly upselling: boolean;
  readonly hideOnCreation: boolean;
  readonly hiddenInCart: boolean;
  readonly viewBackground: LocalizedPresentationRecord | null;
  readonly presentationImage: LocalizedPresentationRecord | null;
  /** "title", "description", "title_upselling", "description_upselling". */
  readonly messages: Readonly<Record<string, LocalizedText>>;
  readonly presentationModelMetaData: Readonly<Record<string, unknown>>;
}

export interface QuantityRestrictionRecord {
  readonly type: "NONE" | "STEP" | "FIXED_VALUES";
  readonly minimum: number;
  readonly maximum: number;
  readonly stepSize: number;
  readonly allowedValues: readonly number[];
}

/** Working days. */
export interface DeliveryPeriodRecord {
  readonly minimum: number;
  readonly maximum: number;
}

export type ProductState = "ACTIVE" | "EXPIRED";

export interface DependentOptionRecord {
  readonly id: string;
  readonly values: readonly DependentOptionValueRecord[];
  readonly dependentOption: DependentOptionRecord | null;
}

export interface DependentOptionValueRecord {
  readonly id: string;
  readonly dependentOption: DependentOptionRecord | null;
  readonly productName: string | null;
  readonly productDescription: string | null;
  readonly size: SizeRecord | null;
  readonly resolution: number | null;
  readonly coefficient: number | null;
  readonly quantityRestriction: QuantityRestrictionRecord | null;
  readonly deliveryPeriod: DeliveryPeriodRecord | null;
  readonly productDefinitionId: string | null;
  readonly productId: number | null;
  readonly productState: ProductState | null;
}

export interface ProductPriceRecord {
  readonly price: number;
  /** The price before a reduction; equal to `price` without one. */
  readonly originalPrice: number;
  /** False: the lowest of several prices, shown as a "from" price. */
  readonly fixed: boolean;
  /** "BLOCK": all prints of one format are priced together, by their total number. */
  readonly displayType: "SINGLE" | "BLOCK";
}

export interface PriceFormulaRecord {
  readonly minQuantity: number;
  readonly addonStep: number;
  readonly basePrice: number;
  readonly addonPrice: number;
  readonly origBasePrice: number | null;
  readonly origAddonPrice: number | null;
}

export interface PriceCalculationRecord {
  readonly productId: number;
  /** Surcharge for one piece by option id and value id. */
  readonly optionPrices: Readonly<Record<string, Readonly<Record<string, number>>>>;
  /** Options whose chosen value multiplies the price. */
  readonly multiplicatorOptions: readonly string[];
  readonly dependsOnOptions: readonly string[];
  /**
   * Surcharge of an option for one piece, by option id and by the chosen values of
   * `dependsOnOptions` joined with ",".
   */
  readonly dependentOptionPrices: Readonly<Record<string, Readonly<Record<string, number>>>>;
  readonly productPrice: ProductPriceRecord | null;
  readonly priceFormulas: { readonly formulas: readonly PriceFormulaRecord[] } | null;
  readonly basePrice: number | null;
}

export interface ProductRecord {
  readonly id: number;
  readonly groupId: number | null;
  readonly name: string;
  readonly orderMixId: number;
  /** Millimetres. */
  readonly size: SizeRecord;
  /** Dots per metre. */
  readonly resolution: number;
  readonly coefficient: number;
  readonly options: readonly ProductOptionRecord[];
  readonly tags: readonly string[];
  readonly dependentOption: DependentOptionRecord | null;
  readonly quantityRestriction: QuantityRestrictionRecord;
  readonly deliveryPeriod: DeliveryPeriodRecord;
  readonly definitionId: string;
  readonly editable: boolean;
  /** Names the presentation model. */
  readonly type: string;
  readonly description: string;
  /** By the product id of the variant that the options choose. */
  readonly priceCalculationInfo: Readonly<Record<string, PriceCalculationRecord>>;
  readonly conversionTargets: unknown;
  readonly productPrice: ProductPriceRecord;
  readonly state: ProductState;
  readonly productSelectionOptions: readonly ProductOptionRecord[] | null;
  readonly productSelectionDependentOption: DependentOptionRecord | null;
  readonly priceExpirationTime: Readonly<Record<string, number>>;
}

export interface CategoryRecord {
  /** Without a dot: the branding matches categories by it. */
  readonly name: string;
  readonly title: string;
  readonly description: string;
  readonly productIds: readonly number[];
}

export interface CatalogueRecord {
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly products: readonly ProductRecord[];
  readonly tagProductIds?: Readonly<Record<string, readonly number[]>>;
  readonly categories: readonly CategoryRecord[];
}

/** Replaces the members of the same names in the catalogue's product. */
export interface PriceRecord {
  readonly id: number;
  readonly state: ProductState;
  /** Option ids. */
  readonly options: readonly string[];
  readonly dependentOption: DependentOptionRecord | null;
  readonly deliveryPeriod: DeliveryPeriodRecord;
  readonly priceCalculationInfo: Readonly<Record<string, PriceCalculationRecord>>;
  readonly productPrice: ProductPriceRecord | null;
  readonly priceExpirationTime: Readonly<Record<string, number>>;
}

export interface PricePortfolioRecord {
  readonly version: string;
  /** Milliseconds since 1970; absent when the prices hold until the next version. */
  readonly expirationTime?: number;
  readonly products: readonly PriceRecord[];
}
