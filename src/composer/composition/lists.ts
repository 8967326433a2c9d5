import { IllegalArgumentError } from "@/zirca/errors";
import type { Dimension } from "@/zirca/math/Dimension";

/** Fails unless the index is a whole number below the count. */
export function checkIndex(index: number, count: number): void {
  if (!(Number.isInteger(index) && index >= 0 && index < count)) {
    throw new RangeError(`Index out of bounds: ${index}`);
  }
}

export function getItemAt<Item>(items: readonly Item[], index: number): Item {
  checkIndex(index, items.length);
  return items[index];
}

/** The end of the run of items from `start` on that have the size of the first; exclusive. */
export function findRunEnd(items: readonly { getSize(): Dimension }[], start: number): number {
  const size = items[start].getSize();
  let end = start + 1;
  while (end < items.length && items[end].getSize().equals(size)) end++;
  return end;
}

/** The first answer that is not null, asking the items in turn. */
export function findFirst<Item, Answer>(
  items: readonly Item[],
  ask: (item: Item) => Answer | null,
): Answer | null {
  for (const item of items) {
    const answer = ask(item);
    if (answer !== null) return answer;
  }
  return null;
}

/** Whether both lists are equally long and the items at each index match. */
export function matchPairwise<Item>(
  items: readonly Item[],
  others: readonly Item[],
  matches: (item: Item, other: Item) => boolean,
): boolean {
  return items.length === others.length && items.every((item, i) => matches(item, others[i]));
}

/** A list that a stored design must have. */
export function getStoredList<Item>(list: readonly Item[], key: string): readonly Item[] {
  if (!Array.isArray(list)) throw new IllegalArgumentError(`The design has no list of "${key}"`);
  return list;
}
