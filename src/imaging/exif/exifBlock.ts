/*
 * Turns the bytes of a block into a flat list of tags plus a thumbnail file, and such a list back
 * into bytes. Reading goes from the header to the image directory, whose pointers lead to Photo
 * and GPSInfo; Photo leads on to Iop, and the link behind the image directory's entries leads to
 * the thumbnail. Writing first gives every directory its place, then adds the entries that depend
 * on those places, and fills the buffer last. Tags that merely describe the layout are dropped on
 * both ways and made anew.
 */
import { IOError } from "@/zirca/errors";
import { toHex } from "@/zirca/string";
import type { Bytes } from "../Bytes";
import { Endianness } from "../Endianness";
import { EXIF_ENTRY_SIZE, ExifDataView } from "./ExifDataView";
import { ExifTag } from "./tags/ExifTag";
import type { ExifTagDef } from "./tags/ExifTagDef";
import { ExifTagGroup } from "./tags/ExifTagGroup";
import { ExifThumbnailCompression } from "./tags/ExifThumbnailCompression";
import { imageTagDefs } from "./tags/imageTagDefs";
import { photoTagDefs } from "./tags/photoTagDefs";
import { thumbnailTagDefs } from "./tags/thumbnailTagDefs";

// A block is a TIFF header and a tree of directories, one for each group of tags.

const LITTLE_ENDIAN_MARK = 0x4949;
/**
 * Both marks repeat a single byte, so they read the same in either byte order and can be checked
 * before the order is known.
 */
const BIG_ENDIAN_MARK = 0x4d4d;
const TIFF_VERSION = 42;
/**
 * Two bytes of mark, two of version and four for the offset of the first directory.
 */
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

/**
 * The group counts as well as the number: the Compression of a thumbnail is generated, that of the
 * image is an ordinary tag.
 */
export function isGenerated(tag: ExifTag): boolean {
  return GENERATED_TAGS.some((definition) => tag.matches(definition));
}

/** The tag that holds another directory's offset. */
type PointerDef = ExifTagDef<Uint32Array, number | null>;

/** What a block says beyond its own layout. */
export interface ExifContent {
  readonly tags: readonly ExifTag[];
  /** A JPEG file. */
  readonly thumbnail: Bytes | null;
}

/** What the first two bytes of a block say. */
export function isLittleEndian(mark: number): boolean {
  if (mark !== LITTLE_ENDIAN_MARK && mark !== BIG_ENDIAN_MARK) {
    throw new IOError(`Invalid endianness marker in Exif header: ${toHex(mark)}`);
  }
  return mark === LITTLE_ENDIAN_MARK;
}

/** Damaged entries are skipped with a warning. */
export function readExifBlock(view: ExifDataView): ExifContent {
  const littleEndian = isLittleEndian(view.getUint16(0));
  const imageOffset = view.getUint32(4, littleEndian);
  const image = view.getExifTags(imageOffset, ExifTagGroup.Image, littleEndian);
  // A missing or empty pointer gives an empty directory, so a block without Photo tags also ends
  // up without Iop tags and needs no check of its own.
  const follow = (tags: readonly ExifTag[], pointer: PointerDef, group: ExifTagGroup) => {
    const offset = getNumber(tags, pointer);
    return offset === null ? [] : view.getExifTags(offset, group, littleEndian);
  };
  const photo = follow(image, imageTagDefs.ExifTag, ExifTagGroup.Photo);
  const iop = follow(photo, photoTagDefs.InteroperabilityTag, ExifTagGroup.Iop);
  const gpsInfo = follow(image, imageTagDefs.GPSTag, ExifTagGroup.GPSInfo);

  // The count comes from the block and not from `image.length`, since skipped entries still take
  // up room. With TIFF's entries of 12 bytes, a directory at 8 with 3 entries has its link at 8 +
  // 2 + 36 = 46.
  const entryCount = view.getUint16(imageOffset, littleEndian);
  const nextOffset = view.getUint32(imageOffset + 2 + EXIF_ENTRY_SIZE * entryCount, littleEndian);
  const thumbnail =
    nextOffset === 0 ? [] : view.getExifTags(nextOffset, ExifTagGroup.Thumbnail, littleEndian);

  const tags = [...image, ...photo, ...iop, ...gpsInfo, ...thumbnail];
  // The thumbnail is read from the unfiltered list, because the filter removes the very tags that
  // locate it.
  return {
    tags: tags.filter((tag) => !isGenerated(tag)),
    thumbnail: readThumbnail(view, thumbnail),
  };
}

/**
 * All three tags are needed. A thumbnail in another compression gives null, though its other tags
 * stay in the content.
 */
