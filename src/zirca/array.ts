import { IllegalArgumentError } from "./errors";
import { isIdentifiable, type TypedArray } from "./protocols";

const TYPED_ARRAY_KINDS = [
  Uint8Array,
  Uint8ClampedArray,
  Uint16Array,
  Uint32Array,
  Int8Array,
  Int16Array,
  Int32Array,
  Float32Array,
  Float64Array,
] as const;

/** The first occurrence of each value. Values that offer `getId` are the same when their ids are. */
export function unique<T>(array: Iterable<T>): T[] {
  const seen = new Set<unknown>();
  const result: T[] = [];
  for (const value of array) {
    const representative = isIdentifiable(value) ? value.getId() : value;
    if (!seen.has(representative)) {
      seen.add(representative);
      result.push(value);
    }
  }
  return result;
}

export function empty<T>(array: T[]): T[] {
  array.length = 0;
  return array;
}

/** Compares entries by identity from `start` on, over the longer list when no length is given. */
export function equals(
  array1: ArrayLike<unknown>,
  array2: ArrayLike<unknown>,
  start = 0,
  length?: number | null,
): boolean {
  const end = start + (length ?? Math.max(array1.length, array2.length) - start);
  for (let i = start; i < end; i++) {
    if (array1[i] !== array2[i]) return false;
  }
  return true;
}

/** True for arrays, typed arrays and the platform's lists, not for a record with a length entry. */
export function isArrayLike(object: unknown): object is ArrayLike<unknown> {
  return (
    typeof object === "object" &&
    object !== null &&
    typeof (object as { length?: unknown }).length === "number" &&
    !Object.prototype.propertyIsEnumerable.call(object, "length")
  );
}

export function isTypedArray(object: unknown): object is TypedArray {
  return TYPED_ARRAY_KINDS.some((kind) => object instanceof kind);
}

/** Judges by the first entry alone. */
export function isTypedArrays(object: unknown): object is TypedArray[] {
  return Array.isArray(object) && isTypedArray(object[0]);
}

/** Typed arrays must all be of one kind. A single argument is returned itself, not copied. */
export function concatArrays<A extends TypedArray>(...arrays: A[]): A;
export function concatArrays<T>(...arrays: (T | readonly T[])[]): T[];
export function concatArrays(...arrays: unknown[]): unknown {
  if (arrays.length === 0) throw new IllegalArgumentError("At least one array must be specified");
  if (arrays.length === 1) return arrays[0];
  return isTypedArrays(arrays) ? concatTypedArrays(arrays) : ([] as unknown[]).concat(...arrays);
}

function concatTypedArrays(arrays: readonly TypedArray[]): TypedArray {
  const kind = arrays[0].constructor as new (length: number) => TypedArray;
  const bytes = arrays.reduce((sum, array) => sum + array.byteLength, 0);
  const result = new kind(bytes / arrays[0].BYTES_PER_ELEMENT);
  let position = 0;
  for (const array of arrays) {
    result.set(array, position);
    position += array.length;
  }
  return result;
}

export function swap<T>(array: T[], index1: number, index2: number): T[] {
  const value = array[index1];
  array[index1] = array[index2];
  array[index2] = value;
  return array;
}

/**
 * Sorts in place and reports each swap after it was made, so that callers can repeat the swaps on
 * another structure. Equal entries keep their order. The comparator also gets the positions that
 * the two entries had at the start.
 */
export function sort<T>(
  array: T[],
  comparator: (a: T, b: T, initialIndexA: number, initialIndexB: number) => number,
  onSwap?: (array: T[], index1: number, index2: number) => void,
): T[] {
  const initial = Array.from(array, (_, index) => index);
  const exchange = (index1: number, index2: number) => {
    swap(array, index1, index2);
    swap(initial, index1, index2);
    onSwap?.(array, index1, index2);
  };
  // Ranges still to do, the next one on top: a sorted list would nest as deep as it is long.
  const ranges: [first: number, last: number][] = [[0, array.length - 1]];
  for (let range = ranges.pop(); range !== undefined; range = ranges.pop()) {
    const [first, last] = range;
    if (first >= last) continue;
    let split = first;
    for (let i = first; i < last; i++) {
      const order = comparator(array[i], array[last], initial[i], initial[last]);
      if (order < 0 || (!(order > 0) && initial[i] < initial[last])) {
        if (i !== split) exchange(i, split);
        split++;
      }
    }
    if (split !== last) exchange(last, split);
    ranges.push([split + 1, last], [first, split - 1]);
  }
  return array;
}

/** Both ends are included when reached. The sign of the step alone sets the direction. */
export function range(start: number, end: number, step = 1): number[] {
  if (step === 0) throw new IllegalArgumentError("step must not be 0");
  const isReversed = step > 0 ? end < start : start < end;
  const [from, to] = isReversed ? [end, start] : [start, end];
  const result: number[] = [];
  for (let value = from; step > 0 ? value <= to : value >= to; value += step) {
    result.push(value);
  }
  return result;
}
