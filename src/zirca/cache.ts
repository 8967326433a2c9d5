import { LRUMap } from "./LRUMap";
import { getObjectId } from "./object";

type Method = (...args: never[]) => unknown;
type CacheDecorator = <M extends Method>(
  target: object,
  name: string | symbol,
  descriptor: TypedPropertyDescriptor<M>,
) => void;

interface CacheOptions {
  /** The largest number of results that each instance keeps; unbounded when absent or 0. */
  readonly maxSize?: number;
}

/** Gives out its argument, so that a subclass adds its private field to an object that exists. */
class Adopted {
  constructor(object: object) {
    // biome-ignore lint/correctness/noConstructorReturn: this is the purpose of the class
    return object;
  }
}

/**
 * One value an object, invisible from outside, that ends with the object. A weak map would do the
 * same, but costs the garbage collector microseconds for each of the many short-lived objects of a
 * text layout.
 */
interface Slot<T> {
  get(owner: object): T | undefined;
  set(owner: object, value: T | undefined): void;
}

function createSlot<T>(): Slot<T> {
  return class Holder extends Adopted {
    #value: T | undefined;

    static get(owner: object): T | undefined {
      return #value in owner ? owner.#value : undefined;
    }

    static set(owner: object, value: T | undefined): void {
      const holder = #value in owner ? owner : new Holder(owner);
      holder.#value = value;
    }
  };
}

type ResultsByKey = Map<string, unknown> | LRUMap<string, unknown>;

const resultsOf = new WeakMap<Method, Slot<ResultsByKey>>();
const resultOf = new WeakMap<Method, Slot<unknown>>();

/** Stands for a result that is itself undefined. */
const UNDEFINED = Symbol("undefined");

/** Remembers the results of a method, for each instance and list of arguments. */
export function cache<M extends Method>(
  target: object,
  name: string | symbol,
  descriptor: TypedPropertyDescriptor<M>,
): void;
export function cache(options: CacheOptions): CacheDecorator;
export function cache(
  targetOrOptions: object,
  _name?: string | symbol,
  descriptor?: PropertyDescriptor,
): CacheDecorator | undefined {
  if (descriptor === undefined) {
    const { maxSize } = targetOrOptions as CacheOptions;
    return (_target, _name, decorated) => cacheByArguments(decorated, maxSize);
  }
  cacheByArguments(descriptor);
}

function cacheByArguments(descriptor: PropertyDescriptor, maxSize?: number): void {
  const method = descriptor.value as (...args: unknown[]) => unknown;
  const slot = createSlot<ResultsByKey>();

  function cached(this: object, ...args: unknown[]): unknown {
    let results = slot.get(this);
    if (results === undefined) {
      results = maxSize ? new LRUMap<string, unknown>(maxSize) : new Map<string, unknown>();
      slot.set(this, results);
    }
    const key = toCacheKey(args);
    const stored = results.get(key);
    if (stored !== undefined || results.has(key)) return stored;
    const result = method.apply(this, args);
    results.set(key, result);
    return result;
  }
  descriptor.value = cached;
  resultsOf.set(cached, slot);
}

/** Without arguments forgets every result of the method on this instance, else that of the call. */
export function resetCache(method: Method, instance: object, ...args: unknown[]): void {
  const results = resultsOf.get(method)?.get(instance);
  if (args.length === 0) {
    results?.clear();
  } else {
    results?.delete(toCacheKey(args));
  }
}

function toCacheKey(args: readonly unknown[]): string {
  return args.map(toKeyPart).join(":");
}

function toKeyPart(value: unknown): string {
  switch (typeof value) {
    case "undefined":
      return "";
    case "string":
      return JSON.stringify(value);
    case "object":
    case "function":
      return value === null ? "null" : `$${getObjectId(value)}`;
    default:
      return String(value);
  }
}

/**
 * Remembers the result of a method without arguments, for each instance, until
 * {@link resetResultCache}. A call that fails is not remembered.
 */
export function cacheResult<M extends () => unknown>(
  _target: object,
  _name: string | symbol,
  descriptor: TypedPropertyDescriptor<M>,
): void {
  const method = descriptor.value as M;
  const slot = createSlot<unknown>();

  function cached(this: object): unknown {
    const stored = slot.get(this);
    if (stored !== undefined) return stored === UNDEFINED ? undefined : stored;
    const result = method.call(this);
    slot.set(this, result === undefined ? UNDEFINED : result);
    return result;
  }
  descriptor.value = cached as M;
  resultOf.set(cached, slot);
}

/** Makes the next call of the method on this instance run again. */
export function resetResultCache(method: Method, instance: object): void {
  const slot = resultOf.get(method);
  if (slot?.get(instance) !== undefined) slot.set(instance, undefined);
}
