import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IllegalArgumentError } from "@/zirca/errors";
import { fromUTF8 } from "@/zirca/string";

const ASCII = 2;
const SHORT = 3;
const LONG = 4;
const SLONG = 9;
/** Bytes a value of the TIFF field types 1 to 12. */
const TYPE_SIZES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8];

/** Reads the entries of TIFF directories. An entry is given by the position of its field type. */
export class TiffDataView extends ExtendedDataView {
  readonly littleEndian = this.getUint16(0) !== 0x4d4d;

  getOffset(position: number): number {
    return this.getUint32(position, this.littleEndian);
  }

  forEachEntry(directory: number, callback: (tag: number, type: number) => void): void {
    const count = this.getUint16(directory, this.littleEndian);
    for (let i = 0; i < count; i++) {
      const entry = directory + 2 + 12 * i;
      callback(this.getUint16(entry, this.littleEndian), entry + 2);
    }
  }

  getInteger(entry: number): number {
    const { type, count, position } = this.locate(entry);
    if (count === 1 && type === LONG) return this.getUint32(position, this.littleEndian);
    if (count === 1 && type === SHORT) return this.getUint16(position, this.littleEndian);
    throw createFormatError(type, count);
  }

  /** A text that is cut off comes as far as it goes. */
  getText(entry: number, maxLength: number): string {
    const { type, count, position } = this.locate(entry);
    if (type !== ASCII) throw createFormatError(type, count);
    const bytes = new Uint8Array(this.buffer, this.byteOffset, this.byteLength);
    return fromUTF8(bytes, position, Math.min(count, maxLength));
  }

  writeIfdEntryInt(value: number, entry: number): void {
    const { type, count, position } = this.locate(entry);
    if (count === 1 && type === LONG) this.setUint32(position, value, this.littleEndian);
    else if (count === 1 && type === SHORT) this.setUint16(position, value, this.littleEndian);
    else if (count === 1 && type === SLONG) this.setInt32(position, value, this.littleEndian);
    else throw createFormatError(type, count);
  }

  /** A value of up to four bytes stands in the entry itself. */
  private locate(entry: number) {
    const type = this.getUint16(entry, this.littleEndian);
    const count = this.getUint32(entry + 2, this.littleEndian);
    const size = TYPE_SIZES[type];
    if (!size) throw new IllegalArgumentError(`unexpected format ${type}`);
    return { type, count, position: count * size <= 4 ? entry + 6 : this.getOffset(entry + 6) };
  }
}

function createFormatError(type: number, count: number): Error {
  return new IllegalArgumentError(`unimplemented format ${type} with count ${count}`);
}
