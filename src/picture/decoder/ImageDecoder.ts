import type { Bytes } from "@/imaging/Bytes";
import type { ImageSupport } from "@/imaging/icc/ImageSupport";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { loadImage } from "@/zirca/graphics";
import type { ExifOrientation } from "@/zirca/math/ExifOrientation";
import type { ColorType, IccInfo } from "./icc";

export interface Chromaticity {
  readonly x: number;
  readonly y: number;
}

/** What the header of an image file tells. Each kind of file fills in what it knows. */
export interface ImageInfo {
  readonly type: string;
  /** The size as stored, before the orientation is applied. */
  readonly width: number;
  readonly height: number;
  readonly orientation: ExifOrientation;
  readonly thumbnailOrientation: ExifOrientation;
  readonly creationDate?: Date;
  readonly colorType?: ColorType;
  readonly alphaChannel?: boolean;
  readonly iccInfo?: IccInfo;
  readonly iccProfile?: Bytes;
  readonly support: ImageSupport;
  /** The estimated quality of a JPEG, from 0 to 100. */
  readonly quality?: number;
  readonly gamma?: number;
  readonly chromaticities?: Readonly<Record<"white" | "red" | "green" | "blue", Chromaticity>>;
  readonly sRgbRenderingIntent?: number;
}

/** Reads one kind of image file. */
export abstract class ImageDecoder {
  protected readonly dataView: ExtendedDataView;

  constructor(protected readonly data: Bytes) {
    this.dataView = new ExtendedDataView(data);
  }

  /** A decoder for the bytes, or null when they are no file of this kind. */
  static create(_data: Bytes): ImageDecoder | null {
    return null;
  }

  abstract readInfo(): Promise<ImageInfo>;

  /** Decodes the image as it is stored, whatever its orientation. The size is only a hint. */
  readImage(_size?: number): Promise<HTMLImageElement> {
    return loadImage(this.data);
  }
}

export type ImageDecoderClass = Pick<typeof ImageDecoder, "create">;

const decoders: { readonly priority: number; readonly decoder: ImageDecoderClass }[] = [];

/** Registers a decoder. Those of a higher priority are asked first. */
export function imageDecoder(priority: number) {
  return (decoder: ImageDecoderClass): void => {
    decoders.push({ priority, decoder });
    decoders.sort((a, b) => b.priority - a.priority);
  };
}

export function getImageDecoders(): ImageDecoderClass[] {
  return decoders.map(({ decoder }) => decoder);
}
