/*
 * Keeps an image's EXIF metadata in memory as one flat, ordered list of tags and an optional
 * thumbnail. Parsing and layout are left to `exifBlock`: `read` wraps its result, and `write`
 * hands the list and the thumbnail's bytes back to it. Methods for values convert through the
 * tag's definition and then use those for raw values, whose additions all pass `addTag` and its
 * check for generated tags. A thumbnail can be read only after `setThumbnailFactory` has been
 * called.
 */
import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import { clone, equals } from "@/zirca/object";
import { isEqual } from "@/zirca/protocols";
import type { Bytes } from "../Bytes";
import { Endianness, getPlatformEndianness } from "../Endianness";
import type { JPEGImage } from "../jpeg/JPEGImage";
import { ExifDataView } from "./ExifDataView";
import { isGenerated, readExifBlock, writeExifBlock } from "./exifBlock";
import { ExifTag } from "./tags/ExifTag";
import type { ExifTagDef } from "./tags/ExifTagDef";
import { ExifTagGroup } from "./tags/ExifTagGroup";
import type { ExifRawValue } from "./tags/ExifTagType";
import { gpsInfoTagDefs } from "./tags/gpsInfoTagDefs";
import { imageTagDefs } from "./tags/imageTagDefs";
import { iopTagDefs } from "./tags/iopTagDefs";
import { photoTagDefs } from "./tags/photoTagDefs";
import { thumbnailTagDefs } from "./tags/thumbnailTagDefs";

/**
 * Stands in until a factory is set. `JPEGImage` is imported as a type alone, so no import cycle
 * arises at run time. Blocks without a thumbnail can be read even before that.
 */
let createThumbnail = (_data: Bytes): JPEGImage => {
  throw new IllegalStateError("No JPEG implementation for Exif thumbnails");
};

/** The JPEG container hands itself over, since it builds on this module. */
export function setThumbnailFactory(factory: (data: Bytes) => JPEGImage): void {
  createThumbnail = factory;
}

/** Selects the tags of a group, or those of one definition. */
export type ExifTagFilter = ExifTagGroup | ExifTagDef;

/**
 * A definition is an object and a group a number. Since 0 is a group too, a test for truthiness
 * would not do.
 */
function matches(tag: ExifTag, filter: ExifTagFilter): boolean {
  return typeof filter === "object" ? tag.matches(filter) : tag.getGroup() === filter;
}

/**
 * The EXIF metadata of an image: a list of tags, in which one tag may stand several times, and a
 * thumbnail.
 */
export class Exif {
  static readonly Image = imageTagDefs;
  static readonly Thumbnail = thumbnailTagDefs;
  static readonly Photo = photoTagDefs;
  static readonly GPSInfo = gpsInfoTagDefs;
  static readonly Iop = iopTagDefs;

  /**
   * The order counts: where a tag stands several times, the getters for one value take the first.
   */
  private tags: ExifTag[];

  constructor(
    tags: readonly ExifTag[] = [],
    private thumbnail: JPEGImage | null = null,
  ) {
    // Copied, so that later changes do not reach the caller's array. Unlike `addTag`, this does
    // not refuse generated tags.
    this.tags = [...tags];
  }

  /**
   * The static getters work on a plain list of tags, without an `Exif`; the methods of the same
   * names pass their own list to them.
   */
  static getTag(tags: readonly ExifTag[], definition: ExifTagDef): ExifTag | null {
    return tags.find((tag) => tag.matches(definition)) ?? null;
  }

  static getRawTagValue(tags: readonly ExifTag[], definition: ExifTagDef): ExifRawValue | null {
    return Exif.getTag(tags, definition)?.getRawValue() ?? null;
  }

  static getTagValue<Raw extends ExifRawValue, Value>(
    tags: readonly ExifTag[],
    definition: ExifTagDef<Raw, Value>,
  ): Value | null {
    const tag = Exif.getTag(tags, definition);
    // Null means that the tag is absent; the converter is not called then.
    return tag === null ? null : convert(tag, definition);
  }

  /** Reads a block from its byte-order mark on. Damaged entries are skipped with a warning. */
  static read(bytes: Uint8Array): Exif;
  static read(buffer: ArrayBufferLike, start?: number, length?: number): Exif;
  static read(data: Uint8Array | ArrayBufferLike, start?: number, length?: number): Exif {
    // A typed array brings its own offset and length, so `start` and `length` count for a bare
    // buffer only.
    const view = ArrayBuffer.isView(data)
      ? new ExifDataView(data)
      : new ExifDataView(data, start, length);
    const { tags, thumbnail } = readExifBlock(view);
    return new Exif(tags, thumbnail && createThumbnail(thumbnail));
  }

  /** Writes a block, by default in the platform's byte order. */
  write(endianness: Endianness = getPlatformEndianness()): Bytes {
    return writeExifBlock(this.tags, this.thumbnail?.getData() ?? null, endianness);
  }