function readThumbnail(view: ExifDataView, tags: readonly ExifTag[]): Bytes | null {
  const compression = getNumber(tags, thumbnailTagDefs.Compression);
  const offset = getNumber(tags, thumbnailTagDefs.JPEGInterchangeFormat);
  const length = getNumber(tags, thumbnailTagDefs.JPEGInterchangeFormatLength);
  if (compression !== ExifThumbnailCompression.JPEG || offset === null || length === null) {
    return null;
  }
  return view.getUint8Array(offset, length);
}

/**
 * Reads the raw value without a converter, so a number stored as SHORT serves as well as one
 * stored as LONG. The first match wins, and a tag without values counts as missing.
 */
function getNumber(tags: readonly ExifTag[], definition: ExifTagDef): number | null {
  const value = tags.find((tag) => tag.matches(definition))?.getRawValue()[0];
  return value === undefined ? null : Number(value);
}

/** A directory of a block that is being written. */
interface Directory {
  /**
   * Grows after the directory is placed, by the entries for which `place` reserved room.
   */
  readonly tags: ExifTag[];
  readonly offset: number;
  /**
   * The first byte behind the entries and the four-byte link to the next directory.
   */
  readonly dataOffset: number;
}

/**
 * Without tags and thumbnail the result is still a block: the header and an empty image directory,
 * 8 + 2 + 4 = 14 bytes.
 */
export function writeExifBlock(
  tags: readonly ExifTag[],
  thumbnailFile: Bytes | null,
  endianness: Endianness,
): Bytes {
  const littleEndian = endianness === Endianness.LITTLE;
  // The filter makes a new array, so the entries pushed later don't end up in the caller's list.
  const collect = (group: ExifTagGroup) =>
    tags.filter((tag) => tag.getGroup() === group && !isGenerated(tag));
  const photoTags = collect(ExifTagGroup.Photo);
  const iopTags = collect(ExifTagGroup.Iop);
  const gpsInfoTags = collect(ExifTagGroup.GPSInfo);
  const thumbnailTags = collect(ExifTagGroup.Thumbnail);
  const thumbnailData = thumbnailFile ?? new Uint8Array();

  const hasIop = iopTags.length > 0;
  // Iop is reached through a pointer in Photo, so Iop tags call for a Photo directory even when it
  // has no tags of its own.
  const hasPhoto = photoTags.length > 0 || hasIop;
  const hasGPSInfo = gpsInfoTags.length > 0;
  const hasThumbnail = thumbnailData.length > 0;

  const directories: Directory[] = [];
  let end = HEADER_SIZE;
  /** Makes room for a directory's tags, its generated entries and the values behind them. */
  const place = (tags: ExifTag[], generated: number): Directory => {
    const offset = end;
    const dataOffset = offset + 2 + EXIF_ENTRY_SIZE * (tags.length + generated) + 4;
    // Generated entries hold one number of at most four bytes, which fits in the entry itself, so
    // they need no data room although they aren't in `tags` yet.
    end = dataOffset + getDataSize(tags);
    const directory = { tags, offset, dataOffset };
    directories.push(directory);
    return directory;
  };
  // The child has to be placed before this, as its offset is the value of the pointer.
  const link = (parent: Directory, pointer: PointerDef, { offset }: Directory) =>
    parent.tags.push(ExifTag.create(pointer, Uint32Array.of(offset)));

  // The image directory is placed first because the header points to HEADER_SIZE. The second
  // argument must equal the number of entries added later, or the entries would not match the room
  // kept for them.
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
    // `end` is now behind the last directory, which is where the thumbnail file goes. Placing
    // another directory after this would make the offset wrong.
    if (hasThumbnail) thumbnail.tags.push(...createThumbnailTags(end, thumbnailData.length));
  }

  const bytes = new Uint8Array(end + thumbnailData.length);
  const view = new ExifDataView(bytes);
  view.setUint16(0, littleEndian ? LITTLE_ENDIAN_MARK : BIG_ENDIAN_MARK);
  view.setUint16(2, TIFF_VERSION, littleEndian);
  view.setUint32(4, HEADER_SIZE, littleEndian);
  // Entries are written once all links are made, when the lists are complete.
  for (const { tags, offset, dataOffset } of directories) {
    view.setExifTags(offset, tags, dataOffset, littleEndian);
  }
  // The link takes the last four bytes before the image's data; zero says that no thumbnail
  // directory follows.
  view.setUint32(image.dataOffset - 4, thumbnailOffset, littleEndian);
  bytes.set(thumbnailData, end);
  return bytes;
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
  // The text "abc" with its zero has four bytes and adds nothing, while one RATIONAL adds eight.
  return tags.reduce((sum, tag) => {
    const size = tag.getByteSize();
    return size > 4 ? sum + size : sum;
  }, 0);
}
