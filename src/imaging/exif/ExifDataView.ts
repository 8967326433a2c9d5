import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IllegalArgumentError } from "@/zirca/errors";
import { Rational } from "@/zirca/math/Rational";
import { ExifTag } from "./tags/ExifTag";
import type { ExifTagGroup } from "./tags/ExifTagGroup";
import { type ExifRawValue, ExifTagType, exifTagTypeSize } from "./tags/ExifTagType";

/** Bytes of a directory's entry; its last four hold the value or the value's offset. */
export const EXIF_ENTRY_SIZE = 12;

/** Reads and writes the directories of an EXIF block, whose offsets count from the view's start. */
export class ExifDataView extends ExtendedDataView {
  /** Leaves out the entries that cannot be read, with a warning for each. */
  getExifTags(offset: number, group: ExifTagGroup, littleEndian: boolean): ExifTag[] {
    const count = this.getUint16(offset, littleEndian);
    const tags: ExifTag[] = [];
    // Entries may share their values, which would let a small block unfold into hundreds of megabytes.
    let room = this.byteLength;
    for (let i = 0; i < count; i++) {
      const entry = offset + 2 + EXIF_ENTRY_SIZE * i;
      try {
        const tag = this.getExifTag(entry, group, littleEndian, room);
        tags.push(tag);
        room -= tag.getByteSize();
      } catch (error) {
        console.warn(`Warning: ${error instanceof Error ? error.message : error}`);
      }
      // A damaged count can be far too high: one warning serves for all entries behind the end.
      if (entry >= this.byteLength) break;
    }
    return tags;
  }

  /** `room` is the most bytes that the value may have. */
  getExifTag(
    offset: number,
    group: ExifTagGroup,
    littleEndian: boolean,
    room = this.byteLength,
  ): ExifTag {
    const tag = this.getUint16(offset, littleEndian);
    const type: ExifTagType = this.getUint16(offset + 2, littleEndian);
    const count = this.getUint32(offset + 4, littleEndian);
    const size = exifTagTypeSize[type];
    if (size === undefined) throw new IllegalArgumentError(`Unknown Exif tag type: ${type}`);
    if (count * size > Math.max(room, 4)) {
      throw new RangeError(`The value of Exif tag ${tag} is out of the bounds of its block`);
    }

    const field = this.getUint32(offset + 8, littleEndian);
    const valueOffset = count * size <= 4 ? offset + 8 : field;
    return new ExifTag(group, tag, type, this.getValues(valueOffset, type, count, littleEndian));
  }

  /**
   * Writes the entries, and their values of more than four bytes back to back from `dataOffset` on.
   * Returns the offset behind the last of those.
   */
  setExifTags(
    offset: number,
    tags: readonly ExifTag[],
    dataOffset: number,
    littleEndian: boolean,
  ): number {
    this.setUint16(offset, tags.length, littleEndian);
    let dataEnd = dataOffset;
    for (const [i, tag] of tags.entries()) {
      dataEnd += this.setExifTag(offset + 2 + EXIF_ENTRY_SIZE * i, tag, dataEnd, littleEndian);
    }
    return dataEnd;
  }

  /** Returns how many bytes the value takes at `dataOffset`. */
  setExifTag(offset: number, tag: ExifTag, dataOffset: number, littleEndian: boolean): number {
    const type = tag.getType();
    const values = tag.getRawValue();
    const byteSize = tag.getByteSize();
    const isInline = byteSize <= 4;

    this.setUint16(offset, tag.getTag(), littleEndian);
    this.setUint16(offset + 2, type, littleEndian);
    this.setUint32(offset + 4, values.length, littleEndian);
    this.setUint32(offset + 8, isInline ? 0 : dataOffset, littleEndian);
    this.setValues(isInline ? offset + 8 : dataOffset, type, values, littleEndian);
    return isInline ? 0 : byteSize;
  }

  private getValues(
    offset: number,
    type: ExifTagType,
    count: number,
    littleEndian: boolean,
  ): ExifRawValue {
    switch (type) {
      case ExifTagType.BYTE:
      case ExifTagType.ASCII:
      case ExifTagType.UNDEFINED:
        return this.getUint8Array(offset, count);
      case ExifTagType.SBYTE:
        return this.getInt8Array(offset, count);
      case ExifTagType.SHORT:
        return this.getUint16Array(offset, count, littleEndian);
      case ExifTagType.SSHORT:
        return this.getInt16Array(offset, count, littleEndian);
      case ExifTagType.LONG:
        return this.getUint32Array(offset, count, littleEndian);
      case ExifTagType.SLONG:
        return this.getInt32Array(offset, count, littleEndian);
      case ExifTagType.FLOAT:
        return this.getFloat32Array(offset, count, littleEndian);
      case ExifTagType.DOUBLE:
        return this.getFloat64Array(offset, count, littleEndian);
      case ExifTagType.RATIONAL:
        return toRationals(this.getUint32Array(offset, 2 * count, littleEndian));
      case ExifTagType.SRATIONAL:
        return toRationals(this.getInt32Array(offset, 2 * count, littleEndian));
    }
  }

  private setValues(
    offset: number,
    type: ExifTagType,
    values: ExifRawValue,
    littleEndian: boolean,
  ): void {
    const numbers = values as ArrayLike<number>;
    switch (type) {
      case ExifTagType.BYTE:
      case ExifTagType.ASCII:
      case ExifTagType.UNDEFINED:
        this.setUint8Array(offset, numbers);
        break;
      case ExifTagType.SBYTE:
        this.setInt8Array(offset, numbers);
        break;
      case ExifTagType.SHORT:
        this.setUint16Array(offset, numbers, littleEndian);
        break;
      case ExifTagType.SSHORT:
        this.setInt16Array(offset, numbers, littleEndian);
        break;
      case ExifTagType.LONG:
        this.setUint32Array(offset, numbers, littleEndian);
        break;
      case ExifTagType.SLONG:
        this.setInt32Array(offset, numbers, littleEndian);
        break;
      case ExifTagType.FLOAT:
        this.setFloat32Array(offset, numbers, littleEndian);
        break;
      case ExifTagType.DOUBLE:
        this.setFloat64Array(offset, numbers, littleEndian);
        break;
      case ExifTagType.RATIONAL:
      case ExifTagType.SRATIONAL:
        // Wrapping makes the signed and the unsigned form of a part the same bytes.
        this.setUint32Array(offset, toParts(values as readonly Rational[]), littleEndian);
        break;
      default:
        throw new IllegalArgumentError(`Unknown Exif tag type: ${type}`);
    }
  }
}

function toRationals(parts: ArrayLike<number>): Rational[] {
  return Array.from(
    { length: parts.length / 2 },
    (_, i) => new Rational(parts[2 * i], parts[2 * i + 1]),
  );
}

function toParts(values: readonly Rational[]): number[] {
  return values.flatMap((value) => [value.getNumerator(), value.getDenominator()]);
}
