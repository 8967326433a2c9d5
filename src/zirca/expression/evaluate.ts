import { Parser } from "./Parser";
import { createScope } from "./scope";
import { TokenReader } from "./TokenReader";

/** Computes the value of an expression; the own entries of `scope` are the names that it may use. */
export type Evaluator = (scope?: object | null) => unknown;

/** Syntax errors are raised here, all others by the evaluator. A blank text stands for undefined. */
export function parseExpression(text: string): Evaluator {
  if (text.trim() === "") return () => undefined;
  const tree = new Parser(new TokenReader(text)).parse();
  return (scope) => tree.eval(createScope(scope));
}
