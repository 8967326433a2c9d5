/*
 * Extends the platform's data view with bits, whole lists and texts that end with a zero byte.
 * List reads first check the range, then fill a new array one element at a time through the
 * inherited accessors; byte lists are copied in one go instead. List writes go through the
 * accessors too, without a check beforehand. Every offset counts from the start of the view, not
 * of the buffer.
 */
import type { TypedArray } from "./protocols";

/**
 * The common shape of the inherited accessors. Those for single bytes take no byte order and
 * ignore the extra argument.
 */
type Getter = (offset: number, littleEndian?: boolean) => number;
type Setter = (offset: number, value: number, littleEndian?: boolean) => void;

/**
 * A view of bytes in place, with accessors for bits, lists and zero-terminated texts beside those of
 * the platform. Big-endian unless asked otherwise; any access outside the view raises a `RangeError`.
 */
export class ExtendedDataView extends DataView<ArrayBufferLike> {
  constructor(bytes: Uint8Array | Uint8ClampedArray);
  constructor(buffer: ArrayBufferLike, byteOffset?: number, byteLength?: number);
  constructor(
    data: Uint8Array | Uint8ClampedArray | ArrayBufferLike,
    byteOffset?: number,
    byteLength?: number,
  ) {
    // An array may cover just a part of its buffer. Passing the buffer alone would expose the
    // bytes around that part and shift every offset.
    if (ArrayBuffer.isView(data)) super(data.buffer, data.byteOffset, data.byteLength);
    else super(data, byteOffset, byteLength);
  }

  /** Bit 0 is the least significant one. */
  getBit(offset: number, bit: number): boolean {
    // For 0x80 and bit 7 the shift gives 1, so the result is true. Bits 8 to 31 read as false,
    // since a byte has nothing there.
    return ((this.getUint8(offset) >> bit) & 1) === 1;
  }

  setBit(offset: number, bit: number, value: boolean): void {
    const byte = this.getUint8(offset);
    // The inverted mask is negative, but `setUint8` keeps the low 8 bits alone. Clearing bit 7 of
    // 0x80 gives 0, and the other bits of the byte stay as they were.
    this.setUint8(offset, value ? byte | (1 << bit) : byte & ~(1 << bit));
  }

  /** Copied at once, since whole files and pictures are read this way. */
  getUint8Array(offset: number, count: number): Uint8Array<ArrayBuffer> {
    // An empty list is given for any offset, as it is by the other list getters. The constructor
    // below would refuse an offset beyond the buffer even for a count of 0.
    if (this.fit(offset, count, 1) === 0) return new Uint8Array();
    // This constructor counts from the start of the buffer, so the start of the view has to be
    // added.
    const bytes = new Uint8Array(this.buffer, this.byteOffset + offset, count);
    // `slice` copies, so the result shares no memory with the view and later writes to one don't
    // show in the other.
    return bytes.slice() as Uint8Array<ArrayBuffer>;
  }

  getInt8Array(offset: number, count: number): Int8Array<ArrayBuffer> {
    // `fit` is evaluated first, so a count that is too large fails before the array is allocated.
    return this.read(new Int8Array(this.fit(offset, count, 1)), this.getInt8, offset);
  }

  getUint16Array(offset: number, count: number, littleEndian?: boolean): Uint16Array<ArrayBuffer> {
    return this.read(
      new Uint16Array(this.fit(offset, count, 2)),
      this.getUint16,
      offset,
      littleEndian,
    );
  }

  getInt16Array(offset: number, count: number, littleEndian?: boolean): Int16Array<ArrayBuffer> {
    return this.read(
      new Int16Array(this.fit(offset, count, 2)),
      this.getInt16,
      offset,
      littleEndian,
    );
  }

  getUint32Array(offset: number, count: number, littleEndian?: boolean): Uint32Array<ArrayBuffer> {
    return this.read(
      new Uint32Array(this.fit(offset, count, 4)),
      this.getUint32,
      offset,
      littleEndian,
    );
  }

  getInt32Array(offset: number, count: number, littleEndian?: boolean): Int32Array<ArrayBuffer> {
    return this.read(
      new Int32Array(this.fit(offset, count, 4)),
      this.getInt32,
      offset,
      littleEndian,
    );
  }

