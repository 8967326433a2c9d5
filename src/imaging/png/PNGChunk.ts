import { concatArrays } from "@/zirca/array";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IllegalArgumentError, IllegalStateError, IOError } from "@/zirca/errors";
import { fromCharCodes, fromUTF8, isLatin1Compatible, toLatin1, toUTF8 } from "@/zirca/string";
import {
  Block,
  type BlockKey,
  type BlockMessages,
  type BlockOwner,
  findBackwards,
  findForwards,
  matchesKey,
} from "../Block";
import type { Bytes } from "../Bytes";
import { CRC32 } from "./CRC32";
import { PNGChunkType } from "./PNGChunkType";
import type { PNGImage } from "./PNGImage";
import { deflate, inflate } from "./zlib";

/** Length and type; the checksum's four bytes follow the payload. */
const HEADER_SIZE = 8;
const FRAME_SIZE = HEADER_SIZE + 4;
const MAX_KEYWORD_SIZE = 79;
/** The only one that the format knows: a zlib stream. */
export const COMPRESSION_METHOD = 0;

/** Texts with this keyword hold an EXIF block in hexadecimal digits. */
export const RAW_EXIF_KEYWORD = "Raw profile type exif";

const MESSAGES: BlockMessages = {
  disconnected: "PNG chunk is not connected to a PNG image",
  destroyed: "Chunk has been destroyed",
};

export interface PNGText {
  readonly keyword: string;
  readonly value: string;
  readonly translatedKeyword: string;
  readonly language: string;
}

/** A chunk of a PNG file. */
export class PNGChunk extends Block {
  constructor(
    source: BlockOwner | Bytes,
    private readonly type: PNGChunkType,
    offset: number,
    size: number,
    payloadSize: number,
  ) {
    super(source, offset, size, payloadSize);
  }

  /** A new chunk, not yet part of an image. A keyword opens the payload, ended by a zero byte. */
  static create(type: PNGChunkType, payload: Uint8Array, keyword?: string): PNGChunk {
    const opening = keyword === undefined ? new Uint8Array() : toLatin1(`${keyword}\0`);
    // The first zero byte counts: a keyword may bring one more for a field that follows it.
    if (opening.indexOf(0) > MAX_KEYWORD_SIZE) {
      throw new IllegalArgumentError(
        `PNG keyword must not exceed ${MAX_KEYWORD_SIZE} characters: ${keyword}`,
      );
    }
    const payloadSize = opening.length + payload.length;
    const size = payloadSize + FRAME_SIZE;
    const data = new Uint8Array(size);
    const view = new ExtendedDataView(data);
    view.setUint32(0, payloadSize);
    view.setUint32(4, type);
    data.set(opening, HEADER_SIZE);
    data.set(payload, HEADER_SIZE + opening.length);
    view.setUint32(size - 4, getChecksum(data));
    return new PNGChunk(data, type, 0, size, payloadSize);
  }

  /** Chooses the plainest kind of chunk that can hold the text, and compresses it when that pays. */
  static createText(
    keyword: string,
    value: string,
    language = "",
    translatedKeyword = "",
  ): PNGChunk {
    const isInternational =
      !isLatin1Compatible(value) || language !== "" || translatedKeyword !== "";
    const text = isInternational ? toUTF8(value) : toLatin1(value);
    const compressed = deflate(text);
    const isCompressed = compressed.length + 1 < value.length;
    const content = isCompressed ? compressed : text;

    if (isInternational) {
      const flags = Uint8Array.of(Number(isCompressed), COMPRESSION_METHOD);
      const names = toLatin1(`${language}\0${translatedKeyword}\0`);
      return PNGChunk.create(PNGChunkType.iTXt, concatArrays(flags, names, content), keyword);
    }
    return isCompressed
      ? PNGChunk.create(PNGChunkType.zTXt, content, `${keyword}\0`)
      : PNGChunk.create(PNGChunkType.tEXt, content, keyword);
  }

  /** The chunk at an offset, or null at the end of the data. Its checksum is not looked at. */
  static read(image: BlockOwner, offset: number): PNGChunk | null {
    if (offset < 0) throw new IllegalArgumentError(`Invalid offset: ${offset}`);
    const data = image.getData();
    if (offset >= data.length) return null;
    const view = new ExtendedDataView(data);
    const payloadSize = view.getUint32(offset);
    const type = view.getUint32(offset + 4);
    const size = payloadSize + FRAME_SIZE;
    if (offset + size > data.length) {
      throw new RangeError(
        `PNG chunk ${PNGChunkType.toString(type)} at offset ${offset} exceeds the data`,
      );
    }
    return new PNGChunk(image, type, offset, size, payloadSize);
  }

