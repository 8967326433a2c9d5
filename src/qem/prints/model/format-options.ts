import type { OptionChoice } from "../../records/values";

type ProductOption = qem.portfolio.ProductOption;

export type OptionKind = "PRODUCT_SPECIFIC" | "PRINT_SPECIFIC";

/** Catalogues tell in one of two options whether a picture is cut to its format or printed whole. */
const ADJUSTMENTS = [
  { id: "autoAdjustment", cropping: "crop", extending: "extend" },
  { id: "crop", cropping: "true", extending: "false" },
] as const;

export const { getProductSpecificOptions } = qem.cart;

/** Whether the whole picture is printed, with borders where the format has another shape. */
export function isExtendingOptionActive(values: OptionChoice): boolean {
  return ADJUSTMENTS.some(({ id, extending }) => values[id] === extending);
}

/** Without a kind every option is of it. */
function isOfKind(optionId: string, kind?: OptionKind): boolean {
  return !kind || getProductSpecificOptions().includes(optionId) === (kind === "PRODUCT_SPECIFIC");
}

export function filterByKind(values: OptionChoice, kind?: OptionKind): Record<string, string> {
  return Object.fromEntries(Object.entries(values).filter(([id]) => isOfKind(id, kind)));
}

/** The options of a print product, each with one selected value. */
export class FormatOptions {
  static {
    nuvel.register(this, "qem.prints.FormatOptions");
  }

  static readonly PRODUCT_SPECIFIC = "PRODUCT_SPECIFIC";
  static readonly PRINT_SPECIFIC = "PRINT_SPECIFIC";

  private readonly selected: Record<string, string> = {};

  constructor(private readonly options: readonly ProductOption[]) {
    for (const option of options) {
      const value = option.getDefaultValue();
      if (value) this.selected[option.getId()] = value.getId();
    }
  }

  getSize(): number {
    return this.options.length;
  }

  getByIndex(index: number): ProductOption | undefined {
    return this.options[index];
  }

  getSelectedValue(option: ProductOption): qem.portfolio.ProductOptionValue | undefined {
    return option.getValue(this.selected[option.getId()]);
  }

  getSelectedOptionValues(kind?: OptionKind): Record<string, string> {
    return filterByKind(this.selected, kind);
  }

  /** Skips what the product doesn't offer. */
  setSelectedOptionValues(values: OptionChoice): this {
    for (const [id, valueId] of Object.entries(values)) {
      if (this.hasOptionValue(id, valueId)) this.selected[id] = valueId;
    }
    return this;
  }

  /** The options that the user sees. */
  getSelectedOptionsList(kind?: OptionKind): ProductOption[] {
    return this.options.filter((option) => !option.isHidden() && isOfKind(option.getId(), kind));
  }

  hasOption(id: string): boolean {
    return this.options.some((option) => option.getId() === id);
  }

  hasOptionValue(id: string, valueId: string): boolean {
    return this.options.some((option) => option.getId() === id && option.getValue(valueId));
  }

  /** The choice that makes a print be cut, or printed whole; null where the product has none. */
  findAdjustment(way: "cropping" | "extending"): OptionChoice | null {
    const offered = ADJUSTMENTS.filter((each) => this.hasOptionValue(each.id, each[way]));
    // One option is enough to extend, but to be cut none may extend.
    const needed = way === "extending" ? offered.slice(0, 1) : offered;
    return needed.length > 0
      ? Object.fromEntries(needed.map((each) => [each.id, each[way]]))
      : null;
  }

  hasExtendingOptionValue(): boolean {
    return this.findAdjustment("extending") !== null;
  }

  hasCroppingOptionValue(): boolean {
    return this.findAdjustment("cropping") !== null;
  }

  isExtendingOptionValueSelected(): boolean {
    return isExtendingOptionActive(this.selected);
  }

  clone(): FormatOptions {
    return new FormatOptions(this.options).setSelectedOptionValues(this.selected);
  }
}
