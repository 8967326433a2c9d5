/*
 * Edits arrays in place and tells where each former item went. The edits run through `change`,
 * which copies the array, applies the edit and has `createArrayReorderInfo` compare the two. An
 * added item gets no entry, as it had no former position.
 */
import { swap } from "@/zirca/array";
import { clamp } from "@/zirca/math";

export interface ReorderEntry<T = unknown> {
  readonly from: number;
  /** -1 for an item that was removed. */
  readonly to: number;
  readonly item: T;
}

/** Where the item of each former position went. */
export type ReorderInfo<T = unknown> = readonly ReorderEntry<T>[];

export function createArrayReorderInfo<T>(
  before: readonly T[],
  after: readonly T[],
): ReorderInfo<T> {
  // `indexOf` finds the first equal item, so items must be distinct for each to get its own place.
  return before.map((item, from) => ({ from, to: after.indexOf(item), item }));
}

// These change the array in place.

export function moveItemInArray<T>(array: T[], fromIndex: number, toIndex: number): ReorderInfo<T> {
  const [from, to] = [fromIndex, toIndex].map((index) => clamp(index, 0, array.length - 1));
  // The inner `splice` runs first: moving a of abcd to 2 makes bcd, then bcad.
  return from === to ? [] : change(array, () => array.splice(to, 0, ...array.splice(from, 1)));
}

export function switchElementsInArray<T>(
  array: T[],
  fromIndex: number,
  toIndex: number,
): ReorderInfo<T> {
  return change(array, () => swap(array, fromIndex, toIndex));
}

export function removeItemFromArray<T>(array: T[], index: number): ReorderInfo<T> {
  // `splice` would count a negative index from the end.
  return change(array, () => index >= 0 && array.splice(index, 1));
}

export function addItemToArray<T>(array: T[], index: number, item: T): ReorderInfo<T> {
  // An index equal to the length is allowed and appends.
  return change(array, () => index >= 0 && index <= array.length && array.splice(index, 0, item));
}

function change<T>(array: T[], edit: () => void): ReorderInfo<T> {
  const before = [...array];
  edit();
  return createArrayReorderInfo(before, array);
}
