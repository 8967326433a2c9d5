import { equals } from "@/zirca/array";
import { encodeBase64 } from "@/zirca/base64";
import { IOError } from "@/zirca/errors";
import {
  createImage,
  createImageBitmapLike,
  type ImageBitmapLike,
  type ImageOptions,
} from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { isEqual } from "@/zirca/protocols";
import type { Bytes } from "./Bytes";
import { DecodedImage } from "./DecodedImage";
import { remote } from "./remote";
import type { DecodeOptions } from "./workerFunctions";

export interface EncodedImageKind {
  new (data: Bytes): EncodedImage;
  /** Whether the bytes are a file of this kind. */
  accepts(data: Uint8Array): boolean;
}

export interface ConvertOptions extends ImageOptions {
  /** The turn to apply: the result carries no metadata that could tell it. */
  readonly orientation?: ExifOrientation;
}

const kinds: EncodedImageKind[] = [];

/** Registers a kind of image file. Bytes are offered to the kinds in the order of their definition. */
export function encodedImage(kind: EncodedImageKind): void {
  kinds.push(kind);
}

/** An image file in memory, with what its container tells without decoding it. */
export abstract class EncodedImage {
  /** 100 dots per inch, in dots per metre. */
  protected static readonly DEFAULT_RESOLUTION = 10000 / 2.54;

  constructor(protected data: Bytes) {}

  static create(data: Bytes): EncodedImage {
    const kind = kinds.find((candidate) => candidate.accepts(data));
    if (kind === undefined) {
      throw new IOError("No image implementation found for given encoded image data");
    }
    return new kind(data);
  }

  abstract getMimeType(): string;
  abstract getWidth(): number;
  abstract getHeight(): number;

  equals(other: unknown): boolean {
    return isEqual(this, other, ({ data }) => equals(this.data, data));
  }

  /** The bytes themselves, not a copy. */
  getData(): Bytes {
    return this.data;
  }

  getSize(): number {
    return this.data.length;
  }

  /** In dots per metre. */
  getResolutionX(): number {
    return EncodedImage.DEFAULT_RESOLUTION;
  }

  getResolutionY(): number {
    return EncodedImage.DEFAULT_RESOLUTION;
  }

  getExifOrientation(): ExifOrientation {
    return ExifOrientation.UNDEFINED;
  }

  getCreationDate(): Date | null {
    return null;
  }

  toBlob(): Blob {
    return new Blob([this.data], { type: this.getMimeType() });
  }

  toFile(fileName: string, lastModified = Date.now()): File {
    return new File([this.data], fileName, { type: this.getMimeType(), lastModified });
  }

  toDataURL(): string {
    return `data:${this.getMimeType()};base64,${encodeBase64(this.data)}`;
  }

  /** The caller revokes the URL when it is no longer needed. */
  toObjectURL(): string {
    return URL.createObjectURL(this.toBlob());
  }

  toImageBitmapLike(): Promise<ImageBitmapLike> {
    return createImageBitmapLike(this.data);
  }

  async toImage(): Promise<HTMLImageElement> {
    return createImage(this.toDataURL());
  }

  async decode(options: DecodeOptions = {}): Promise<DecodedImage> {
    const size = { width: this.getWidth(), height: this.getHeight() };
    return new DecodedImage(await remote.decodeImage(this.data, { ...options, ...size }));
  }

  /** A new file of the decoded image, by default of the same kind. It has no metadata. */
  async convert(options: ConvertOptions = {}): Promise<EncodedImage> {
    const encoderType = this.getMimeType();
    return EncodedImage.create(await remote.resizeImage(this.data, { encoderType, ...options }));
  }
}
