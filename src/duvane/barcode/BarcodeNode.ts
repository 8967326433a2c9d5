import type { Barcode } from "./Barcode";
import { CodeNode } from "./CodeNode";

export class BarcodeNode extends CodeNode<Barcode> {
  constructor(width: number, height: number, barcode: Barcode | null = null) {
    super(width, height, barcode, "barcode");
  }

  getBarcode(): Barcode | null {
    return this.getModel();
  }

  setBarcode(barcode: Barcode | null): this {
    return this.setModel(barcode);
  }
}
