import type {
  DependentOptionRecord,
  DependentOptionValueRecord,
  ProductOptionRecord,
  ProductRecord,
} from "../records/catalogue";

/** The records of a catalogue with only what a test is about. */

export const optionRecord = (
  id: string,
  valueIds: readonly string[],
  members: Partial<ProductOptionRecord> = {},
): ProductOptionRecord => ({
  id,
  name: id,
  description: null,
  type: "COMBOBOX",
  extendedType: null,
  values: valueIds.map((valueId, sortIndex) => ({
    id: valueId,
    name: valueId,
    description: "",
    sortIndex,
    presentationImage: null,
    presentationStencils: null,
  })),
  defaultValue: valueIds[0] ?? "",
  upselling: false,
  hideOnCreation: false,
  hiddenInCart: false,
  viewBackground: null,
  presentationImage: null,
  messages: {},
  presentationModelMetaData: {},
  ...members,
});

export const variantRecord = (
  id: string,
  members: Partial<DependentOptionValueRecord> = {},
): DependentOptionValueRecord => ({
  id,
  dependentOption: null,
  productName: null,
  productDescription: null,
  size: null,
  resolution: null,
  coefficient: null,
  quantityRestriction: null,
  deliveryPeriod: null,
  productDefinitionId: null,
  productId: null,
  productState: null,
  ...members,
});

export const levelRecord = (
  id: string,
  values: readonly DependentOptionValueRecord[],
  dependentOption: DependentOptionRecord | null = null,
): DependentOptionRecord => ({ id, values, dependentOption });

export const productRecord = (members: Partial<ProductRecord> = {}): ProductRecord => ({
  id: 1,
  groupId: null,
  name: "Book",
  orderMixId: 1,
  size: { width: 200, height: 100 },
  resolution: 11811,
  coefficient: 1,
  options: [],
  tags: [],
  dependentOption: null,
  quantityRestriction: { type: "NONE", minimum: 1, maximum: 99, stepSize: 1, allowedValues: [] },
  deliveryPeriod: { minimum: 3, maximum: 5 },
  definitionId: "own",
  editable: true,
  type: "book",
  description: "",
  priceCalculationInfo: {},
  conversionTargets: null,
  productPrice: { price: 10, originalPrice: 10, fixed: true, displayType: "SINGLE" },
  state: "ACTIVE",
  productSelectionOptions: null,
  productSelectionDependentOption: null,
  priceExpirationTime: {},
  ...members,
});