  clone(): Exif {
    // The constructor copies the list, but both lists hold the same `ExifTag` objects. The
    // thumbnail is cloned.
    return new Exif(this.tags, clone(this.thumbnail));
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      ({ tags, thumbnail }) => equals(this.tags, tags) && equals(this.thumbnail, thumbnail),
    );
  }

  getTags(filter?: ExifTagFilter): ExifTag[] {
    // A new array even without a filter, so callers can change the result without touching this
    // list.
    return filter === undefined ? [...this.tags] : this.tags.filter((tag) => matches(tag, filter));
  }

  getTag(definition: ExifTagDef): ExifTag | null {
    return Exif.getTag(this.tags, definition);
  }

  removeTag(tag: ExifTag): boolean {
    // Looks for this very object; an equal tag read from another block is not found.
    const index = this.tags.indexOf(tag);
    // Without this, `splice(-1, 1)` would remove the last tag.
    if (index < 0) return false;
    this.tags.splice(index, 1);
    return true;
  }

  /** Returns the removed tags. */
  removeTags(filter?: ExifTagFilter): ExifTag[] {
    const removed = this.getTags(filter);
    // The set compares by identity and spares a search through `removed` for each tag.
    const isRemoved = new Set(removed);
    this.tags = this.tags.filter((tag) => !isRemoved.has(tag));
    return removed;
  }

  addTag(tag: ExifTag): this {
    // Pointers to other directories, for example, follow from the layout and are made when
    // writing.
    if (isGenerated(tag)) {
      throw new IllegalArgumentError(
        `Automatically generated tag must not be added manually: ${tag.getName()}`,
      );
    }
    this.tags.push(tag);
    return this;
  }

  /** Replaces all tags of the same group and number. */
  setTag(tag: ExifTag): this {
    // Must come before the adding, as the new tag matches its own definition and would be removed
    // as well.
    this.removeTags(tag.getDefinition());
    return this.addTag(tag);
  }

  getRawTagValue(definition: ExifTagDef): ExifRawValue | null {
    return Exif.getRawTagValue(this.tags, definition);
  }

  getRawTagValues(definition: ExifTagDef): ExifRawValue[] {
    return this.getTags(definition).map((tag) => tag.getRawValue());
  }

  addRawTagValue<Raw extends ExifRawValue>(definition: ExifTagDef<Raw>, value: Raw): ExifTag {
    const tag = ExifTag.create(definition, value);
    this.addTag(tag);
    return tag;
  }

  setRawTagValue<Raw extends ExifRawValue>(definition: ExifTagDef<Raw>, value: Raw): ExifTag {
    this.removeTags(definition);
    return this.addRawTagValue(definition, value);
  }

  setRawTagValues<Raw extends ExifRawValue>(
    definition: ExifTagDef<Raw>,
    values: readonly Raw[],
  ): ExifTag[] {
    // Removes once, before the loop; calling `setRawTagValue` for each value would leave just the
    // last. An empty `values` simply removes the tag.
    this.removeTags(definition);
    return values.map((value) => this.addRawTagValue(definition, value));
  }

  getTagValue<Raw extends ExifRawValue, Value>(definition: ExifTagDef<Raw, Value>): Value | null {
    return Exif.getTagValue(this.tags, definition);
  }

  getTagValues<Raw extends ExifRawValue, Value>(definition: ExifTagDef<Raw, Value>): Value[] {
    // Gives the values in list order, such as 6 and 8 for an orientation added twice, and an empty
    // array instead of null when there are none.
    return this.getTags(definition).map((tag) => convert(tag, definition));
  }

  addTagValue<Raw extends ExifRawValue, Value>(
    definition: ExifTagDef<Raw, Value>,
    value: Value,
  ): ExifTag {
    return this.addRawTagValue(definition, toRaw(definition, value));
  }

  setTagValue<Raw extends ExifRawValue, Value>(
    definition: ExifTagDef<Raw, Value>,
    value: Value,
  ): ExifTag {
    // The argument is converted before the call, so when a converter throws, the old tags are
    // still there.
    return this.setRawTagValue(definition, toRaw(definition, value));
  }

  setTagValues<Raw extends ExifRawValue, Value>(
    definition: ExifTagDef<Raw, Value>,
    values: readonly Value[],
  ): ExifTag[] {
    // Here too all values are converted before the old tags go.
    return this.setRawTagValues(
      definition,
      values.map((value) => toRaw(definition, value)),
    );
  }

  getThumbnail(): JPEGImage | null {
    return this.thumbnail;
  }

  setThumbnail(thumbnail: JPEGImage | null): this {
    // Null removes the thumbnail. The image is kept as it is, not copied.
    this.thumbnail = thumbnail;
    return this;
  }
}

function convert<Raw extends ExifRawValue, Value>(
  tag: ExifTag,
  { converter }: ExifTagDef<Raw, Value>,
): Value {
  const raw = tag.getRawValue() as Raw;
  // Without a converter the raw value already is the value, and the casts change nothing at run
  // time.
  return converter === undefined ? (raw as unknown as Value) : converter.fromRaw(raw);
}

function toRaw<Raw extends ExifRawValue, Value>(
  { converter }: ExifTagDef<Raw, Value>,
  value: Value,
): Raw {
  // The reverse of `convert`, with the same rule for definitions that have no converter.
  return converter === undefined ? (value as unknown as Raw) : converter.toRaw(value);
}
