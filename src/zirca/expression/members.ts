/**
 * The sandbox. Expressions come from servers and from imported project files, so they never see the
 * platform's prototypes: they reach the own entries of records and lists, and the members listed here,
 * none of which changes an object or turns text into code.
 */
import { UnsupportedOperationError } from "../errors";
import { Locale } from "../Locale";
import { isRecord } from "../object";

export type Callable = (...args: unknown[]) => unknown;
/**
 * What an expression sees under each name. A `Map` has no inherited keys, so a name such as
 * `__proto__` is found only if it was put in.
 */
type Members = ReadonlyMap<string, unknown>;

/**
 * Shared with the call nodes, so a refusal reads the same whether it comes before the call or from
 * the function itself.
 */
export const CALL_REFUSED = "Calling this function is not allowed";
export const CONSTRUCTION_REFUSED = "Calling Function constructor is not allowed";

/** Stands for the forbidden members. It refuses by itself, since it may be handed on as a callback. */
function refuse(): never {
  throw new UnsupportedOperationError(CALL_REFUSED);
}

/** Stands for `Function`, also on the right of `instanceof`. */
export function RefusedFunction(): never {
  // `new.target` is set only under `new`, which picks the message that fits.
  throw new UnsupportedOperationError(new.target ? CONSTRUCTION_REFUSED : CALL_REFUSED);
}
// `instanceof` looks for this prototype in the chain of its left side, so `String instanceof
// Function` stays true although `Function` itself is never handed out.
RefusedFunction.prototype = Function.prototype;

/**
 * Leads from a function made by the offered `bind` to the one it was made from. The keys are weak,
 * so a bound function can still be collected.
 */
const boundFrom = new WeakMap<object, unknown>();

/**
 * One lookup is enough however often a function was bound, because `bind` stores the innermost
 * one: for `f.bind(null).bind(null)` both entries lead to `f`. Any other value comes back as it
 * is.
 */
function unbound(value: unknown): unknown {
  return (typeof value === "function" && boundFrom.get(value)) || value;
}

export function isFunctionConstructor(value: unknown): boolean {
  return unbound(value) === RefusedFunction;
}

export function isBlocked(value: unknown): boolean {
  return unbound(value) === refuse || isFunctionConstructor(value);
}

/**
 * Reads the named members once, when the module loads. The names are split at single spaces, so a
 * list that goes on in another string needs a space at the joint. Entries of `more` come last and
 * would win over an equal name.
 */
function offer(
  source: object,
  names: string,
  more: Readonly<Record<string, unknown>> = {},
): Members {
  const offered = names.split(" ").map((name) => [name, Reflect.get(source, name)] as const);
  return new Map([...offered, ...Object.entries(more)]);
}

const OBJECT = offer(Object.prototype, "constructor hasOwnProperty toString valueOf", {
  __defineGetter__: refuse,
  __defineSetter__: refuse,
});

const TEXT = offer(
  String.prototype,
  "constructor at charAt charCodeAt codePointAt concat endsWith includes indexOf lastIndexOf " +
    "localeCompare match padEnd padStart repeat replace replaceAll search slice split startsWith " +
    "substr substring toLowerCase toString toUpperCase trim trimEnd trimStart valueOf",
);

const NUMBER = offer(
  Number.prototype,
  "constructor toExponential toFixed toPrecision toString valueOf",
);
const BOOLEAN = offer(Boolean.prototype, "constructor toString valueOf");
const REGEXP = offer(RegExp.prototype, "constructor exec test toString");
/**
 * Getters on the prototype, which depend on the instance. `offer` would read them from the
 * prototype itself, so `isOwnValue` lets them be read from the expression at hand.
 */
const REGEXP_VALUES = new Set(["source", "flags", "global", "ignoreCase", "multiline"]);

/**
 * Methods that change the list, such as `push` and `splice`, are left out; `reverse` and `sort`
 * work on a copy and return it.
 */
const LIST = offer(
  Array.prototype,
  "constructor at concat every filter find findIndex flat flatMap includes indexOf join " +
    "lastIndexOf map reduce reduceRight slice some toString",
  {
    reverse(this: unknown[]) {
      return [...this].reverse();
    },
    sort(this: unknown[], compare?: (a: unknown, b: unknown) => number) {
      return [...this].sort(compare);
    },
  },
);

