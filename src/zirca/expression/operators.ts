import { IllegalArgumentError } from "../errors";
import { type Callable, hasMember } from "./members";

// Operands may be of any kind and are converted by the platform's rules; the types only let that compile.
type Unary = (operand: number) => unknown;
type Binary = (left: number, right: number) => unknown;

export const UNARY_OPERATORS: ReadonlyMap<string, Unary> = new Map<string, Unary>([
  ["+", (a) => +a],
  ["-", (a) => -a],
  ["!", (a) => !a],
  ["~", (a) => ~a],
  ["typeof", (a) => typeof a],
]);

export const BINARY_OPERATORS: ReadonlyMap<string, Binary> = new Map<string, Binary>([
  ["*", (a, b) => a * b],
  ["/", (a, b) => a / b],
  ["%", (a, b) => a % b],
  ["+", (a, b) => a + b],
  ["-", (a, b) => a - b],
  ["**", (a, b) => a ** b],
  ["<<", (a, b) => a << b],
  [">>", (a, b) => a >> b],
  [">>>", (a, b) => a >>> b],
  ["&", (a, b) => a & b],
  ["^", (a, b) => a ^ b],
  ["|", (a, b) => a | b],
  ["<", (a, b) => a < b],
  ["<=", (a, b) => a <= b],
  [">", (a, b) => a > b],
  [">=", (a, b) => a >= b],
  // biome-ignore lint/suspicious/noDoubleEquals: the language has loose equality
  ["==", (a, b) => a == b],
  // biome-ignore lint/suspicious/noDoubleEquals: the language has loose equality
  ["!=", (a, b) => a != b],
  ["===", (a, b) => a === b],
  ["!==", (a, b) => a !== b],
  ["&&", (a, b) => a && b],
  ["||", (a, b) => a || b],
  ["??", (a, b) => a ?? b],
  ["instanceof", (a: unknown, b: unknown) => a instanceof (b as Callable)],
  ["in", isIn],
]);

function isIn(name: unknown, object: unknown): boolean {
  if (object !== Object(object))
    throw new IllegalArgumentError(`Cannot search for '${name}' in ${object}`);
  return hasMember(object as object, String(name));
}
