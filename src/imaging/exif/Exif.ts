import { IllegalArgumentError, IllegalStateError, IOError } from "@/zirca/errors";
import { clone, equals } from "@/zirca/object";
import { isEqual } from "@/zirca/protocols";
import { toHex } from "@/zirca/string";
import type { Bytes } from "../Bytes";
import { Endianness, getPlatformEndianness } from "../Endianness";
import type { JPEGImage } from "../jpeg/JPEGImage";
import { EXIF_ENTRY_SIZE, ExifDataView } from "./ExifDataView";
import { ExifTag } from "./tags/ExifTag";
import type { ExifTagDef } from "./tags/ExifTagDef";
import { ExifTagGroup } from "./tags/ExifTagGroup";
import type { ExifRawValue } from "./tags/ExifTagType";
import { ExifThumbnailCompression } from "./tags/ExifThumbnailCompression";
import { gpsInfoTagDefs } from "./tags/gpsInfoTagDefs";
import { imageTagDefs } from "./tags/imageTagDefs";
import { iopTagDefs } from "./tags/iopTagDefs";
import { photoTagDefs } from "./tags/photoTagDefs";
import { thumbnailTagDefs } from "./tags/thumbnailTagDefs";

const LITTLE_ENDIAN_MARK = 0x4949;
const BIG_ENDIAN_MARK = 0x4d4d;
const TIFF_VERSION = 42;
const HEADER_SIZE = 8;

/** These follow from the layout of a block: they are left out when reading and made when writing. */
const GENERATED_TAGS: readonly ExifTagDef[] = [
  imageTagDefs.ExifTag,
  imageTagDefs.GPSTag,
  photoTagDefs.InteroperabilityTag,
  thumbnailTagDefs.Compression,
  thumbnailTagDefs.JPEGInterchangeFormat,
  thumbnailTagDefs.JPEGInterchangeFormatLength,
];

function isGenerated(tag: ExifTag): boolean {
  return GENERATED_TAGS.some((definition) => tag.matches(definition));
}

let createThumbnail = (_data: Bytes): JPEGImage => {
  throw new IllegalStateError("No JPEG implementation for Exif thumbnails");
};

/** The JPEG container hands itself over, since it builds on this module. */
export function setThumbnailFactory(factory: (data: Bytes) => JPEGImage): void {
  createThumbnail = factory;
}

/** Selects the tags of a group, or those of one definition. */
export type ExifTagFilter = ExifTagGroup | ExifTagDef;

function matches(tag: ExifTag, filter: ExifTagFilter): boolean {
  return typeof filter === "object" ? tag.matches(filter) : tag.getGroup() === filter;
}

/** The tag that holds another directory's offset. */
type PointerDef = ExifTagDef<Uint32Array, number | null>;

/** A directory of a block that is being written. */
interface Directory {
  readonly tags: ExifTag[];
  readonly offset: number;
  readonly dataOffset: number;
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

  private tags: ExifTag[];

