import { IllegalStateError } from "../errors";
import { RefusedFunction } from "./members";

const CALLS = Symbol("calls");

/** Far beyond what a definition needs, and reached in a blink by a function that calls itself. */
const MAX_CALL_DEPTH = 64;
const MAX_CALLS = 100_000;

/** The names that an expression can use. */
export interface Scope {
  readonly [name: string]: unknown;
  readonly [CALLS]?: { depth: number; count: number };
}

const DEFAULT_SCOPE: Scope = {
  this: undefined,
  undefined,
  Infinity,
  NaN,
  String,
  Number,
  Boolean,
  Function: RefusedFunction,
  Array,
  Object,
  RegExp,
};

/** The scope of one evaluation: the given names over the default ones. */
export function createScope(names?: object | null): Scope {
  return { ...DEFAULT_SCOPE, ...names, [CALLS]: { depth: 0, count: 0 } };
}

/** Runs the body of an expression's own function, unless the evaluation has got out of hand. */
export function countCall(scope: Scope, body: () => unknown): unknown {
  const calls = scope[CALLS] ?? { depth: 0, count: 0 };
  if (calls.depth >= MAX_CALL_DEPTH || calls.count >= MAX_CALLS) {
    throw new IllegalStateError("Too many function calls");
  }
  calls.count++;
  calls.depth++;
  try {
    return body();
  } finally {
    calls.depth--;
  }
}
