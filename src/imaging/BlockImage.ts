import { IllegalArgumentError, IOError } from "@/zirca/errors";
import { type Block, type BlockKey, type BlockOwner, findBackwards, findForwards } from "./Block";
import type { Bytes } from "./Bytes";
import { ExifImage } from "./ExifImage";

/** Chooses blocks by a test, by their type, or one by one. */
export type BlockSelector<B> = ((block: B) => boolean) | number | Iterable<B>;

export interface BlockImageMessages {
  readonly empty: string;
  readonly foreign: string;
  readonly foreignReference: string;
}

/**
 * An image file that is a list of blocks, read as far as needed and rewritten without decoding the
 * image. Each change makes a new byte array, so that those handed out before keep their content.
 */
export abstract class BlockImage<B extends Block> extends ExifImage implements BlockOwner {
  /** Undefined until it is read, null when no block is left. */
  private first: B | null | undefined;

  abstract readBlock(offset: number): B | null;
  /** Reads the file's first block, and fails when it isn't the one that a file begins with. */
  protected abstract readFirst(): B;
  /** Forgets what was read from blocks like the given one. */
  protected abstract resetCaches(block: B): void;
  protected abstract getMessages(): BlockImageMessages;

  cutBlock(block: B): void {
    if (block === this.first) this.first = block.getNext();
    this.resetCaches(block);
    this.replaceBytes(block.getOffset(), block.getNextOffset(), new Uint8Array());
  }

  pasteBlock(block: B, offset: number): void {
    if (offset === this.first?.getOffset()) this.first = block;
    this.resetCaches(block);
    this.replaceBytes(offset, offset, block.getData());
  }

  private replaceBytes(start: number, end: number, bytes: Bytes): void {
    const { data } = this;
    const replaced = new Uint8Array(start + bytes.length + Math.max(data.length - end, 0));
    replaced.set(data.subarray(0, start));
    replaced.set(bytes, start);
    replaced.set(data.subarray(end), start + bytes.length);
    this.data = replaced;
  }

  protected getFirst(): B {
    if (this.first === undefined) this.first = this.readFirst();
    if (this.first === null) throw new IOError(this.getMessages().empty);
    return this.first;
  }

  protected getLast(): B {
    let last = this.getFirst();
    for (let next = last.getNext(); next; next = last.getNext()) last = next;
    return last;
  }

  protected find(predicate: (block: B) => boolean): B | null {
    return findForwards(this.getFirst(), predicate);
  }

  protected forEach(callback: (block: B) => void): this {
    this.find((block) => {
      callback(block);
      return false;
    });
    return this;
  }

  protected findLast(predicate: (block: B) => boolean): B | null {
    return findBackwards(this.getLast(), predicate);
  }

  /** All blocks, or those of a type; the key narrows it down to an identifier or keyword. */
  protected select(selector?: BlockSelector<B>, key?: BlockKey): B[] {
    if (typeof selector === "object") return [...selector];
    const blocks: B[] = [];
    this.forEach((block) => {
      const isSelected =
        typeof selector === "function"
          ? selector(block)
          : selector === undefined || block.is(selector, key);
      if (isSelected) blocks.push(block);
    });
    return blocks;
  }

  protected unlink(block: B, destroy: boolean): this {
    if (block.getImage() !== this) throw new IllegalArgumentError(this.getMessages().foreign);
    block.unlink(destroy);
    return this;
  }

  protected unlinkAll(destroy: boolean, selector?: BlockSelector<B>, key?: BlockKey): this {
    for (const block of this.select(selector, key)) this.unlink(block, destroy);
    return this;
  }

  protected insertAfter(block: B, reference: B): this {
    this.checkReference(reference);
    reference.insertAfter(block);
    return this;
  }

  protected insertBefore(block: B, reference: B): this {
    this.checkReference(reference);
    reference.insertBefore(block);
    return this;
  }

  private checkReference(reference: B): void {
    if (reference.getImage() !== this) {
      throw new IllegalArgumentError(this.getMessages().foreignReference);
    }
  }
}
