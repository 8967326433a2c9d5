/** Pairs that are being compared: a pair met again inside itself counts as equal. */
export type VisitedPairs = [unknown, unknown][];

interface Equatable {
  equals(other: unknown): boolean;
}

interface Cloneable {
  clone(deep: boolean): unknown;
}

interface Convertible {
  toObject(): unknown;
}

function hasMethod<T extends object>(value: object, name: keyof T & string): value is T {
  return typeof (value as Record<string, unknown>)[name] === "function";
}

/** Files, elements, maps and the like keep their content where no key shows it. */
function isOpaque(value: object): boolean {
  return Object.prototype.toString.call(value) !== "[object Object]" && !ArrayBuffer.isView(value);
}

export function equals(a: unknown, b: unknown): boolean {
  return deepEquals(a, b, []);
}

export function deepEquals(a: unknown, b: unknown, visited: VisitedPairs = []): boolean {
  if (a === b) {
    return true;
  }
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) {
    return false;
  }
  if (visited.some(([left, right]) => left === a && right === b)) {
    return true;
  }
  visited.push([a, b]);

  if (Array.isArray(a) || Array.isArray(b)) {
    if (!Array.isArray(a) || !Array.isArray(b) || a.length !== b.length) {
      return false;
    }
    for (let i = a.length - 1; i >= 0; i--) {
      if (!deepEquals(a[i], b[i], visited)) {
        return false;
      }
    }
    return true;
  }
  if (hasMethod<Equatable>(a, "equals")) {
    return a.equals(b);
  }
  if (hasMethod<Equatable>(b, "equals")) {
    return b.equals(a);
  }
  if (a instanceof Date && b instanceof Date) {
    return a.getTime() === b.getTime();
  }
  if (isOpaque(a) || isOpaque(b)) {
    return false;
  }
  const left = a as Record<string, unknown>;
  const right = b as Record<string, unknown>;
  return (
    Object.keys(left).every((key) => deepEquals(left[key], right[key], visited)) &&
    Object.keys(right).every((key) => Object.hasOwn(left, key) || right[key] === undefined)
  );
}

/** A copy of model data, which must be a tree. Functions and missing values become null. */
export function clone<T>(value: T, deep = false): T {
  return copy(value, deep) as T;
}

function copy(value: unknown, deep: boolean): unknown {
  if (value === null || value === undefined || typeof value === "function") {
    return null;
  }
  if (Array.isArray(value)) {
    return deep ? value.map((element) => copy(element, true)) : value.slice();
  }
  if (typeof value !== "object") {
    return value;
  }
  if (hasMethod<Cloneable>(value, "clone")) {
    return value.clone(deep);
  }
  if (value instanceof Date) {
    return new Date(value);
  }
  const members = Object.entries(value).filter(([, member]) => typeof member !== "function");
  return Object.fromEntries(
    members.map(([key, member]) => [key, deep ? copy(member, true) : member]),
  );
}

/** The plain data of a value for JSON: what has a `toObject` gives that, functions are left out. */
export function toObject(value: unknown): unknown {
  if (typeof value === "function") {
    return undefined;
  }
  if (Array.isArray(value)) {
    return value.map(toObject).filter((element) => element !== undefined);
  }
  // A date has no members of its own and writes itself into JSON.
  if (typeof value !== "object" || value === null || value instanceof Date) {
    return value;
  }
  if (hasMethod<Convertible>(value, "toObject")) {
    return toObject(value.toObject());
  }
  const members = Object.entries(value).map(([key, member]) => [key, toObject(member)] as const);
  return Object.fromEntries(members.filter(([, member]) => member !== undefined));
}

export type JsonFilter = ((key: string, value: unknown) => unknown) | readonly string[];

/** JSON in which an object met again is written as `{"$ref": path of its first place}`. */
export function stringify(
  value: unknown,
  filter?: JsonFilter | null,
  indentation?: number | string,
): string {
  const paths = new Map<unknown, string>();

  function replace(this: unknown, key: string, original: unknown): unknown {
    const holderPath = paths.get(this);
    const isReference = !holderPath && key !== "";
    if (isReference) {
      return original;
    }
    let member = original;
    if (typeof filter === "function") {
      member = filter.call(this, key, original);
    } else if (filter && holderPath && !Array.isArray(this) && !filter.includes(key)) {
      return undefined;
    }
    if (typeof member !== "object" || member === null || isBoxed(member)) {
      return member;
    }
    const firstPath = paths.get(member);
    if (firstPath) {
      return { $ref: firstPath };
    }
    paths.set(member, holderPath ? `${holderPath}[${JSON.stringify(key)}]` : "$");
    return member;
  }

  return JSON.stringify(value, replace, indentation);
}

function isBoxed(value: object): boolean {
  return [Boolean, Date, Number, RegExp, String].some((type) => value instanceof type);
}

/** The records of a map made into objects of a class, under the same keys. */
export function fromObjectMap<R, T>(
  records: Readonly<Record<string, R>>,
  type: { fromObject(record: R): T },
): Record<string, T> {
  return Object.fromEntries(
    Object.entries(records).map(([key, record]) => [key, type.fromObject(record)]),
  );
}

const ENTITIES: Readonly<Record<string, string>> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&apos;",
};

export function escapeXml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => ENTITIES[character]!);
}

/** What has an identity of its own that outlives the object, such as a picture loaded again. */
export interface Identifiable {
  getId(): unknown;
}

function getId(value: unknown): unknown {
  const isObject = typeof value === "object" && value !== null;
  return isObject && hasMethod<Identifiable>(value, "getId") ? value.getId() : value;
}

export const Identifiable = { getId };