  constructor(
    tags: readonly ExifTag[] = [],
    private thumbnail: JPEGImage | null = null,
  ) {
    this.tags = [...tags];
  }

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
    return tag === null ? null : convert(tag, definition);
  }

  /** Reads a block from its byte-order mark on. Damaged entries are skipped with a warning. */
  static read(bytes: Uint8Array): Exif;
  static read(buffer: ArrayBufferLike, start?: number, length?: number): Exif;
  static read(data: Uint8Array | ArrayBufferLike, start?: number, length?: number): Exif {
    const view = ArrayBuffer.isView(data)
      ? new ExifDataView(data)
      : new ExifDataView(data, start, length);
    const mark = view.getUint16(0);
    if (mark !== LITTLE_ENDIAN_MARK && mark !== BIG_ENDIAN_MARK) {
      throw new IOError(`Invalid endianness marker in Exif header: ${toHex(mark)}`);
    }
    const littleEndian = mark === LITTLE_ENDIAN_MARK;

    const imageOffset = view.getUint32(4, littleEndian);
    const image = view.getExifTags(imageOffset, ExifTagGroup.Image, littleEndian);
    const follow = (tags: readonly ExifTag[], pointer: PointerDef, group: ExifTagGroup) => {
      const offset = Exif.getTagValue(tags, pointer);
      return offset === null ? [] : view.getExifTags(offset, group, littleEndian);
    };
    const photo = follow(image, imageTagDefs.ExifTag, ExifTagGroup.Photo);
    const iop = follow(photo, photoTagDefs.InteroperabilityTag, ExifTagGroup.Iop);
    const gpsInfo = follow(image, imageTagDefs.GPSTag, ExifTagGroup.GPSInfo);

    const entryCount = view.getUint16(imageOffset, littleEndian);
    const nextOffset = view.getUint32(imageOffset + 2 + EXIF_ENTRY_SIZE * entryCount, littleEndian);
    const thumbnail =
      nextOffset === 0 ? [] : view.getExifTags(nextOffset, ExifTagGroup.Thumbnail, littleEndian);

    const tags = [...image, ...photo, ...iop, ...gpsInfo, ...thumbnail];
    return new Exif(
      tags.filter((tag) => !isGenerated(tag)),
      readThumbnail(view, thumbnail),
    );
  }

  /** Writes a block, by default in the platform's byte order. */
  write(endianness: Endianness = getPlatformEndianness()): Bytes {
    const littleEndian = endianness === Endianness.LITTLE;
    const collect = (group: ExifTagGroup) => this.getTags(group).filter((tag) => !isGenerated(tag));
    const photoTags = collect(ExifTagGroup.Photo);
    const iopTags = collect(ExifTagGroup.Iop);
    const gpsInfoTags = collect(ExifTagGroup.GPSInfo);
    const thumbnailTags = collect(ExifTagGroup.Thumbnail);
    const thumbnailData = this.thumbnail?.getData() ?? new Uint8Array();

    const hasIop = iopTags.length > 0;
    const hasPhoto = photoTags.length > 0 || hasIop;
    const hasGPSInfo = gpsInfoTags.length > 0;
    const hasThumbnail = thumbnailData.length > 0;

    const directories: Directory[] = [];
    let end = HEADER_SIZE;
    /** Makes room for a directory's tags, its generated entries and the values behind them. */
    const place = (tags: ExifTag[], generated: number): Directory => {
      const offset = end;
      const dataOffset = offset + 2 + EXIF_ENTRY_SIZE * (tags.length + generated) + 4;
      end = dataOffset + getDataSize(tags);
      const directory = { tags, offset, dataOffset };
      directories.push(directory);
      return directory;
    };
    const link = (parent: Directory, pointer: PointerDef, { offset }: Directory) =>
      parent.tags.push(ExifTag.create(pointer, Uint32Array.of(offset)));

    const image = place(collect(ExifTagGroup.Image), Number(hasPhoto) + Number(hasGPSInfo));
    if (hasPhoto) {
      const photo = place(photoTags, Number(hasIop));
      link(image, imageTagDefs.ExifTag, photo);
      if (hasIop) link(photo, photoTagDefs.InteroperabilityTag, place(iopTags, 0));
    }
    if (hasGPSInfo) link(image, imageTagDefs.GPSTag, place(gpsInfoTags, 0));
    let thumbnailOffset = 0;
    if (thumbnailTags.length > 0 || hasThumbnail) {
      const thumbnail = place(thumbnailTags, hasThumbnail ? 3 : 0);
      thumbnailOffset = thumbnail.offset;
      if (hasThumbnail) thumbnail.tags.push(...createThumbnailTags(end, thumbnailData.length));
    }

    const bytes = new Uint8Array(end + thumbnailData.length);
    const view = new ExifDataView(bytes);
    view.setUint16(0, littleEndian ? LITTLE_ENDIAN_MARK : BIG_ENDIAN_MARK);
    view.setUint16(2, TIFF_VERSION, littleEndian);
    view.setUint32(4, HEADER_SIZE, littleEndian);
    for (const { tags, offset, dataOffset } of directories) {
      view.setExifTags(offset, tags, dataOffset, littleEndian);
    }
    view.setUint32(image.dataOffset - 4, thumbnailOffset, littleEndian);
    bytes.set(thumbnailData, end);
    return bytes;
  }

  clone(): Exif {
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
    return filter === undefined ? [...this.tags] : this.tags.filter((tag) => matches(tag, filter));
  }

  getTag(definition: ExifTagDef): ExifTag | null {
    return Exif.getTag(this.tags, definition);
  }

  removeTag(tag: ExifTag): boolean {
    const index = this.tags.indexOf(tag);
    if (index < 0) return false;
    this.tags.splice(index, 1);
    return true;
  }

  /** Returns the removed tags. */
  removeTags(filter?: ExifTagFilter): ExifTag[] {
    const removed = this.getTags(filter);
    const isRemoved = new Set(removed);
    this.tags = this.tags.filter((tag) => !isRemoved.has(tag));
    return removed;
  }

  addTag(tag: ExifTag): this {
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
    this.removeTags(definition);
    return values.map((value) => this.addRawTagValue(definition, value));
  }

  getTagValue<Raw extends ExifRawValue, Value>(definition: ExifTagDef<Raw, Value>): Value | null {
    return Exif.getTagValue(this.tags, definition);
  }

  getTagValues<Raw extends ExifRawValue, Value>(definition: ExifTagDef<Raw, Value>): Value[] {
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
    return this.setRawTagValue(definition, toRaw(definition, value));
  }

  setTagValues<Raw extends ExifRawValue, Value>(
    definition: ExifTagDef<Raw, Value>,
    values: readonly Value[],
  ): ExifTag[] {
    return this.setRawTagValues(
      definition,
      values.map((value) => toRaw(definition, value)),
    );
  }

  getThumbnail(): JPEGImage | null {
    return this.thumbnail;
  }

  setThumbnail(thumbnail: JPEGImage | null): this {
    this.thumbnail = thumbnail;
    return this;
  }
}

