import { equals as equalValues } from "./values";

/** Whether both arrays hold equal elements from the offset on; without a length, to their ends. */
export function equals(
  a: ArrayLike<unknown>,
  b: ArrayLike<unknown>,
  offset = 0,
  length?: number,
): boolean {
  if (length === undefined && a.length !== b.length) {
    return false;
  }
  const end = offset + (length ?? a.length - offset);
  if (end > a.length || end > b.length) {
    return false;
  }
  for (let i = offset; i < end; i++) {
    if (!equalValues(a[i], b[i])) {
      return false;
    }
  }
  return true;
}

/** The unsigned integer that is stored in `size` bytes. */
export function readInt(
  bytes: ArrayLike<number>,
  offset: number,
  size: number,
  bigEndian: boolean,
): number {
  let value = 0;
  for (let i = 0; i < size; i++) {
    value = value * 256 + bytes[offset + (bigEndian ? i : size - 1 - i)]!;
  }
  return value;
}

/** Stores the lowest `size` bytes of an integer. */
export function writeInt(
  value: number,
  bytes: { [index: number]: number },
  offset: number,
  size: number,
  bigEndian: boolean,
): void {
  let rest = value;
  for (let i = 0; i < size; i++) {
    bytes[offset + (bigEndian ? size - 1 - i : i)] = rest & 0xff;
    rest = Math.floor(rest / 256);
  }
}

export function unique<T>(list: readonly T[]): T[] {
  return [...new Set(list)];
}