  getFloat32Array(
    offset: number,
    count: number,
    littleEndian?: boolean,
  ): Float32Array<ArrayBuffer> {
    return this.read(
      new Float32Array(this.fit(offset, count, 4)),
      this.getFloat32,
      offset,
      littleEndian,
    );
  }

  getFloat64Array(
    offset: number,
    count: number,
    littleEndian?: boolean,
  ): Float64Array<ArrayBuffer> {
    return this.read(
      new Float64Array(this.fit(offset, count, 8)),
      this.getFloat64,
      offset,
      littleEndian,
    );
  }

  setUint8Array(offset: number, values: ArrayLike<number>): void {
    this.write(1, this.setUint8, offset, values);
  }

  setInt8Array(offset: number, values: ArrayLike<number>): void {
    this.write(1, this.setInt8, offset, values);
  }

  setUint16Array(offset: number, values: ArrayLike<number>, littleEndian?: boolean): void {
    this.write(2, this.setUint16, offset, values, littleEndian);
  }

  setInt16Array(offset: number, values: ArrayLike<number>, littleEndian?: boolean): void {
    this.write(2, this.setInt16, offset, values, littleEndian);
  }

  setUint32Array(offset: number, values: ArrayLike<number>, littleEndian?: boolean): void {
    this.write(4, this.setUint32, offset, values, littleEndian);
  }

  setInt32Array(offset: number, values: ArrayLike<number>, littleEndian?: boolean): void {
    this.write(4, this.setInt32, offset, values, littleEndian);
  }

  setFloat32Array(offset: number, values: ArrayLike<number>, littleEndian?: boolean): void {
    this.write(4, this.setFloat32, offset, values, littleEndian);
  }

  setFloat64Array(offset: number, values: ArrayLike<number>, littleEndian?: boolean): void {
    this.write(8, this.setFloat64, offset, values, littleEndian);
  }

  /** A Latin-1 text that ends before the first zero byte, or after `maxLength` bytes. */
  getNullTerminatedString(offset: number, maxLength: number): string {
    let text = "";
    for (let i = 0; i < maxLength; i++) {
      // Where neither a zero byte nor `maxLength` comes first, this read passes the end of the
      // view and raises the error.
      const byte = this.getUint8(offset + i);
      if (byte === 0) break;
      text += String.fromCharCode(byte);
    }
    return text;
  }

  /** Writes the low byte of each unit, and a zero byte after the last. */
  setNullTerminatedString(offset: number, s: string): void {
    // The text takes `s.length + 1` bytes. If they don't fit, those before the end of the view are
    // already written when the error comes.
    for (let i = 0; i < s.length; i++) this.setUint8(offset + i, s.charCodeAt(i));
    this.setUint8(offset + s.length, 0);
  }

  /** A damaged file may state any count: both ends are looked at before there is room for the list. */
  private fit(offset: number, count: number, size: number): number {
    // Reading a byte at each end lets the platform do the range check. Both are needed: with
    // offset -1 and count 2 the last byte is 0, which is inside, and `getUint8Array` could then
    // reach bytes before the view.
    if (count > 0) {
      this.getUint8(offset);
      this.getUint8(offset + count * size - 1);
    }
    // A negative count passes through unchanged, and the array constructor that gets it raises the
    // `RangeError`.
    return count;
  }

  private read<T extends TypedArray>(
    values: T,
    get: Getter,
    offset: number,
    littleEndian?: boolean,
  ): T {
    const size = values.BYTES_PER_ELEMENT;
    for (let i = 0; i < values.length; i++) {
      // The accessor was handed over as a bare function, so it needs `this` back. Going through it
      // allows any offset and both byte orders, where an array laid over the buffer would need an
      // aligned offset and use the machine's order.
      values[i] = get.call(this, offset + i * size, littleEndian);
    }
    return values;
  }

  private write(
    size: number,
    set: Setter,
    offset: number,
    values: ArrayLike<number>,
    littleEndian?: boolean,
  ): void {
    // There is no check of the whole range first, so when a value doesn't fit, those before it
    // stay written.
    for (let i = 0; i < values.length; i++) {
      set.call(this, offset + i * size, values[i], littleEndian);
    }
  }
}