function convert<Raw extends ExifRawValue, Value>(
  tag: ExifTag,
  { converter }: ExifTagDef<Raw, Value>,
): Value {
  const raw = tag.getRawValue() as Raw;
  return converter === undefined ? (raw as unknown as Value) : converter.fromRaw(raw);
}

function toRaw<Raw extends ExifRawValue, Value>(
  { converter }: ExifTagDef<Raw, Value>,
  value: Value,
): Raw {
  return converter === undefined ? (value as unknown as Raw) : converter.toRaw(value);
}

function readThumbnail(view: ExifDataView, tags: readonly ExifTag[]): JPEGImage | null {
  const compression = Exif.getTagValue(tags, thumbnailTagDefs.Compression);
  const offset = Exif.getTagValue(tags, thumbnailTagDefs.JPEGInterchangeFormat);
  const length = Exif.getTagValue(tags, thumbnailTagDefs.JPEGInterchangeFormatLength);
  if (compression !== ExifThumbnailCompression.JPEG || offset === null || length === null) {
    return null;
  }
  return createThumbnail(view.getUint8Array(offset, length));
}

function createThumbnailTags(offset: number, length: number): ExifTag[] {
  const { Compression, JPEGInterchangeFormat, JPEGInterchangeFormatLength } = thumbnailTagDefs;
  return [
    ExifTag.create(Compression, Uint16Array.of(ExifThumbnailCompression.JPEG)),
    ExifTag.create(JPEGInterchangeFormat, Uint32Array.of(offset)),
    ExifTag.create(JPEGInterchangeFormatLength, Uint32Array.of(length)),
  ];
}

/** The room that values of more than four bytes take behind their directory. */
function getDataSize(tags: readonly ExifTag[]): number {
  return tags.reduce((sum, tag) => {
    const size = tag.getByteSize();
    return size > 4 ? sum + size : sum;
  }, 0);
}
