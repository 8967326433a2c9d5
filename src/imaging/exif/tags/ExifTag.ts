/*
 * Holds one tag as it is stored and gives it a name and a usable value. Group and number lead to a
 * definition in the registry, whose converter turns the raw values into what `getValue` returns.
 * The stored type stays with the tag and decides its size in bytes and how its values are rebuilt
 * from JSON.
 */
import { cacheResult } from "@/zirca/cache";
import { IllegalArgumentError } from "@/zirca/errors";
import { Rational } from "@/zirca/math/Rational";
import { equals } from "@/zirca/object";
import { isEqual } from "@/zirca/protocols";
import { type ExifTagDef, getExifTagDef } from "./ExifTagDef";
import { ExifTagGroup } from "./ExifTagGroup";
import { type ExifRawValue, ExifTagType, exifTagTypeSize } from "./ExifTagType";
import { ascii } from "./kinds";
// Fills the registry in which a tag looks up its definition.
import "./getExifTagDefs";

export interface ExifTagJSON {
  readonly group: ExifTagGroup;
  readonly tag: number;
  readonly type: ExifTagType;
  /** Numbers, or fractions such as "72/1". */
  readonly value: readonly (number | string)[];
}

/** One entry of an EXIF block: a number within a group, and values of one type. */
export class ExifTag {
  constructor(
    private readonly group: ExifTagGroup,
    private readonly tag: number,
    private readonly type: ExifTagType,
    private readonly value: ExifRawValue,
  ) {}

  /**
   * Takes the type from the definition and expects raw values; a converter has to be applied
   * beforehand.
   */
  static create<Raw extends ExifRawValue>(
    { group, tag, type }: ExifTagDef<Raw>,
    value: Raw,
  ): ExifTag {
    return new ExifTag(group, tag, type, value);
  }

  static fromJSON({ group, tag, type, value }: ExifTagJSON): ExifTag {
    return new ExifTag(group, tag, type, readValues(type, value));
  }

  /**
   * Copies the values into a plain array, because JSON.stringify would write a typed array as an
   * object with its indices as keys.
   */
  toJSON(): ExifTagJSON {
    const { group, tag, type } = this;
    const value = Array.from(this.value, (item: number | Rational) =>
      item instanceof Rational ? item.toJSON() : item,
    );
    return { group, tag, type, value };
  }

  /**
   * The type counts too: the same number stored as SHORT and as LONG makes two different tags.
   */
  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      ({ group, tag, type, value }) =>
        this.group === group && this.tag === tag && this.type === type && equals(this.value, value),
    );
  }

  getGroup(): ExifTagGroup {
    return this.group;
  }

  getTag(): number {
    return this.tag;
  }

  getType(): ExifTagType {
    return this.type;
  }

  getRawValue(): ExifRawValue {
    return this.value;
  }

  /**
   * The terminating zero of a text is included, so "abc" has 4 bytes; two RATIONAL values have 16.
   */
  getByteSize(): number {
    return this.value.length * exifTagTypeSize[this.type];
  }

  matches({ group, tag }: ExifTagDef): boolean {
    return this.group === group && this.tag === tag;
  }

  /** An unknown tag gets a definition of its own, named after its number. */
  @cacheResult
  getDefinition(): ExifTagDef {
    // A made-up definition takes over the tag's stored type, while a registered one keeps its own,
    // which may differ. Unknown texts borrow the text converter and so read as strings; other
    // unknown tags show their raw values.
    const { group, tag, type } = this;
    return (
      getExifTagDef(group, tag) ?? {
        name: String(tag),
        group,
        tag,
        type,
        converter: type === ExifTagType.ASCII ? ascii(tag).converter : undefined,
      }
    );
  }

  /** Such as "Exif.Photo.DateTimeOriginal". */
  getName(): string {
    return `Exif.${ExifTagGroup[this.group]}.${this.getDefinition().name}`;
  }

  getValue(): unknown {
    const { converter } = this.getDefinition();
    return converter === undefined ? this.value : converter.fromRaw(this.value);
  }
}

/**
 * The reverse of `toJSON`. Integer arrays wrap numbers that don't fit: 300 as a BYTE becomes 300 -
 * 256 = 44.
 */
function readValues(type: ExifTagType, values: readonly (number | string)[]): ExifRawValue {
  // The cast holds for the numeric types; the two fraction types below use `values` instead.
  const numbers = values as readonly number[];
  switch (type) {
    case ExifTagType.BYTE:
    case ExifTagType.ASCII:
    case ExifTagType.UNDEFINED:
      return Uint8Array.from(numbers);
    case ExifTagType.SHORT:
      return Uint16Array.from(numbers);
    case ExifTagType.LONG:
      return Uint32Array.from(numbers);
    case ExifTagType.SBYTE:
      return Int8Array.from(numbers);
    case ExifTagType.SSHORT:
      return Int16Array.from(numbers);
    case ExifTagType.SLONG:
      return Int32Array.from(numbers);
    case ExifTagType.FLOAT:
      return Float32Array.from(numbers);
    case ExifTagType.DOUBLE:
      return Float64Array.from(numbers);
    case ExifTagType.RATIONAL:
    case ExifTagType.SRATIONAL:
      return values.map((text) => Rational.fromJSON(String(text)));
    // The type may come from parsed JSON, which the compiler can't check, so a number such as 13
    // gets here.
    default:
      throw new IllegalArgumentError(`Unknown Exif tag type: ${type}`);
  }
}
