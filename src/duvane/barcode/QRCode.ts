import qrcode from "qrcode-generator";
import { Color, RGBColor } from "@/zirca/Color";
import { createImage, createImageData } from "@/zirca/graphics";
import { CodeModel } from "./CodeModel";

type Version = Parameters<typeof qrcode>[0];
type ErrorCorrectionLevel = Parameters<typeof qrcode>[1];

export interface QRCodeJSON {
  readonly data?: string;
  /** Left out for 0. */
  readonly type?: number;
  /** Left out for "M". */
  readonly errorCorrectionLevel?: string;
  /** Left out for black. */
  readonly color?: string;
}

const DEFAULT_LEVEL = "M";
const BLACK = new RGBColor(0, 0, 0);

// By itself the generator cuts every character down to a byte.
qrcode.stringToBytes = (text) => [...new TextEncoder().encode(text)];

/** A QR code without a margin, one pixel a module. */
export class QRCode extends CodeModel {
  constructor(
    data = "",
    /** The version of the symbol, 1 to 40; 0 takes the smallest that holds the data. */
    private type = 0,
    /** "L", "M", "Q" or "H". */
    private errorCorrectionLevel = DEFAULT_LEVEL,
    color: Color = BLACK,
  ) {
    super(data, color);
  }

  static fromJSON(json: QRCodeJSON): QRCode {
    const color = json.color === undefined ? undefined : Color.fromJSON(json.color);
    return new QRCode(json.data, json.type, json.errorCorrectionLevel, color);
  }

  toJSON(): QRCodeJSON {
    const { type, errorCorrectionLevel } = this;
    return {
      data: this.getData(),
      ...(type !== 0 && { type }),
      ...(errorCorrectionLevel !== DEFAULT_LEVEL && { errorCorrectionLevel }),
      ...(!this.getColor().equals(BLACK) && { color: this.getColor().toJSON() }),
    };
  }

  getType(): number {
    return this.type;
  }

  setType(type: number): this {
    if (type === this.type) return this;
    this.type = type;
    return this.change();
  }

  getErrorCorrectionLevel(): string {
    return this.errorCorrectionLevel;
  }

  setErrorCorrectionLevel(level: string): this {
    if (level === this.errorCorrectionLevel) return this;
    this.errorCorrectionLevel = level;
    return this.change();
  }

  protected override hasSameSettings(other: QRCode): boolean {
    return other.type === this.type && other.errorCorrectionLevel === this.errorCorrectionLevel;
  }

  protected override render(): HTMLImageElement {
    const symbol = qrcode(this.type as Version, this.errorCorrectionLevel as ErrorCorrectionLevel);
    symbol.addData(this.getData());
    symbol.make();

    const size = symbol.getModuleCount();
    const pixels = createImageData(size, size);
    const color = this.getColor().toRGBA();
    const dark = [color.getRed(), color.getGreen(), color.getBlue(), color.getAlpha()];
    for (let row = 0; row < size; row++) {
      for (let column = 0; column < size; column++) {
        if (!symbol.isDark(row, column)) continue;
        const channels = dark.map((channel) => 255 * channel);
        pixels.data.set(channels, 4 * (row * size + column));
      }
    }
    return createImage(pixels);
  }
}
