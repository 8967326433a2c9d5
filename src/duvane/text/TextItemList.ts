/*
 * Keeps items of text in a doubly linked list and keeps their positions in step with their
 * lengths. The list listens to its items on the owner's behalf: a changed item reaches
 * handleItemChange, and a changed length reaches the owner's changeLength before the later items
 * move. Insertions and removals update links, positions and the owner's length first, then record
 * an undo action, and tell the owner last.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import { type Signal, signal } from "@/zirca/Signal";
import { capitalize } from "@/zirca/string";
import { changeAtOnce } from "@/zirca/undo/operation";
import type { Transactionable } from "@/zirca/undo/TransactionManager";
import {
  recordAppendAction,
  recordInsertAction,
  recordRemoveAction,
} from "@/zirca/undo/undoActions";

/** What holds a list of text items: a document its blocks, a block its fragments. */
export interface TextItemOwner<Item> extends Transactionable {
  readonly onChange: { pause(): unknown; resume(): unknown };
  /**
   * Also called with 0, when an empty item comes or goes.
   */
  changeLength(delta: number): void;
  handleItemChange(): void;
  /** `reference` is the item that follows, or null. */
  handleInsertion(item: Item, reference: Item | null): void;
  handleRemoval(item: Item, reference: Item | null): void;
}

/** A stretch of text that knows where it starts in its owner. */
export abstract class TextItem<
  Item extends TextItem<Item, Owner>,
  Owner extends TextItemOwner<Item>,
> {
  @signal readonly onChange!: Signal<Item>;
  /** These two carry the difference, which is never 0. */
  @signal readonly onLengthChange!: Signal<number>;
  @signal readonly onPositionChange!: Signal<number>;

  // Only the list writes these four.
  list: TextItemList<Item, Owner> | null = null;
  previous: Item | null = null;
  next: Item | null = null;
  /** The number of characters before the item in its owner. */
  position = 0;

  protected length = 0;

  /** The names are those of the error messages. */
  constructor(
    private readonly itemName: string,
    private readonly ownerName: string,
  ) {}

  getLength(): number {
    return this.length;
  }

  isEmpty(): boolean {
    return this.length === 0;
  }

  changeLength(delta: number): void {
    if (delta === 0) return;
    // With lengths 3, 4 and 5 the items lie at 0, 3 and 7. If the second grows by 2, the owner
    // hears of it while the third is still at 7, and then the third moves to 9.
    this.length += delta;
    this.onLengthChange.emit(delta);
    moveItems(this.next, delta);
  }

  remove(this: Item): void {
    this.getList(capitalize(this.itemName)).remove(this);
  }

  insertBefore(this: Item, reference: Item): void {
    // The reference decides on the list, so the item itself may come from another list or from
    // none.
    reference.getList(`Reference ${this.itemName}`).insertBefore(this, reference);
  }

  insertAfter(this: Item, reference: Item): void {
    reference.getList(`Reference ${this.itemName}`).insertAfter(this, reference);
  }

  private getList(title: string): TextItemList<Item, Owner> {
    if (this.list === null)
      throw new IllegalArgumentError(`${title} is not in a ${this.ownerName}`);
    return this.list;
  }
}

interface Positioned {
  readonly next: Positioned | null;
  readonly onPositionChange: Signal<number>;
  position: number;
}

/** Positions follow by the difference: no edit reads the whole text again. */
function moveItems(first: Positioned | null, delta: number): void {
  if (delta === 0) return;
  for (let item = first; item !== null; item = item.next) {
    item.position += delta;
    // Sent item by item: while a handler runs, the items behind this one still have their old
    // positions.
    item.onPositionChange.emit(delta);
  }
}

