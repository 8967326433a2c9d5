import { toUTF8 } from "@/zirca/string";

/** Reflected, as the checksum takes the lowest bit first. */
const POLYNOMIAL = 0xedb88320;
const SLICE_SIZE = 16384;

/** The checksum's change for each value of a byte. */
const table = Uint32Array.from({ length: 256 }, (_, byte) => {
  let value = byte;
  for (let bit = 0; bit < 8; bit++) {
    value = value & 1 ? (value >>> 1) ^ POLYNOMIAL : value >>> 1;
  }
  return value;
});

/** The checksum of PNG chunks. */
export class CRC32 {
  private state = 0xffffffff;

  updateByte(byte: number): this {
    this.state = table[(this.state ^ byte) & 0xff] ^ (this.state >>> 8);
    return this;
  }

  updateBytes(bytes: ArrayLike<number>, offset = 0, count = bytes.length - offset): this {
    for (let i = offset; i < offset + count; i++) this.updateByte(bytes[i]);
    return this;
  }

  updateArrayBuffer(buffer: ArrayBufferLike): this {
    for (let start = 0; start < buffer.byteLength; start += SLICE_SIZE) {
      const size = Math.min(SLICE_SIZE, buffer.byteLength - start);
      this.updateBytes(new Uint8Array(buffer, start, size));
    }
    return this;
  }

  /** Takes the text's UTF-8 bytes. */
  updateString(text: string): this {
    return this.updateBytes(toUTF8(text));
  }

  reset(): this {
    this.state = 0xffffffff;
    return this;
  }

  /** An unsigned number. */
  getChecksum(): number {
    return ~this.state >>> 0;
  }
}
