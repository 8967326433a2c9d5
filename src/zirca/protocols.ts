/** A value with an equality of its own. Build `equals` on {@link isEqual}. */
export interface Equatable {
  equals(other: unknown): boolean;
}

/** A value that can be copied; `deep` asks it to copy what it holds as well. */
export interface Cloneable<T = unknown> {
  clone(deep?: boolean): T;
}

/** A value that can stand for itself and the one emitted before it. The newer value is asked. */
export interface Mergeable<T = unknown> {
  canMergeWith(previous: unknown): boolean;
  mergeWith(previous: T): T;
}

export interface Identifiable<Id = unknown> {
  getId(): Id;
}

export type TypedArray =
  | Int8Array
  | Uint8Array
  | Uint8ClampedArray
  | Int16Array
  | Uint16Array
  | Int32Array
  | Uint32Array
  | Float32Array
  | Float64Array;

/** A list that copies itself with `slice` and `map`: a true array or a binary typed array. */
export type CloneableArray = readonly unknown[] | TypedArray;

function has(value: unknown, operation: string): boolean {
  return (
    value !== null &&
    value !== undefined &&
    typeof (value as Readonly<Record<string, unknown>>)[operation] === "function"
  );
}

export function isEquatable(value: unknown): value is Equatable {
  return has(value, "equals");
}

export function isCloneable(value: unknown): value is Cloneable {
  return has(value, "clone");
}

export function isCloneableArray(value: unknown): value is CloneableArray {
  return Array.isArray(value) || (ArrayBuffer.isView(value) && !(value instanceof DataView));
}

export function isMergeable(value: unknown): value is Mergeable {
  return has(value, "canMergeWith") && has(value, "mergeWith");
}

export function isIdentifiable(value: unknown): value is Identifiable {
  return has(value, "getId");
}

/**
 * The shared frame of every `equals`: `comparer` runs, with `self` as its receiver, only for another
 * object whose `equals` comes from the same class.
 */
export function isEqual<T extends Equatable>(
  self: T,
  other: unknown,
  comparer: (this: T, other: T) => boolean,
): boolean {
  if (other === self) return true;
  if (other === null || other === undefined) return false;
  if ((other as Partial<Equatable>).equals !== self.equals) return false;
  return comparer.call(self, other as T);
}
