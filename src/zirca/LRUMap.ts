/*
 * Combines a hash map, which finds an entry by its key, with a doubly linked list that holds the
 * same entries in order of use. A use moves the entry to the end of the list, so the one to forget
 * is at its start. Both structures must hold the same entries at all times, so whatever adds or
 * removes one has to change the two together.
 */
import { IllegalArgumentError } from "./errors";

/**
 * `previous` leads to the entry used less recently, `next` to the one used more recently; null
 * marks an end of the list.
 */
interface Entry<K, V> {
  readonly key: K;
  value: V;
  previous: Entry<K, V> | null;
  next: Entry<K, V> | null;
}

/**
 * A map that holds at most `maxSize` entries and forgets the least recently used one first.
 * Reading, testing and writing an entry count as uses; iterating, from the least to the most
 * recently used, does not. The entry at hand may be deleted while iterating.
 */
export class LRUMap<K, V> implements Iterable<[K, V]> {
  private readonly index = new Map<K, Entry<K, V>>();
  private first: Entry<K, V> | null = null;
  private last: Entry<K, V> | null = null;

  constructor(private readonly maxSize: number) {
    // Written as a negation so that NaN is refused as well.
    if (!(maxSize > 0)) {
      throw new IllegalArgumentError(`maxSize must be larger than 0 but is ${maxSize}`);
    }
  }

  get size(): number {
    return this.index.size;
  }

  get(key: K): V | undefined {
    const entry = this.index.get(key);
    // The test is on the entry, not on its value, so a stored undefined still counts as a use.
    // `has` tells it from a missing key.
    if (entry === undefined) return undefined;
    this.touch(entry);
    return entry.value;
  }

  has(key: K): boolean {
    const entry = this.index.get(key);
    if (entry === undefined) return false;
    this.touch(entry);
    return true;
  }

  set(key: K, value: V): this {
    const entry = this.index.get(key);
    if (entry !== undefined) {
      entry.value = value;
      this.touch(entry);
      return this;
    }
    // Room is made before the new entry goes in. One removal is enough, since each call adds at
    // most one entry.
    if (this.first !== null && this.index.size >= this.maxSize) this.delete(this.first.key);
    const added: Entry<K, V> = { key, value, previous: null, next: null };
    this.index.set(key, added);
    this.append(added);
    return this;
  }

  delete(key: K): boolean {
    const entry = this.index.get(key);
    if (entry === undefined) return false;
    this.index.delete(key);
    this.unlink(entry);
    return true;
  }

  clear(): void {
    this.index.clear();
    this.first = null;
    this.last = null;
  }

  *keys(): Generator<K, void> {
    // `entry.next` is read only when the caller asks for more, so an entry appended behind the one
    // at hand is still visited.
    for (let entry = this.first; entry !== null; entry = entry.next) {
      yield entry.key;
    }
  }

  *values(): Generator<V, void> {
    for (let entry = this.first; entry !== null; entry = entry.next) {
      yield entry.value;
    }
  }

  *entries(): Generator<[K, V], void> {
    for (let entry = this.first; entry !== null; entry = entry.next) {
      yield [entry.key, entry.value];
    }
  }

  [Symbol.iterator](): Generator<[K, V], void> {
    return this.entries();
  }

  forEach(callback: (value: V, key: K, map: LRUMap<K, V>) => void, thisArg?: unknown): void {
    for (let entry = this.first; entry !== null; entry = entry.next) {
      callback.call(thisArg, entry.value, entry.key, this);
    }
  }

  private touch(entry: Entry<K, V>): void {
    if (entry !== this.last) {
      // This has to come before `append`, which overwrites the links that `unlink` needs to join
      // the neighbours.
      this.unlink(entry);
      this.append(entry);
    }
  }

  private append(entry: Entry<K, V>): void {
    entry.previous = this.last;
    // `unlink` leaves the old link in place. Without this reset, moving "a" behind "b" would leave
    // each pointing to the other, and iterating would never end.
    entry.next = null;
    if (this.last === null) {
      this.first = entry;
    } else {
      this.last.next = entry;
    }
    this.last = entry;
  }

  /** Leaves `entry.next` in place, so that an iteration that stands on the entry can go on. */
  private unlink(entry: Entry<K, V>): void {
    // Taking "b" out of a, b, c makes "c" the next of "a" and "a" the previous of "c". At either
    // end, `first` or `last` moves instead of a neighbour's link.
    if (entry.previous === null) {
      this.first = entry.next;
    } else {
      entry.previous.next = entry.next;
    }
    if (entry.next === null) {
      this.last = entry.previous;
    } else {
      entry.next.previous = entry.previous;
    }
  }
}
