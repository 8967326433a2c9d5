import { Barcode } from "@/duvane/barcode/Barcode";
import { BarcodeNode } from "@/duvane/barcode/BarcodeNode";
import { QRCode } from "@/duvane/barcode/QRCode";
import { QRCodeNode } from "@/duvane/barcode/QRCodeNode";
import { RGBColor } from "@/zirca/Color";
import { getDefaultFont } from "@/zirca/font/Font";
import { Insets } from "@/zirca/math/Insets";
import type { BarcodeArea } from "../../model/areas/BarcodeArea";
import { ViewAreaNode } from "./ViewAreaNode";
import type { ViewNode } from "./ViewNode";

/** Scanners need white around a code. In millimetres. */
const QUIET_ZONE = new Insets(2);

/** Draws a barcode or a QR code on white. */
export class BarcodeAreaNode extends ViewAreaNode<BarcodeArea> {
  constructor(viewNode: ViewNode, area: BarcodeArea) {
    super(viewNode, area);
    const width = area.getTargetArea().getWidth();
    const height = area.getTargetArea().getHeight();
    const type = area.getType();
    const value = area.getValue();
    const node =
      type === "qr"
        ? new QRCodeNode(width, height, new QRCode(value))
        : new BarcodeNode(width, height, new Barcode(value, type).setFont(getDefaultFont()));
    node.setPadding(QUIET_ZONE);
    node.setBackgroundColor(new RGBColor(1, 1, 1));
    this.placeCentered(node);
  }
}
