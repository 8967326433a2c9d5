/*
 * Wraps the platform's `ImageData` and leaves encoding and turning to `remote`. The accessors
 * share one pixel buffer, so a change made through the bytes or the words shows in the other view
 * as well, while `clone` starts a buffer of its own. Encoded bytes come back through
 * `EncodedImage.create`, which picks the class by their content.
 */
import { cacheResult } from "@/zirca/cache";
import { createImage, createImageData, type ImageOptions } from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { EncodedImage } from "./EncodedImage";
import { remote } from "./remote";

export type EncoderOptions = Pick<ImageOptions, "encoderType" | "encoderOptions">;

/** The pixels of an image: red, green, blue and alpha, row by row from the top. */
export class DecodedImage {
  private readonly imageData: ImageData;

  constructor(imageData: ImageData);
  constructor(pixels: Uint8ClampedArray<ArrayBuffer>, width?: number, height?: number);
  /**
   * Width and height count for bare pixels alone: an `ImageData` brings its own and is kept, not
   * copied.
   */
  constructor(source: ImageData | Uint8ClampedArray<ArrayBuffer>, width = 0, height?: number) {
    this.imageData =
      source instanceof Uint8ClampedArray ? createImageData(source, width, height) : source;
  }

  clone(): DecodedImage {
    return new DecodedImage(this.getData().slice(), this.getWidth(), this.getHeight());
  }

  getWidth(): number {
    return this.imageData.width;
  }

  getHeight(): number {
    return this.imageData.height;
  }

  /** The pixels themselves, not a copy. */
  getData(): Uint8ClampedArray<ArrayBuffer> {
    return this.imageData.data as Uint8ClampedArray<ArrayBuffer>;
  }

  getImageData(): ImageData {
    return this.imageData;
  }

  /** One word a pixel over the same memory, in the platform's byte order. */
  @cacheResult
  getRGBAData(): Uint32Array<ArrayBuffer> {
    const { buffer, byteOffset, length } = this.getData();
    // Four bytes make a word: 2 × 2 pixels are 16 bytes and 4 words. The view throws unless
    // `byteOffset` is a multiple of 4.
    return new Uint32Array(buffer, byteOffset, length / 4);
  }

  toImage(options?: ImageOptions): HTMLImageElement {
    return createImage(this.imageData, options);
  }

  async encode({ encoderType, encoderOptions }: EncoderOptions = {}): Promise<EncodedImage> {
    const options = { encoderType, encoderOptions };
    return EncodedImage.create(await remote.encodeImage(this.imageData, options));
  }

  async orient(orientation: ExifOrientation): Promise<DecodedImage> {
    if (orientation === ExifOrientation.NORMAL || orientation === ExifOrientation.UNDEFINED) {
      // Nothing to turn, so the caller shares this object and its pixels.
      return this;
    }
    return new DecodedImage(await remote.orientImage(this.imageData, orientation));
  }
}
