/** One value that a selector offers. */
export class SelectorEntry {
  static {
    nuvel.register(this, "qem.portfolio.ui.SelectorEntry");
  }

  constructor(
    private readonly value: qem.portfolio.ProductOptionValue,
    private readonly priceDelta: number,
    private readonly priceDeltaString: string,
    private readonly productSize: nuvel.Dimension,
  ) {}

  getValue(): qem.portfolio.ProductOptionValue {
    return this.value;
  }

  /** For one piece, against what is chosen now. */
  getPriceDelta(): number {
    return this.priceDelta;
  }

  getPriceDeltaString(): string {
    return this.priceDeltaString;
  }

  getProductSize(): nuvel.Dimension {
    return this.productSize;
  }
}
