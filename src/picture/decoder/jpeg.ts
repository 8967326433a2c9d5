import type { Bytes } from "@/imaging/Bytes";
import { ImageSupport } from "@/imaging/icc/ImageSupport";
import { hasJPEGSignature, isFrameHeaderMarker, JPEGMarker } from "@/imaging/jpeg/JPEGMarker";
import {
  estimateJPEGQuality,
  parseJPEGQuantizationTables,
  type QuantizationTable,
  type QuantizationTables,
} from "@/imaging/jpeg/quality";
import { concatArrays } from "@/zirca/array";
import { Queue } from "@/zirca/async";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { fromUTF8 } from "@/zirca/string";
import { ImageDecoder, type ImageInfo, imageDecoder } from "./ImageDecoder";
import { ColorType, getIccInfo, isIccSupportedInAllBrowsers } from "./icc";
import { TiffDataView } from "./TiffDataView";

const EXIF_MARKER = "Exif\0\0";
const ICC_MARKER = "ICC_PROFILE";
const ADOBE_MARKER = "Adobe";

const ORIENTATION = 0x0112;
const EXIF_POINTER = 0x8769;
const DATE_TIME_ORIGINAL = 0x9003;
const PIXEL_X_DIMENSION = 0xa002;
const PIXEL_Y_DIMENSION = 0xa003;

interface ExifLocation {
  /** Where the segment begins in the file. */
  readonly index: number;
  readonly length: number;
  readonly bigEndian: boolean;
  readonly buffer: ArrayBufferLike;
  /** Writes a new image size into the file's bytes, as far as the EXIF data have one. */
  setDimension(dimension: DimensionLike): void;
}

export interface JpegMetaData {
  width: number;
  height: number;
  orientation: ExifOrientation;
  creationDate?: Date;
  samplePrecision?: number;
  imageComponents?: number;
  exif?: ExifLocation;
  /** In the order of the file. */
  readonly iccChunks: { readonly sequence: number; readonly data: Bytes }[];
  adobe?: {
    readonly dctEncodeVersion: number;
    readonly flags: readonly [number, number];
    readonly colorTransform: number;
  };
  readonly quantizationTables: (QuantizationTable | undefined)[];
}

export interface JpegInfoOptions {
  readonly returnIccProfile?: boolean;
}

/** Decoding takes much memory, so it happens one by one. */
const queue = new Queue(1);

/** Reads the segments of a JPEG file up to its first scan. */
@imageDecoder(20)
export class JpegImageDecoder extends ImageDecoder {
  static override create(data: Bytes): ImageDecoder | null {
    return hasJPEGSignature(data) ? new JpegImageDecoder(data) : null;
  }

  override readImage(size?: number): Promise<HTMLImageElement> {
    return queue.add(() => super.readImage(size));
  }

  async readInfo({ returnIccProfile = false }: JpegInfoOptions = {}): Promise<ImageInfo> {
    const metaData = createMetaData();
    this.readMetaData(0, metaData);

    const chunks = metaData.iccChunks.toSorted((a, b) => a.sequence - b.sequence);
    const profile =
      chunks.length > 0 ? concatArrays(...chunks.map((chunk) => chunk.data)) : undefined;
    const iccInfo = profile && getIccInfo(profile);
    const colorType = getColorType(metaData) ?? iccInfo?.dataSpace ?? ColorType.RGB;
    const isDoubtful =
      colorType === ColorType.CMYK ||
      (iccInfo !== undefined &&
        (colorType === ColorType.GRAY || !isIccSupportedInAllBrowsers(iccInfo)));
    const { width, height, orientation, creationDate, quantizationTables } = metaData;
    return {
      type: "image/jpeg",
      width,
      height,
      orientation,
      thumbnailOrientation: ExifOrientation.UNDEFINED,
      creationDate,
      colorType,
      alphaChannel: false,
      iccInfo,
      iccProfile: returnIccProfile ? profile : undefined,
      support: isDoubtful ? ImageSupport.MaybeWrongColors : ImageSupport.FullSupport,
      quality: quantizationTables.length > 0 ? getImageQuality(quantizationTables) : undefined,
    };
  }

  /** Walks from one marker to the next. */
  readMetaData(index: number, metaData: JpegMetaData): void {
    for (let position = index; ; ) {
      if (this.data[position] !== 0xff) {
        throw new Error(`Not a JPEG chunk at index ${position}`);
      }
      const marker: JPEGMarker = this.dataView.getUint8(position + 1);
      if (marker === JPEGMarker.EOI || marker === JPEGMarker.SOS) return;
      position += 2;
      if (marker >= JPEGMarker.RST0 && marker <= JPEGMarker.SOI) continue;

      const length = this.dataView.getUint16(position);
      this.readSegment(marker, position + 2, length - 2, metaData);
      position += length;
    }
  }