const FUNCTION: Members = new Map(
  Object.entries({
    constructor: RefusedFunction,
    call: refuse,
    apply: refuse,
    bind(this: Callable, receiver: unknown, ...args: unknown[]) {
      const bound = Function.prototype.bind.call(this, receiver, ...args);
      // Without this entry a bound `Function` or refused member would no longer be recognised by
      // `isBlocked` and `isFunctionConstructor`.
      boundFrom.set(bound, unbound(this));
      return bound;
    },
  }),
);

const LOCALE = offer(
  Locale.prototype,
  "equals getExtendedLanguageSubtags getExtensions getIrregular getLanguage getPrivateUseSubtags " +
    "getRegion getRegular getScript getVariants matches toJSON toString valueOf",
);

/**
 * Keyed by the constructor function itself, so a lookup works by identity, whatever path the
 * expression took to reach it.
 */
const STATICS = new Map<unknown, Members>([
  [String, offer(String, "fromCharCode fromCodePoint")],
  [
    Number,
    offer(
      Number,
      "EPSILON MAX_SAFE_INTEGER MAX_VALUE MIN_SAFE_INTEGER MIN_VALUE NEGATIVE_INFINITY NaN " +
        "POSITIVE_INFINITY isFinite isInteger isNaN isSafeInteger parseFloat parseInt",
    ),
  ],
  [
    Array,
    // The platform's `from` and `of` fill whatever their receiver constructs, which may be any object.
    offer(Array, "isArray", {
      // An arrow function ignores its receiver, so binding it to something else has no effect and
      // the result is a new array.
      from: (items: unknown[], mapper: Callable) => Array.from(items, mapper),
      of: (...items: unknown[]) => items,
    }),
  ],
  [
    Object,
    offer(Object, "entries fromEntries hasOwn is keys values", {
      assign: refuse,
      defineProperties: refuse,
      defineProperty: refuse,
      freeze: refuse,
      preventExtensions: refuse,
      seal: refuse,
      setPrototypeOf: refuse,
    }),
  ],
]);

/**
 * Primitives arrive wrapped by `getMember`, which is why `instanceof` recognises them. A plain
 * record has no kind of its own and gets only the members in `OBJECT`.
 */
function getKindMembers(object: object): Members | undefined {
  if (typeof object === "function") return FUNCTION;
  if (Array.isArray(object)) return LIST;
  if (object instanceof String) return TEXT;
  if (object instanceof Number) return NUMBER;
  if (object instanceof Boolean) return BOOLEAN;
  if (object instanceof RegExp) return REGEXP;
  if (object instanceof Locale) return LOCALE;
}

function isOwnValue(object: object, name: string): boolean {
  if (object instanceof RegExp) return REGEXP_VALUES.has(name);
  // The own entries of a list or a string include its `length` and its indexes. Inherited names
  // don't count, so `box.__proto__` isn't an own value and ends up undefined.
  const hasEntries = isRecord(object) || Array.isArray(object) || object instanceof String;
  return hasEntries && Object.hasOwn(object, name);
}

function findMembers(object: object, name: string): Members | undefined {
  // The first table that has the name wins, from special to general: `constructor` of a text is
  // `String` from `TEXT`, not `Object` from `OBJECT`.
  return [STATICS.get(object), getKindMembers(object), OBJECT].find((members) =>
    members?.has(name),
  );
}

/** What an expression sees under a name; undefined for whatever is missing or not offered. */
export function getMember(value: NonNullable<unknown>, name: string): unknown {
  // Wraps a primitive and returns an object as it is, which the lookup by identity in `STATICS`
  // relies on.
  const object: object = Object(value);
  return isOwnValue(object, name)
    ? Reflect.get(object, name)
    : findMembers(object, name)?.get(name);
}

/**
 * Serves the operator `in` with the same rules as `getMember`: `'map' in []` is true through
 * `LIST`. A refused member counts as present too.
 */
export function hasMember(object: object, name: string): boolean {
  return isOwnValue(object, name) || findMembers(object, name) !== undefined;
}
