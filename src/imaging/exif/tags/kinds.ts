/*
 * Offers short functions with which the tables describe a tag by its number alone. Each of them
 * fixes a stored type and, where the application wants another form, a converter. Kinds with a
 * converter give a text, a single value or an enum member; those without one hand out the whole
 * raw array.
 */
import type { Rational } from "@/zirca/math/Rational";
import {
  ASCIIConverter,
  ExifOrientationConverter,
  Int16Converter,
  RationalConverter,
  ResolutionUnitConverter,
  UCS2Converter,
  Uint8Converter,
  Uint16Converter,
  Uint32Converter,
  UserCommentConverter,
} from "./converters";
import type { ExifTagKind } from "./ExifTagDef";
import { type ExifRawValue, ExifTagType } from "./ExifTagType";
import type { ExifValueConverter } from "./ExifValueConverter";

/**
 * The converter is made once and shared by all tags of the kind.
 */
function converted<Raw extends ExifRawValue, Value>(
  type: ExifTagType,
  converter: ExifValueConverter<Raw, Value>,
) {
  return (tag: number): ExifTagKind<Raw, Value> => ({ tag, type, converter });
}

/**
 * `Raw` exists for the compiler only and isn't checked against `type`, so the two must be chosen
 * to fit.
 */
function raw<Raw extends ExifRawValue>(type: ExifTagType) {
  return (tag: number): ExifTagKind<Raw, Raw> => ({ tag, type });
}

export const ascii = converted(ExifTagType.ASCII, new ASCIIConverter());
/**
 * The text is stored as plain BYTE values, so the type alone doesn't show that it is one.
 */
export const ucs2 = converted(ExifTagType.BYTE, new UCS2Converter());
export const userComment = converted(ExifTagType.UNDEFINED, new UserCommentConverter());

export const uint8 = converted(ExifTagType.BYTE, new Uint8Converter());
/**
 * Gives the first number or null, whereas `uint16s` gives the list.
 */
export const uint16 = converted(ExifTagType.SHORT, new Uint16Converter());
export const uint32 = converted(ExifTagType.LONG, new Uint32Converter());
export const int16 = converted(ExifTagType.SSHORT, new Int16Converter());
export const orientation = converted(ExifTagType.SHORT, new ExifOrientationConverter());
export const resolutionUnit = converted(ExifTagType.SHORT, new ResolutionUnitConverter());

/**
 * Serves both fraction types, since it passes a Rational on unchanged whatever its sign.
 */
const rationalConverter = new RationalConverter();
export const rational = converted(ExifTagType.RATIONAL, rationalConverter);
export const signedRational = converted(ExifTagType.SRATIONAL, rationalConverter);

export const bytes = raw<Uint8Array>(ExifTagType.BYTE);
/**
 * Holds the same kind of array as `bytes`; the two differ in the type that is written.
 */
export const undefinedBytes = raw<Uint8Array>(ExifTagType.UNDEFINED);
export const uint16s = raw<Uint16Array>(ExifTagType.SHORT);
export const uint32s = raw<Uint32Array>(ExifTagType.LONG);
export const int16s = raw<Int16Array>(ExifTagType.SSHORT);
export const rationals = raw<readonly Rational[]>(ExifTagType.RATIONAL);
export const signedRationals = raw<readonly Rational[]>(ExifTagType.SRATIONAL);
export const floats = raw<Float32Array>(ExifTagType.FLOAT);
export const doubles = raw<Float64Array>(ExifTagType.DOUBLE);
