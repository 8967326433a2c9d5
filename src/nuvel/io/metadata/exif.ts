import { readInt, writeInt } from "../../core/array";
import { IllegalArgumentError } from "../../core/errors";
import type { Dimension } from "../../core/geometry";
import { PictureOrientation } from "./image-metadata";

export const TAG_ORIENTATION = 0x0112;
export const TAG_JPEG_IF_OFFSET = 0x0201;
export const TAG_JPEG_IF_BYTE_COUNT = 0x0202;
export const TAG_EXIF_OFFSET = 0x8769;
export const TAG_DATE_TIME_ORIGINAL = 0x9003;
export const TAG_EXIF_IMAGE_WIDTH = 0xa002;
export const TAG_EXIF_IMAGE_HEIGHT = 0xa003;

const LITTLE_ENDIAN = 0x4949;
const BIG_ENDIAN = 0x4d4d;
const ENTRY_LENGTH = 12;
const TYPE_SHORT = 3;
const TYPE_LONG = 4;
const TYPE_SIGNED_LONG = 9;

/** The EXIF data of a picture: a TIFF structure, read as far as the application needs it. */
export class Exif {
  orientation: number = PictureOrientation.UNDEFINED;
  creationDate: number | null = null;
  thumbnailOrientation: number = PictureOrientation.UNDEFINED;
  thumbnail: Uint8Array<ArrayBuffer> | null = null;

  private readonly bigEndian: boolean;
  /** Where the entries of the picture's width and height stand, after their tags. */
  private widthPosition: number | null = null;
  private heightPosition: number | null = null;

  constructor(
    readonly payload: Uint8Array<ArrayBuffer>,
    loadThumbnail = false,
  ) {
    const byteOrder = readInt(payload, 0, 2, true);
    if (byteOrder !== LITTLE_ENDIAN && byteOrder !== BIG_ENDIAN) {
      throw new IllegalArgumentError(`Unknown byte order 0x${byteOrder.toString(16)} in EXIF data`);
    }
    this.bigEndian = byteOrder === BIG_ENDIAN;
    const first = this.read(4, 4);
    // Without its first directory the data says nothing at all.
    this.read(first, 2);
    const next = this.readPictureDirectory(first);
    if (loadThumbnail && next !== 0) {
      this.readThumbnailDirectory(next);
    }
  }

  /** Corrects the picture size that the data tells, where it tells one. */
  setDimension(dimension: Dimension): void {
    const { payload, bigEndian, widthPosition, heightPosition } = this;
    if (widthPosition !== null) {
      writeIfdEntryInt(dimension.getWidth(), payload, widthPosition, bigEndian);
    }
    if (heightPosition !== null) {
      writeIfdEntryInt(dimension.getHeight(), payload, heightPosition, bigEndian);
    }
  }

  private readPictureDirectory(offset: number): number {
    return this.readDirectory(offset, (tag, position) => {
      if (tag === TAG_ORIENTATION) {
        // Of two entries the first counts, as in browsers.
        this.orientation ||= this.readNumber(position);
      } else if (tag === TAG_EXIF_OFFSET) {
        this.readExifDirectory(this.readNumber(position));
      }
    });
  }

  private readExifDirectory(offset: number): void {
    this.readDirectory(offset, (tag, position) => {
      if (tag === TAG_DATE_TIME_ORIGINAL) {
        this.creationDate = parseDate(this.readText(position));
      } else if (tag === TAG_EXIF_IMAGE_WIDTH) {
        this.widthPosition = position;
      } else if (tag === TAG_EXIF_IMAGE_HEIGHT) {
        this.heightPosition = position;
      }
    });
  }

  private readThumbnailDirectory(directoryOffset: number): void {
    let offset = 0;
    let length = 0;
    this.readDirectory(directoryOffset, (tag, position) => {
      if (tag === TAG_ORIENTATION) {
        this.thumbnailOrientation = this.readNumber(position);
      } else if (tag === TAG_JPEG_IF_OFFSET) {
        offset = this.readNumber(position);
      } else if (tag === TAG_JPEG_IF_BYTE_COUNT) {
        length = this.readNumber(position);
      }
    });
    if (offset > 0 && length > 0) {
      this.thumbnail = this.payload.slice(offset, offset + length);
    }
  }

  /**
   * Hands out the tag of every entry and the position after it; returns the next directory's offset.
   * What lies outside the data is left out, so that one bad pointer doesn't cost the orientation.
   */
  private readDirectory(offset: number, onEntry: (tag: number, position: number) => void): number {
    const { length } = this.payload;
    const end = offset + 2 + (offset + 2 <= length ? this.read(offset, 2) : 0) * ENTRY_LENGTH;
    const last = Math.min(end, length) - ENTRY_LENGTH;
    for (let position = offset + 2; position <= last; position += ENTRY_LENGTH) {
      onEntry(this.read(position, 2), position + 2);
    }
    // Some programs leave the last directory without its closing offset.
    return end + 4 <= this.payload.length ? this.read(end, 4) : 0;
  }

  private readNumber(position: number): number {
    const type = this.read(position, 2);
    return this.read(position + 6, type === TYPE_SHORT ? 2 : 4);
  }

  private readText(position: number): string {
    const length = this.read(position + 2, 4);
    const start = length > 4 ? this.read(position + 6, 4) : position + 6;
    return String.fromCharCode(...this.payload.subarray(start, start + Math.min(length, 64)));
  }

  private read(position: number, size: number): number {
    if (position + size > this.payload.length) {
      throw new IllegalArgumentError(`EXIF data ends before byte ${position + size}`);
    }
    return readInt(this.payload, position, size, this.bigEndian);
  }
}

/** "2019:07:01 12:30:00", taken as UTC; cameras without a clock write blanks or zeros. */
function parseDate(text: string): number | null {
  const parts = /^(\d{4}):(\d\d):(\d\d) (\d\d):(\d\d):(\d\d)/.exec(text);
  if (!parts) {
    return null;
  }
  const [, year, month, day, hour, minute, second] = parts.map(Number);
  return month > 0 && day > 0 ? Date.UTC(year, month - 1, day, hour, minute, second) : null;
}

/** Writes an integer into the directory entry whose type stands at `position`. */
export function writeIfdEntryInt(
  value: number,
  bytes: Uint8Array,
  position: number,
  bigEndian: boolean,
): void {
  const type = readInt(bytes, position, 2, bigEndian);
  const count = readInt(bytes, position + 2, 4, bigEndian);
  const isSupported = [TYPE_SHORT, TYPE_LONG, TYPE_SIGNED_LONG].includes(type) && count === 1;
  if (!isSupported) {
    throw new IllegalArgumentError(`unimplemented format ${type} with count ${count}`);
  }
  writeInt(value, bytes, position + 6, type === TYPE_SHORT ? 2 : 4, bigEndian);
}
