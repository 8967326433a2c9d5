import { register } from "./registry";

const TABLE = Uint32Array.from({ length: 256 }, (_, index) => {
  let value = index;
  for (let bit = 0; bit < 8; bit++) {
    value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1;
  }
  return value;
});

/** The CRC-32 of bytes that arrive in pieces. */
export class CRC32 {
  static {
    register(this, "nuvel.CRC32");
  }

  private remainder = 0xffffffff;

  updateArrayBuffer(data: ArrayBufferLike | ArrayBufferView): this {
    const bytes = ArrayBuffer.isView(data)
      ? new Uint8Array(data.buffer, data.byteOffset, data.byteLength)
      : new Uint8Array(data);
    let remainder = this.remainder;
    for (let i = 0; i < bytes.length; i++) {
      remainder = (remainder >>> 8) ^ TABLE[(remainder ^ bytes[i]!) & 0xff]!;
    }
    this.remainder = remainder;
    return this;
  }

  /** The checksum of everything so far, unsigned. */
  getChecksum(): number {
    return (this.remainder ^ 0xffffffff) >>> 0;
  }
}
