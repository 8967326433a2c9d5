/*
 * Decodes the header fields of a colour profile from raw bytes, each at an offset that the caller
 * gives.
 */
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { toHex } from "@/zirca/string";

/** Reads the field types of ICC profiles. */
export class ICCProfileDataView extends ExtendedDataView {
  getSignature(offset: number): string {
    return this.getNullTerminatedString(offset, 4);
  }

  getColorSpace(offset: number): string {
    // Short names are filled up with spaces, and callers compare with the trimmed form, such as
    // "XYZ".
    const colorSpace = this.getSignature(offset).trim();
    return colorSpace === "YCbr" ? "YCbCr" : colorSpace;
  }

  /** Major and minor version, fix level, and two bytes without a meaning yet. */
  getVersion(offset: number): readonly [number, number, number, number] {
    // 0x43 gives minor version 4 and fix level 3.
    const minor = this.getUint8(offset + 1);
    return [this.getUint8(offset), minor >> 4, minor & 15, this.getUint16(offset + 2)];
  }

  getDateTime(offset: number): Date {
    const [year, month, day, hours, minutes, seconds] = this.getUint16Array(offset, 6);
    // Date counts months from 0, so January's 1 must become 0.
    return new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds));
  }

  getS15Fixed16(offset: number): number {
    // Only the whole part has a sign: 0xffff8000 is -1 + 0.5 = -0.5.
    return this.getInt16(offset) + this.getUint16(offset + 2) / 65536;
  }

  getXYZ(offset: number): readonly [number, number, number] {
    return [
      this.getS15Fixed16(offset),
      this.getS15Fixed16(offset + 4),
      this.getS15Fixed16(offset + 8),
    ];
  }

  getId(offset: number): string {
    // Two digits for each byte keep leading zeros, so the id has 32 characters.
    return Array.from(this.getUint8Array(offset, 16), (byte) => toHex(byte, 2)).join("");
  }
}
