import { equals } from "@/zirca/array";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IllegalStateError } from "@/zirca/errors";
import { isEqual } from "@/zirca/protocols";
import type { Bytes } from "./Bytes";

/** An identifier or keyword, or a pattern to find in it. */
export type BlockKey = string | RegExp;

export function matchesKey(text: string, key: BlockKey | undefined): boolean {
  if (key === undefined) return true;
  return typeof key === "string" ? text === key : text.search(key) >= 0;
}

export interface BlockMessages {
  readonly disconnected: string;
  readonly destroyed: string;
}

/** What a block needs of the image that it is part of. */
export interface BlockOwner {
  getData(): Bytes;
  /** The block at an offset, or null at the end of the list. */
  readBlock(offset: number): Block | null;
  /** The image's share of a block's removal, while the block's links still stand. */
  cutBlock(block: Block): void;
  /** The image's share of a block's insertion, while the block is still detached. */
  pasteBlock(block: Block, offset: number): void;
}

/**
 * One of the blocks that make up an image file. While connected to an image it shows that image's
 * current bytes; detached, it keeps bytes of its own; destroyed, it has none. The blocks of an image
 * are linked to each other, and read one by one as far as someone walks.
 */
export abstract class Block {
  /** Undefined until it is read. */
  private next: this | null | undefined;
  private previous: this | null = null;

  protected constructor(
    private source: BlockOwner | Bytes | null,
    /** Where the block begins in its image. */
    private offset: number,
    private size: number,
    private payloadSize: number,
  ) {}

  /** Where the payload begins in the block. */
  protected abstract getPayloadStart(): number;
  protected abstract getMessages(): BlockMessages;
  /** Whether the image ends with this block. What lies behind it is no longer part of the image. */
  protected abstract isEnd(): boolean;
  abstract clone(): Block;
  /** Whether the block is of a type and, when a key is given, has that key. */
  abstract is(type: number, key?: BlockKey): boolean;

  equals(other: unknown): boolean {
    return isEqual(this, other, (block) => equals(this.getData(), block.getData()));
  }

  getImage(): BlockOwner {
    const { source } = this;
    if (source === null || source instanceof Uint8Array) {
      throw new IllegalStateError(this.getMessages().disconnected);
    }
    return source;
  }

  isConnected(): boolean {
    return this.source !== null && !(this.source instanceof Uint8Array);
  }

  /** The whole block; a view of the image's bytes while it is connected. */
  getData(): Bytes {
    const { source, offset, size } = this;
    if (source === null) throw new IllegalStateError(this.getMessages().destroyed);
    return source instanceof Uint8Array ? source : source.getData().subarray(offset, offset + size);
  }

  /** A view of the payload from the given offset on. */
  getPayload(offset = 0): Bytes {
    const start = this.getPayloadStart();
    return this.getData().subarray(start + offset, start + this.payloadSize);
  }

  getOffset(): number {
    return this.offset;
  }

  getNextOffset(): number {
    return this.offset + this.size;
  }

  getSize(): number {
    return this.size;
  }

  getPayloadSize(): number {
    return this.payloadSize;
  }

  /** Hands the payload from the given offset on to a parser, which cannot read beyond it. */
  parse<Result>(parser: (view: ExtendedDataView, size: number) => Result, offset = 0): Result {
    const payload = this.getPayload(offset);
    const size = this.payloadSize - offset;
    if (payload.length !== size) {
      throw new RangeError(
        `Expected ${size} bytes from offset ${offset} but got ${payload.length}`,
      );
    }
    return parser(new ExtendedDataView(payload), size);
  }

  /** Moves this block and those behind it, as far as they are read. */
  move(delta: number): this {
    for (let block: this | null | undefined = this; block; block = block.next) {
      block.offset += delta;
    }
    return this;
  }

  /** Takes the block out of its image with a copy of its bytes, so that it can be put elsewhere. */
  remove(): this {
    return this.unlink(false);
  }

  /** Takes the block out of its image for good. */
  delete(): this {
    return this.unlink(true);
  }

  unlink(destroy: boolean): this {
    const data = destroy ? null : this.getData().slice();
    if (this.isConnected()) {
      this.getImage().cutBlock(this);
      const { previous, next } = this;
      if (previous) previous.next = next;
      if (next) {
        next.previous = previous;
        next.move(-this.size);
      }
    }
    this.source = data;
    this.offset = 0;
    this.next = null;
    this.previous = null;
    if (destroy) {
      this.size = 0;
      this.payloadSize = 0;
    }
    return this;
  }

  /** Puts a block behind this one, taking it out of the image that it was in. */
  insertAfter(block: this): this {
    const image = this.getImage();
    if (block === this) return this;
    block.remove();
    block.connect(image, this.getNextOffset(), this, this.next);
    return this;
  }

  /** Puts a block before this one, taking it out of the image that it was in. */
  insertBefore(block: this): this {
    const image = this.getImage();
    if (block === this) return this;
    block.remove();
    block.connect(image, this.offset, this.previous, this);
    return this;
  }

  private connect(
    image: BlockOwner,
    offset: number,
    previous: this | null,
    next: this | null | undefined,
  ): void {
    image.pasteBlock(this, offset);
    this.source = image;
    this.offset = offset;
    this.previous = previous;
    this.next = next;
    if (previous) previous.next = this;
    if (next) {
      next.previous = this;
      next.move(this.size);
    }
  }

  getNext(): this | null {
    if (this.isEnd()) return null;
    if (this.next === undefined) {
      const next = this.getImage().readBlock(this.getNextOffset()) as this | null;
      if (next) next.previous = this;
      this.next = next;
    }
    return this.next;
  }

  getPrevious(): this | null {
    return this.previous;
  }
}

type Predicate<B> = (block: B) => boolean;

/** Walks from a block on. Its neighbour is taken first, so that the test may remove the block. */
export function findForwards<B extends Block>(start: B | null, predicate: Predicate<B>): B | null {
  let block = start;
  while (block) {
    const next: B | null = block.getNext();
    if (predicate(block)) return block;
    block = next;
  }
  return null;
}

/** Walks from a block back, like {@link findForwards}. */
export function findBackwards<B extends Block>(start: B | null, predicate: Predicate<B>): B | null {
  let block = start;
  while (block) {
    const previous: B | null = block.getPrevious();
    if (predicate(block)) return block;
    block = previous;
  }
  return null;
}
