import { IOError } from "@/zirca/errors";
import type { BlockKey } from "../Block";
import { BlockImage, type BlockImageMessages, type BlockSelector } from "../BlockImage";
import { PNGChunk } from "./PNGChunk";
import { PNGChunkType } from "./PNGChunkType";
import { hasPNGSignature, PNG_SIGNATURE_SIZE } from "./PNGHeader";

const MESSAGES: BlockImageMessages = {
  empty: "PNG data is empty",
  foreign: "Chunk doesn't belong to this image",
  foreignReference: "Reference chunk doesn't belong to this image",
};

/** A PNG file as the list of its chunks. */
export abstract class PNGChunkImage extends BlockImage<PNGChunk> {
  static accepts(data: Uint8Array): boolean {
    return hasPNGSignature(data);
  }

  readBlock(offset: number): PNGChunk | null {
    return PNGChunk.read(this, offset);
  }

  protected readFirst(): PNGChunk {
    const chunk = this.readBlock(PNG_SIGNATURE_SIZE);
    if (chunk === null) throw new IOError(MESSAGES.empty);
    if (!chunk.is(PNGChunkType.IHDR)) {
      throw new IOError("PNG data does not start with IHDR chunk");
    }
    return chunk;
  }

  protected getMessages(): BlockImageMessages {
    return MESSAGES;
  }

  getFirstChunk(): PNGChunk {
    return this.getFirst();
  }

  getLastChunk(): PNGChunk {
    return this.getLast();
  }

  /** The callback may remove the chunk that it is given. */
  forEachChunk(callback: (chunk: PNGChunk) => void): this {
    return this.forEach(callback);
  }

  getChunks(type?: PNGChunkType, keyword?: BlockKey): PNGChunk[] {
    return this.select(type, keyword);
  }

  getChunk(type: PNGChunkType, keyword?: BlockKey): PNGChunk | null {
    return this.find((chunk) => chunk.is(type, keyword));
  }

  findChunk(predicate: (chunk: PNGChunk) => boolean): PNGChunk | null {
    return this.find(predicate);
  }

  /** Walks backwards from the last chunk. */
  findLastChunk(predicate: (chunk: PNGChunk) => boolean): PNGChunk | null {
    return this.findLast(predicate);
  }

  /** Takes a chunk out, so that it can be put elsewhere. */
  removeChunk(chunk: PNGChunk): this {
    return this.unlink(chunk, false);
  }

  removeChunks(selector: BlockSelector<PNGChunk>, keyword?: BlockKey): this {
    return this.unlinkAll(false, selector, keyword);
  }

  /** Takes a chunk out for good. */
  deleteChunk(chunk: PNGChunk): this {
    return this.unlink(chunk, true);
  }

  deleteChunks(selector: BlockSelector<PNGChunk>, keyword?: BlockKey): this {
    return this.unlinkAll(true, selector, keyword);
  }

  unlinkChunk(chunk: PNGChunk, destroy: boolean): this {
    return this.unlink(chunk, destroy);
  }

  insertChunkAfter(chunk: PNGChunk, reference: PNGChunk): this {
    return this.insertAfter(chunk, reference);
  }

  insertChunkBefore(chunk: PNGChunk, reference: PNGChunk): this {
    return this.insertBefore(chunk, reference);
  }

  /** Puts a chunk behind the last of its kind; a new kind goes before the palette and the image. */
  addChunk(chunk: PNGChunk): this {
    const isSameKind = chunk.isText()
      ? (other: PNGChunk) => other.isText()
      : (other: PNGChunk) => other.getType() === chunk.getType();
    return this.insertAfter(chunk, this.findLast(isSameKind) ?? this.getFirst());
  }

  addChunks(chunks: Iterable<PNGChunk>): this {
    for (const chunk of chunks) this.addChunk(chunk);
    return this;
  }
}