  private readSegment(
    marker: JPEGMarker,
    start: number,
    length: number,
    metaData: JpegMetaData,
  ): void {
    const view = this.dataView;
    const startsWith = (text: string) =>
      fromUTF8(this.data.subarray(start, start + text.length)) === text;

    if (isFrameHeaderMarker(marker)) {
      metaData.samplePrecision = view.getUint8(start);
      metaData.height = view.getUint16(start + 1);
      metaData.width = view.getUint16(start + 3);
      metaData.imageComponents = view.getUint8(start + 5);
    } else if (marker === JPEGMarker.APP1 && length > 6 && startsWith(EXIF_MARKER)) {
      this.readExif(start + 6, length - 6, metaData);
    } else if (marker === JPEGMarker.APP2 && length >= 14 && startsWith(ICC_MARKER)) {
      const data = this.data.subarray(start + 14, start + length);
      metaData.iccChunks.push({ sequence: view.getUint8(start + 12), data });
    } else if (marker === JPEGMarker.APP14 && length >= 12 && startsWith(ADOBE_MARKER)) {
      metaData.adobe = {
        dctEncodeVersion: view.getUint16(start + 5),
        flags: [view.getUint16(start + 7), view.getUint16(start + 9)],
        colorTransform: view.getUint8(start + 11),
      };
    } else if (marker === JPEGMarker.DQT) {
      const tables = parseJPEGQuantizationTables(
        new ExtendedDataView(this.data.subarray(start)),
        length,
      );
      tables.forEach((table, number) => {
        metaData.quantizationTables[number] = table;
      });
    }
  }

  private readExif(start: number, length: number, metaData: JpegMetaData): void {
    // Offsets count from the start of this view, and cannot lead out of the segment.
    const exif = new TiffDataView(this.data.subarray(start, start + length));
    const widths: number[] = [];
    const heights: number[] = [];
    let exifDirectory: number | null = null;

    exif.forEachEntry(exif.getOffset(4), (tag, type) => {
      if (tag === ORIENTATION) metaData.orientation = exif.getInteger(type);
      else if (tag === EXIF_POINTER) exifDirectory = exif.getInteger(type);
    });
    if (exifDirectory !== null) {
      exif.forEachEntry(exifDirectory, (tag, type) => {
        if (tag === DATE_TIME_ORIGINAL) {
          metaData.creationDate = parseDate(exif.getText(type, 19)) ?? metaData.creationDate;
        } else if (tag === PIXEL_X_DIMENSION) {
          widths.push(type);
        } else if (tag === PIXEL_Y_DIMENSION) {
          heights.push(type);
        }
      });
    }
    metaData.exif = {
      index: start - 10,
      length: length + 10,
      bigEndian: !exif.littleEndian,
      buffer: this.data.buffer,
      setDimension(dimension) {
        for (const type of widths) exif.writeIfdEntryInt(dimension.getWidth(), type);
        for (const type of heights) exif.writeIfdEntryInt(dimension.getHeight(), type);
      },
    };
  }
}

function createMetaData(): JpegMetaData {
  return {
    width: 0,
    height: 0,
    orientation: ExifOrientation.UNDEFINED,
    iccChunks: [],
    quantizationTables: [],
  };
}

/** What the file itself says; null leaves it to its profile. */
function getColorType({ adobe, imageComponents }: JpegMetaData): ColorType | null {
  if (adobe?.colorTransform === 2 || imageComponents === 4) return ColorType.CMYK;
  return imageComponents === 1 ? ColorType.GRAY : null;
}

/** The camera's local time is taken as it stands. Parts out of range run over into the next. */
function parseDate(text: string): Date | null {
  const parts = /^(\d{4}):(\d\d):(\d\d) (\d\d):(\d\d):(\d\d)$/.exec(text);
  if (!parts) return null;
  const [year, month, day, hours, minutes, seconds] = parts.slice(1).map(Number);
  return new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds));
}

/** The estimated quality, from 0 to 100; 0 when the tables don't tell it. */
export function getImageQuality(quantizationTables: QuantizationTables): number {
  return Math.round(100 * estimateJPEGQuality(quantizationTables.slice(0, 4)));
}