/** The linked items of one owner. An item that comes from another place leaves it first. */
export class TextItemList<Item extends TextItem<Item, Owner>, Owner extends TextItemOwner<Item>>
  implements Iterable<Item>, Transactionable
{
  first: Item | null = null;
  last: Item | null = null;

  /** The names are those of the error messages. */
  constructor(
    readonly owner: Owner,
    private readonly ownerName: string,
    private readonly itemName: string,
  ) {}

  getTransactionManager() {
    return this.owner.getTransactionManager();
  }

  /** The item handed out may be removed. */
  *[Symbol.iterator](): Generator<Item> {
    let item = this.first;
    while (item !== null) {
      // Read before the item is handed out, because remove sets its next to null.
      const { next }: { next: Item | null } = item;
      yield item;
      item = next;
    }
  }

  /** The item at a boundary is the later one; `start` is where the owner itself starts. */
  getAt(index: number, start = 0): Item {
    // With lengths 3 and 4 and a start of 10, index 12 gives the first item and 13 the second.
    // Empty items are passed over in the loop, since their range holds no position.
    const position = index - start;
    if (position >= 0) {
      const { last } = this;
      // The very end, 17 in that example, lies in no item's range but belongs to the last item. 18
      // throws, and so does any index in an empty list.
      if (last !== null && position === last.position + last.getLength()) return last;
      for (const item of this) {
        if (position < item.position + item.getLength()) return item;
      }
    }
    throw new IllegalArgumentError(`Index out of bounds:${index}`);
  }

  remove(item: Item): void {
    if (item.list !== this) this.fail(`${this.itemTitle} is not in this ${this.ownerName}`);
    const { owner } = this;
    const { previous, next } = item;

    // Called directly, as the item keeps its own length and so sends no length change.
    owner.changeLength(-item.getLength());
    // Without these two, later edits of the removed item would still change its former owner.
    item.onChange.disconnect(owner.handleItemChange, owner);
    item.onLengthChange.disconnect(owner.changeLength, owner);

    if (previous === null) this.first = next;
    else previous.next = next;
    if (next === null) this.last = previous;
    else next.previous = previous;
    item.list = item.previous = item.next = null;
    item.position = 0;
    // Starts from the saved neighbor, since item.next is null by now. Taking the 4 out of lengths
    // 3, 4 and 5 moves the last item from 7 to 3.
    moveItems(next, -item.getLength());

    // The following item is recorded so that undo can insert before it, or append if there was
    // none.
    recordRemoveAction(this, this.remove, this.insertBefore, this.append, item, next);
    owner.handleRemoval(item, next);
  }

  insertBefore(item: Item, reference: Item): void {
    // Both checks come before any change, so a refused insertion leaves the list as it was.
    this.checkReference(item, reference);
    if (reference.previous === item) {
      const { itemName } = this;
      this.fail(
        `${this.itemTitle} is already the previous ${itemName} of the reference ${itemName}`,
      );
    }
    this.insert(item, reference);
    recordInsertAction(this, this.insertBefore, this.remove, item, reference);
    this.owner.handleInsertion(item, reference);
  }

  insertAfter(item: Item, reference: Item): void {
    this.checkReference(item, reference);
    const { next } = reference;
    if (next === item) {
      const { itemName } = this;
      this.fail(`${this.itemTitle} is already the next ${itemName} of the reference ${itemName}`);
    }
    // Both branches record the action and tell the owner themselves, so nothing of that is done
    // here.
    if (next === null) this.append(item);
    else this.insertBefore(item, next);
  }

  append(item: Item): void {
    if (item === this.last) {
      this.fail(`${this.itemTitle} is already the last ${this.itemName} of the ${this.ownerName}`);
    }
    this.insert(item, null);
    recordAppendAction(this, this.append, this.remove, item);
    this.owner.handleInsertion(item, null);
  }

  appendAll(items: readonly Item[]): void {
    changeAtOnce(this.owner, () => {
      // An item listed twice in a row throws at the second append; listed twice with others
      // between, it ends up at its later place.
      for (const item of items) this.append(item);
    });
  }

  set(items: readonly Item[]): void {
    changeAtOnce(this.owner, () => {
      // Cleared first, so items that are already in this list may be passed again in a new order.
      this.clear();
      this.appendAll(items);
    });
  }

  clear(): void {
    changeAtOnce(this.owner, () => {
      // From the end, so that no removal has later items to move.
      while (this.last !== null) this.remove(this.last);
    });
  }

  private insert(item: Item, next: Item | null): void {
    // Must come before the neighbors are read: if the item is in this very list, its removal
    // changes links and positions. It is a full removal, with its own undo action and a call to
    // the old owner.
    item.list?.remove(item);

    const previous = next === null ? this.last : next.previous;
    item.list = this;
    item.previous = previous;
    item.next = next;
    item.position = previous === null ? 0 : previous.position + previous.getLength();
    if (previous === null) this.first = item;
    else previous.next = item;
    if (next === null) this.last = item;
    else next.previous = item;
    moveItems(next, item.getLength());

    const { owner } = this;
    item.onChange.connect(owner.handleItemChange, owner);
    item.onLengthChange.connect(owner.changeLength, owner);
    // The connection above reports later differences, so the length the item brings along is added
    // by hand.
    owner.changeLength(item.getLength());
  }

  private checkReference(item: Item, reference: Item): void {
    const { itemName } = this;
    if (reference.list !== this) {
      this.fail(`Reference ${itemName} is not in same ${this.ownerName}`);
    }
    // The item is taken out before it is linked in, so as its own reference it would no longer be
    // in the list.
    if (reference === item) {
      this.fail(`Reference ${itemName} must not be the ${itemName} to insert`);
    }
  }

  private get itemTitle(): string {
    return capitalize(this.itemName);
  }

  private fail(message: string): never {
    throw new IllegalArgumentError(message);
  }
}
