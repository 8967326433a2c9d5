import { IllegalArgumentError } from "@/zirca/errors";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { ViewArea, type ViewAreaArgs } from "./ViewArea";

const SAMPLE_VALUES = new Map([
  ["ean8", "1234567"],
  ["ean13", "123456789012"],
  ["qr", "1234567890"],
]);

/** The code by which production tells products apart. Before there is one, a sample stands in. */
export class BarcodeArea extends ViewArea {
  private readonly value: string;

  constructor(
    targetArea: Rectangle,
    private readonly type: string,
    value: string | null = null,
    ...args: ViewAreaArgs
  ) {
    super(targetArea, ...args);
    const shown = value ?? SAMPLE_VALUES.get(type);
    if (shown === undefined) throw new IllegalArgumentError(`Unsupported barcode type: ${type}`);
    this.value = shown;
  }

  /** "ean8", "ean13" or "qr". */
  getType(): string {
    return this.type;
  }

  getValue(): string {
    return this.value;
  }
}
