/*
 * Converts between the raw arrays of tags and the texts, numbers, fractions and enum values that
 * the application works with. The converters keep no state between calls, so one instance can
 * serve many tags. Those for single values look at the first element and have an answer for an
 * empty array.
 */
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { Rational } from "@/zirca/math/Rational";
import { fromCharCodes, fromUTF8, toUTF8 } from "@/zirca/string";
import type { ExifValueConverter } from "./ExifValueConverter";
import { ResolutionUnit } from "./ResolutionUnit";

/** UTF-8 with a terminating zero. */
export class ASCIIConverter implements ExifValueConverter<Uint8Array, string> {
  fromRaw(raw: Uint8Array): string {
    let length = raw.length;
    // Strips all zeros at the end but keeps those inside: "a\0b\0" gives the three characters
    // "a\0b".
    while (length > 0 && raw[length - 1] === 0) length--;
    return fromUTF8(raw, 0, length);
  }

  toRaw(value: string): Uint8Array {
    return toUTF8(`${value}\0`);
  }
}

/** 16-bit characters in the platform's byte order, whatever the order of the block. */
export class UCS2Converter implements ExifValueConverter<Uint8Array, string> {
  fromRaw(raw: Uint8Array): string {
    // The copy has a buffer of its own that starts with the text. The buffer of `raw` itself may
    // be larger, and its offset may be odd, which a Uint16Array doesn't accept.
    return fromCharCodes(new Uint16Array(raw.slice().buffer));
  }

  toRaw(value: string): Uint8Array {
    // Takes UTF-16 code units, so a character beyond the 16-bit range becomes two of them. No
    // terminating zero is added.
    const codes = Uint16Array.from({ length: value.length }, (_, i) => value.charCodeAt(i));
    return new Uint8Array(codes.buffer);
  }
}

const ucs2 = new UCS2Converter();

/** A text behind eight bytes that name its character code. */
export class UserCommentConverter implements ExifValueConverter<Uint8Array, string> {
  private static readonly UNICODE = "UNICODE\0";

  fromRaw(raw: Uint8Array): string {
    // A value shorter than eight bytes can't match and has nothing behind the code, so it gives an
    // empty text.
    const isUnicode = fromUTF8(raw, 0, 8) === UserCommentConverter.UNICODE;
    return isUnicode ? ucs2.fromRaw(raw.slice(8)) : fromUTF8(raw, 8);
  }

  toRaw(value: string): Uint8Array {
    // Writes Unicode whatever code was read: "hi" becomes 8 + 2 * 2 = 12 bytes.
    return Uint8Array.from([...toUTF8(UserCommentConverter.UNICODE), ...ucs2.toRaw(value)]);
  }
}

type NumberArray = Uint8Array | Uint16Array | Uint32Array | Int16Array;

/** A single number, or null for a tag without values. */
abstract class NumberConverter<Raw extends NumberArray>
  implements ExifValueConverter<Raw, number | null>
{
  /**
   * Takes the array class itself, whose static `of` builds the raw value.
   */
  protected constructor(private readonly type: { of(...values: number[]): Raw }) {}

  fromRaw(raw: Raw): number | null {
    return raw.length > 0 ? Number(raw[0]) : null;
  }

  /**
   * Null becomes an empty array and so survives a round trip. Numbers too large for the array
   * wrap: 70000 as 16 bits is 70000 - 65536 = 4464.
   */
  toRaw(value: number | null): Raw {
    return value === null ? this.type.of() : this.type.of(value);
  }
}

export class Uint8Converter extends NumberConverter<Uint8Array> {
  constructor() {
    super(Uint8Array);
  }
}

export class Uint16Converter extends NumberConverter<Uint16Array> {
  constructor() {
    super(Uint16Array);
  }
}

export class Uint32Converter extends NumberConverter<Uint32Array> {
  constructor() {
    super(Uint32Array);
  }
}

export class Int16Converter extends NumberConverter<Int16Array> {
  constructor() {
    super(Int16Array);
  }
}

export class RationalConverter implements ExifValueConverter<readonly Rational[], Rational | null> {
  fromRaw(raw: readonly Rational[]): Rational | null {
    if (raw.length === 0) return null;
    const first: Rational | number = raw[0];
    // A file may store the tag as an integer or a float, and then the element is a plain number in
    // spite of its declared type.
    return typeof first === "number" ? Rational.fromNumber(first) : first;
  }

  toRaw(value: Rational | null): readonly Rational[] {
    return value === null ? [] : [value];
  }
}

export class ExifOrientationConverter implements ExifValueConverter<Uint16Array, ExifOrientation> {
  fromRaw(raw: Uint16Array): ExifOrientation {
    return raw.length > 0 ? Number(raw[0]) : ExifOrientation.UNDEFINED;
  }

  toRaw(value: ExifOrientation): Uint16Array {
    return Uint16Array.of(value);
  }
}

export class ResolutionUnitConverter implements ExifValueConverter<Uint16Array, ResolutionUnit> {
  fromRaw(raw: Uint16Array): ResolutionUnit {
    // For an empty tag this is a unit without a length, for which `ResolutionUnit.toDPM` returns
    // its default.
    return raw.length > 0 ? Number(raw[0]) : ResolutionUnit.UNDEFINED;
  }

  toRaw(value: ResolutionUnit): Uint16Array {
    return Uint16Array.of(value);
  }
}
