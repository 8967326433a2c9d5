import type { Print } from "../model/print";

export class PrintsOptionValue {
  static {
    nuvel.register(this, "qem.prints.PrintsOptionValue");
  }

  constructor(
    readonly id: string,
    readonly name: string,
    readonly selected: boolean,
    /** Stands for the different values of several prints. */
    readonly mixed = false,
    readonly notAvailable = false,
  ) {}
}

/** One option of the catalogue, seen across several prints. */
export class PrintsProductOption {
  static {
    nuvel.register(this, "qem.prints.PrintsProductOption");
  }

  readonly id: string;
  readonly name: string;
  values: readonly PrintsOptionValue[] = [];

  constructor(
    private readonly option: qem.portfolio.ProductOption,
    readonly prints: readonly Print[],
  ) {
    this.id = option.getId();
    this.name = option.getName();
    this.initValues();
  }

  initValues(): void {
    const items = this.prints.map((print) => print.getPhotoCartItem());
    const chosen = new Set(items.map((item) => item.getOptions()[this.id]));
    const isMixed = chosen.size > 1;
    const isEnhancementBarred =
      this.id === "imageEnhancement" &&
      items.some((item) => item.hasFilters() || item.isExtendingOptionActive());
    const values = this.option.getValues().map((value) => {
      const id = value.getId();
      const isBarred = isEnhancementBarred && id === "true";
      return new PrintsOptionValue(
        id,
        value.getName(),
        !isMixed && chosen.has(id),
        false,
        isBarred,
      );
    });
    if (isMixed) {
      const name = nuvel.message("qem.prints.printsOptionsValue.mixed");
      values.push(new PrintsOptionValue("", name, true, true));
    }
    this.values = values;
  }

  getSelectedValue(): PrintsOptionValue | null {
    return this.values.find((value) => value.selected) ?? null;
  }
}
