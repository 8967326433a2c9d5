/*
 * Checks the view's bounds, bit order, byte orders, lists and zero-terminated texts on small
 * hand-made arrays. The expected bytes are written out, so that a wrong offset or byte order shows
 * up at once.
 */
import { describe, expect, it } from "vitest";
import { ExtendedDataView } from "./ExtendedDataView";

const view = (...bytes: number[]) => new ExtendedDataView(Uint8Array.from(bytes));

describe("a data view", () => {
  it("covers exactly the bytes of its array, in place", () => {
    const bytes = Uint8Array.from([9, 0x12, 0x34, 9]);
    // The part shares the buffer of the whole array and starts at its byte 1, so the view must
    // take over that start and length.
    const data = new ExtendedDataView(bytes.subarray(1, 3));
    expect([data.getUint16(0), data.getUint16(0, true)]).toEqual([0x1234, 0x3412]);
    // 256 keeps its low byte, 0. Index 1 of the view is index 2 of the array.
    data.setUint8(1, 256);
    expect(Array.from(bytes)).toEqual([9, 0x12, 0, 9]);
    expect(() => data.getUint16(1)).toThrow(RangeError);
  });

  it("reads and writes bits from the least significant one", () => {
    const data = view(0x80);
    expect([data.getBit(0, 7), data.getBit(0, 0)]).toEqual([true, false]);
    data.setBit(0, 7, false);
    data.setBit(0, 1, true);
    expect(data.getUint8(0)).toBe(2);
  });

  it("reads back lists of every kind in both byte orders", () => {
    // Offset 1 in a view that starts at byte 3 is byte 4 of the buffer, which is no multiple of 8,
    // so the 64-bit lists are read and written unaligned.
    const data = new ExtendedDataView(new ArrayBuffer(40), 3);
    for (const littleEndian of [false, true]) {
      data.setInt16Array(1, [-2, 3], littleEndian);
      expect(data.getInt16Array(1, 2, littleEndian)).toEqual(Int16Array.of(-2, 3));
      data.setUint32Array(1, [2 ** 32 - 1, 7], littleEndian);
      expect(data.getUint32Array(1, 2, littleEndian)).toEqual(Uint32Array.of(2 ** 32 - 1, 7));
      data.setFloat64Array(1, [0.1, -5], littleEndian);
      expect(data.getFloat64Array(1, 2, littleEndian)).toEqual(Float64Array.of(0.1, -5));
    }
    // The last round wrote 0.1 little-endian, whose lowest two bytes are 9a and 99.
    expect(data.getUint8Array(1, 2)).toEqual(Uint8Array.of(0x9a, 0x99));
  });

  it("refuses a list beyond its end, whatever the count, and keeps what was written before it", () => {
    const data = view(0, 0, 0);
    // The list would take 16 GiB, so the end has to be checked before it is allocated.
    expect(() => data.getFloat64Array(0, 2 ** 31)).toThrow(RangeError);
    expect(() => data.getUint8Array(0, -1)).toThrow(RangeError);
    // The first value fills bytes 0 and 1; the second would need bytes 2 and 3, and byte 3 doesn't
    // exist.
    expect(() => data.setUint16Array(0, [0x0102, 3])).toThrow(RangeError);
    expect(data.getUint8Array(0, 3)).toEqual(Uint8Array.of(1, 2, 0));
  });

  it("reads a text up to its zero byte or the longest length", () => {
    const data = view(97, 98, 99, 0, 100);
    expect(data.getNullTerminatedString(0, 10)).toBe("abc");
    expect(data.getNullTerminatedString(0, 2)).toBe("ab");
    // Byte 4 is no zero, so the second step reads byte 5, beyond the end.
    expect(() => data.getNullTerminatedString(4, 2)).toThrow(RangeError);
    // The second character is cut to its low byte, 0x41.
    data.setNullTerminatedString(0, "x\u0141");
    expect(data.getUint8Array(0, 4)).toEqual(Uint8Array.of(120, 0x41, 0, 0));
  });
});
