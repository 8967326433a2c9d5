import type { Dimension } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import { LocalizedString } from "@/nuvel/core/text/localized-string";
import { LocalizedPresentationResources } from "../presentation/localized-resources";
import { PresentationStencil } from "../presentation/resource";
import type { ProductOptionRecord, ProductOptionValueRecord } from "../records/catalogue";

/** How an option is offered to the user. */
export const ProductOptionType = {
  ADAPTIVE: "ADAPTIVE",
  COMBOBOX: "COMBOBOX",
  RADIO: "RADIO",
  LIST: "LIST",
  LIVE_LIST: "LIVE_LIST",
  SIZE_LIST: "SIZE_LIST",
  LIVE_SIZE_LIST: "LIVE_SIZE_LIST",
  HIDDEN: "HIDDEN",
} as const;
export type ProductOptionType = (typeof ProductOptionType)[keyof typeof ProductOptionType];

export class ProductOptionValue {
  static {
    register(this, "qem.portfolio.ProductOptionValue");
  }

  private readonly presentationImage: LocalizedPresentationResources | null;
  private readonly presentationStencils: readonly LocalizedPresentationResources[];

  constructor(private readonly record: ProductOptionValueRecord) {
    const { presentationImage, presentationStencils } = record;
    this.presentationImage =
      presentationImage && LocalizedPresentationResources.fromObject(presentationImage);
    this.presentationStencils = (presentationStencils ?? []).map(
      LocalizedPresentationResources.fromObject,
    );
  }

  getId(): string {
    return this.record.id;
  }

  getName(): string {
    return this.record.name;
  }

  getDescription(): string {
    return this.record.description;
  }

  getPresentationImage(): LocalizedPresentationResources | null {
    return this.presentationImage;
  }

  /** The stencil made for the product size nearest to the wanted one; without a size the first. */
  getPresentationStencil(size?: Dimension | null): LocalizedPresentationResources | null {
    if (!size) return this.presentationStencils[0] ?? null;
    let nearest: LocalizedPresentationResources | null = null;
    let smallest = Number.POSITIVE_INFINITY;
    for (const resources of this.presentationStencils) {
      const stencil = resources.getResource();
      if (!(stencil instanceof PresentationStencil)) continue;
      const { width, height } = stencil.getSize().toObject();
      const distance = Math.max(
        Math.abs(width - size.getWidth()),
        Math.abs(height - size.getHeight()),
      );
      if (distance < smallest) {
        smallest = distance;
        nearest = resources;
      }
    }
    return nearest;
  }

  toObject(): ProductOptionValueRecord {
    return this.record;
  }

  /** The order in which values are kept and shown. */
  static compare(a: ProductOptionValue, b: ProductOptionValue): number {
    return a.record.sortIndex - b.record.sortIndex;
  }

  static fromObject(record: ProductOptionValueRecord): ProductOptionValue {
    return new ProductOptionValue(record);
  }

  static fromObjects(records: readonly ProductOptionValueRecord[]): ProductOptionValue[] {
    return records.map(ProductOptionValue.fromObject);
  }
}

/** Something that the customer chooses about a product, such as its format or paper. */
export class ProductOption {
  static {
    register(this, "qem.portfolio.ProductOption");
  }

  private readonly values: readonly ProductOptionValue[];
  private readonly valuesById: ReadonlyMap<string, ProductOptionValue>;