  clone(): PNGChunk {
    const data = this.getData().slice();
    return new PNGChunk(data, this.type, 0, this.getSize(), this.getPayloadSize());
  }

  override toString(): string {
    const keyword = this.getKeyword();
    const position = `@${this.getOffset()} +${this.getSize()}/${this.getPayloadSize()}`;
    return `${PNGChunkType.toString(this.type)} ${position}${keyword && ` (${keyword})`}`;
  }

  protected getPayloadStart(): number {
    return HEADER_SIZE;
  }

  protected getMessages(): BlockMessages {
    return MESSAGES;
  }

  protected override isEnd(): boolean {
    return this.type === PNGChunkType.IEND;
  }

  override getImage(): PNGImage {
    return super.getImage() as PNGImage;
  }

  getType(): PNGChunkType {
    return this.type;
  }

  hasKeyword(): boolean {
    return this.isText() || this.type === PNGChunkType.iCCP;
  }

  /** Empty for chunks that have none. */
  getKeyword(): string {
    return this.hasKeyword() ? this.parse(readKeyword) : "";
  }

  override is(type: PNGChunkType, keyword?: BlockKey): boolean {
    return this.type === type && matchesKey(this.getKeyword(), keyword);
  }

  isText(keyword?: BlockKey): boolean {
    const isText =
      this.type === PNGChunkType.tEXt ||
      this.type === PNGChunkType.zTXt ||
      this.type === PNGChunkType.iTXt;
    return isText && (keyword === undefined || matchesKey(this.getKeyword(), keyword));
  }

  isExif(): boolean {
    return this.type === PNGChunkType.eXIf || this.isText(RAW_EXIF_KEYWORD);
  }

  // The case of each letter in a chunk's name tells one of its properties.

  /** Whether the image cannot be shown without the chunk. */
  isCritical(): boolean {
    return !this.isAncillary();
  }

  isAncillary(): boolean {
    return (this.type & 0x20000000) !== 0;
  }

  isPublic(): boolean {
    return !this.isPrivate();
  }

  isPrivate(): boolean {
    return (this.type & 0x00200000) !== 0;
  }

  /** Whether the chunk stays right when others have changed. */
  isSafeToCopy(): boolean {
    return (this.type & 0x00000020) !== 0;
  }

  isUnsafeToCopy(): boolean {
    return !this.isSafeToCopy();
  }

  /** Whether the checksum is right. */
  validate(): boolean {
    const data = this.getData();
    return new ExtendedDataView(data).getUint32(data.length - 4) === getChecksum(data);
  }

  parseText(): PNGText {
    if (!this.isText()) throw new IllegalStateError("Not a text chunk");
    return this.parse((view, size) => {
      const keyword = readKeyword(view, size);
      const isInternational = this.type === PNGChunkType.iTXt;
      let isCompressed = this.type === PNGChunkType.zTXt;
      let language = "";
      let translatedKeyword = "";
      let position = keyword.length + 1;
      if (isInternational) isCompressed = view.getUint8(position++) === 1;
      if (isInternational || isCompressed) {
        const method = view.getUint8(position++);
        if (isCompressed && method !== COMPRESSION_METHOD) {
          throw new IOError(`Unsupported text compression method: ${method}`);
        }
      }
      if (isInternational) {
        language = view.getNullTerminatedString(position, size);
        position += language.length + 1;
        translatedKeyword = view.getNullTerminatedString(position, size);
        position += translatedKeyword.length + 1;
      }
      const content = this.getPayload(position);
      const text = isCompressed ? inflate(content) : content;
      const value = isInternational ? fromUTF8(text) : fromCharCodes(text);
      return { keyword, value, translatedKeyword, language };
    });
  }

  getNextChunk(): PNGChunk | null {
    return this.getNext();
  }

  getPreviousChunk(): PNGChunk | null {
    return this.getPrevious();
  }

  findNextChunk(predicate: (chunk: PNGChunk) => boolean): PNGChunk | null {
    return findForwards(this.getNextChunk(), predicate);
  }

  findPreviousChunk(predicate: (chunk: PNGChunk) => boolean): PNGChunk | null {
    return findBackwards(this.getPreviousChunk(), predicate);
  }
}

/** Of a whole chunk: the checksum covers its type and payload. */
function getChecksum(data: Uint8Array): number {
  return new CRC32().updateBytes(data, 4, data.length - 8).getChecksum();
}

function readKeyword(view: ExtendedDataView, size: number): string {
  return view.getNullTerminatedString(0, Math.min(size, MAX_KEYWORD_SIZE + 1));
}
