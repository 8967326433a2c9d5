import { IllegalArgumentError } from "@/zirca/errors";

/** A stretch of the laid-out text, with indexes in the document. */
interface Stretch {
  getIndex(): number;
  getLength(): number;
}

/** The first item that ends at or beyond the position, or else the last one. */
export function findAtPosition<Item>(
  items: readonly Item[],
  position: number,
  getEnd: (item: Item) => number,
): Item | null {
  return items.find((item) => getEnd(item) >= position) ?? items.at(-1) ?? null;
}

/** The end of an item belongs to the next one, that of the last to itself. */
export function findAtIndex<Item extends Stretch>(items: readonly Item[], index: number): Item {
  const found = items.find((item, position) => {
    const offset = index - item.getIndex();
    const length = item.getLength();
    return offset >= 0 && (offset < length || (offset === length && position === items.length - 1));
  });
  if (found === undefined) throw new IllegalArgumentError(`Index out of bounds:${index}`);
  return found;
}
