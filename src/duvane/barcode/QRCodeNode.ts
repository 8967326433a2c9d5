import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { CodeNode } from "./CodeNode";
import type { QRCode } from "./QRCode";

export class QRCodeNode extends CodeNode<QRCode> {
  constructor(width: number, height: number, qrCode: QRCode | null = null) {
    super(width, height, qrCode, "QR Code");
  }

  getQRCode(): QRCode | null {
    return this.getModel();
  }

  setQRCode(qrCode: QRCode | null): this {
    return this.setModel(qrCode);
  }

  protected override drawSymbol(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    image: HTMLImageElement,
  ): void {
    // Modules stay sharp squares as soon as each covers a pixel.
    if (
      this.getWidth() * transform.getScaleX() >= image.width ||
      this.getHeight() * transform.getScaleY() >= image.height
    ) {
      context.imageSmoothingEnabled = false;
    }
    super.drawSymbol(context, transform, image);
  }
}
