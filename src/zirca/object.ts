import { isCloneable, isCloneableArray, isEquatable } from "./protocols";

/** Equality by content for lists, records and values with their own `equals`; else by identity. */
export function equals(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (a === null || a === undefined || b === null || b === undefined) return false;
  if (isEquatable(a)) return a.equals(b);
  if (isCloneableArray(a)) return isCloneableArray(b) && hasEqualItems(a, b);
  return isRecord(a) && isRecord(b) && hasEqualEntries(a, b);
}

function hasEqualItems(a: ArrayLike<unknown>, b: ArrayLike<unknown>): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) {
    if (!equals(a[i], b[i])) return false;
  }
  return true;
}

function hasEqualEntries(
  a: Readonly<Record<string, unknown>>,
  b: Readonly<Record<string, unknown>>,
): boolean {
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && equals(a[key], b[key]))
  );
}

/**
 * Copies lists, records and values with their own `clone`; anything else is returned as it is.
 * `deep` copies the lists and records inside as well.
 */
export function clone<T>(value: T, deep = false): T {
  return copy(value, deep) as T;
}

function copy(value: unknown, deep: boolean): unknown {
  if (isCloneable(value)) return value.clone(deep);
  if (Array.isArray(value)) return deep ? value.map((item) => copy(item, true)) : value.slice();
  if (isCloneableArray(value)) return value.slice();
  if (isRecord(value)) return deep ? map(value, (entry) => copy(entry, true)) : { ...value };
  return value;
}

/** A new record with the same keys and mapped values. */
export function map<Value, Result>(
  record: Readonly<Record<string, Value>>,
  mapper: (value: Value, key: string) => Result,
): Record<string, Result> {
  return Object.fromEntries(
    Object.entries(record).map(([key, value]) => [key, mapper(value, key)]),
  );
}

/** A new record of the entries whose key passes the test. */
export function filter<Value>(
  record: Readonly<Record<string, Value>>,
  test: (key: string) => boolean,
): Record<string, Value> {
  return Object.fromEntries(Object.entries(record).filter(([key]) => test(key)));
}

/** A new record with the entries of both; those of `other` win. */
export function merge<A extends object, B extends object>(record: A, other: B): A & B {
  return { ...record, ...other };
}

/** Whether a value is a plain collection of named entries, and not a list or a class instance. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== "object" || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  // The second test accepts records of another page or frame, whose root prototype differs.
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

const objectIds = new WeakMap<object, string>();
let lastObjectId = 0;

/** A text that stays the same for one object as long as it lives, and is no other object's. */
export function getObjectId(value: object | null | undefined): string {
  if (value === null || value === undefined) return String(value);
  let id = objectIds.get(value);
  if (id === undefined) {
    lastObjectId++;
    id = String(lastObjectId);
    objectIds.set(value, id);
  }
  return id;
}