  constructor(
    private readonly id: string,
    private readonly name: string,
    private readonly description: string | null,
    private readonly type: ProductOptionType,
    private readonly extendedType: ProductOptionType | null,
    values: readonly ProductOptionValue[],
    private readonly defaultValue: string,
    private readonly upselling: boolean,
    private readonly hideOnCreation: boolean,
    private readonly viewBackground: LocalizedPresentationResources | null,
    private readonly presentationImage: LocalizedPresentationResources | null,
    private readonly messages: Readonly<Record<string, LocalizedString>>,
    private readonly presentationModelMetaData: Readonly<Record<string, unknown>> = {},
    private readonly hiddenInCart = false,
  ) {
    this.values = values.toSorted(ProductOptionValue.compare);
    this.valuesById = indexById(this.values);
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getDescription(): string | null {
    return this.description;
  }

  getType(): ProductOptionType {
    return this.type;
  }

  /** Wins over the type where the option is offered once more before the order. */
  getExtendedType(): ProductOptionType | null {
    return this.extendedType;
  }

  getValues(): readonly ProductOptionValue[] {
    return this.values;
  }

  getValue(id: string): ProductOptionValue | undefined {
    return this.valuesById.get(id);
  }

  /** The first value when the named one is no longer sold. */
  getDefaultValue(): ProductOptionValue | undefined {
    return this.getValue(this.defaultValue) ?? this.values[0];
  }

  isUpselling(): boolean {
    return this.upselling;
  }

  isHideOnCreation(): boolean {
    return this.hideOnCreation;
  }

  isHiddenInCart(): boolean {
    return this.hiddenInCart;
  }

  isHidden(): boolean {
    return this.type === ProductOptionType.HIDDEN;
  }

  getPresentationImage(): LocalizedPresentationResources | null {
    return this.presentationImage;
  }

  getViewBackground(): LocalizedPresentationResources | null {
    return this.viewBackground;
  }

  getPresentationModelMetaData(): Readonly<Record<string, unknown>> {
    return this.presentationModelMetaData;
  }

  /** "title", "description" or one of these with "_upselling"; undefined when the option has no such text. */
  getMessage(name: string): string | undefined {
    return Object.hasOwn(this.messages, name) ? this.messages[name]?.get() : undefined;
  }

  /**
   * Whether another value is worth offering before the order: it costs more, doesn't shrink the product and
   * doesn't enlarge it beyond what the pictures allow.
   */
  isUpsellingCandidate(
    maxScale: number,
    widthRatio: number,
    heightRatio: number,
    deltaPrice: number,
  ): boolean {
    const isLargeEnough = widthRatio >= 1 && heightRatio >= 1;
    return deltaPrice > 0 && isLargeEnough && Math.max(widthRatio, heightRatio) <= maxScale;
  }

  toObject(): ProductOptionRecord {
    return {
      id: this.id,
      name: this.name,
      description: this.description,
      type: this.type,
      extendedType: this.extendedType,
      values: this.values.map((value) => value.toObject()),
      defaultValue: this.defaultValue,
      upselling: this.upselling,
      hideOnCreation: this.hideOnCreation,
      hiddenInCart: this.hiddenInCart,
      viewBackground: this.viewBackground?.toObject() ?? null,
      presentationImage: this.presentationImage?.toObject() ?? null,
      messages: Object.fromEntries(
        Object.entries(this.messages).map(([name, texts]) => [name, texts.toObject()]),
      ),
      presentationModelMetaData: this.presentationModelMetaData,
    };
  }

  static fromObject(record: ProductOptionRecord): ProductOption {
    const { viewBackground, presentationImage } = record;
    return new ProductOption(
      record.id,
      record.name,
      record.description ?? null,
      record.type,
      record.extendedType ?? null,
      ProductOptionValue.fromObjects(record.values),
      record.defaultValue,
      Boolean(record.upselling),
      Boolean(record.hideOnCreation),
      viewBackground ? LocalizedPresentationResources.fromObject(viewBackground) : null,
      presentationImage ? LocalizedPresentationResources.fromObject(presentationImage) : null,
      LocalizedString.fromNamedObjects(record.messages),
      record.presentationModelMetaData ?? {},
      Boolean(record.hiddenInCart),
    );
  }

  static fromObjects(records: readonly ProductOptionRecord[]): ProductOption[] {
    return records.map(ProductOption.fromObject);
  }
}

/** Of two with the same id the first is found. */
export function indexById<T extends { getId(): string }>(
  items: readonly T[],
): ReadonlyMap<string, T> {
  return new Map(items.toReversed().map((item) => [item.getId(), item]));
}
