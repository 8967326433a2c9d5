import type { Rational } from "@/zirca/math/Rational";

/** The field types of TIFF. */
export enum ExifTagType {
  BYTE = 1,
  /** The bytes of a text with a terminating zero. */
  ASCII = 2,
  SHORT = 3,
  LONG = 4,
  RATIONAL = 5,
  SBYTE = 6,
  /** Bytes whose meaning only their tag knows. */
  UNDEFINED = 7,
  SSHORT = 8,
  SLONG = 9,
  SRATIONAL = 10,
  FLOAT = 11,
  DOUBLE = 12,
}

/** Bytes per value. */
export const exifTagTypeSize: Readonly<Record<ExifTagType, number>> = {
  [ExifTagType.BYTE]: 1,
  [ExifTagType.ASCII]: 1,
  [ExifTagType.SHORT]: 2,
  [ExifTagType.LONG]: 4,
  [ExifTagType.RATIONAL]: 8,
  [ExifTagType.SBYTE]: 1,
  [ExifTagType.UNDEFINED]: 1,
  [ExifTagType.SSHORT]: 2,
  [ExifTagType.SLONG]: 4,
  [ExifTagType.SRATIONAL]: 8,
  [ExifTagType.FLOAT]: 4,
  [ExifTagType.DOUBLE]: 8,
};

/** A tag's values as its type holds them. */
export type ExifRawValue =
  | Uint8Array
  | Uint16Array
  | Uint32Array
  | Int8Array
  | Int16Array
  | Int32Array
  | Float32Array
  | Float64Array
  | readonly Rational[];
