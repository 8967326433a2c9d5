/*
 * Reads a small formula language and evaluates it without running any text as script. On the first
 * call of get, the parser takes the source token by token and builds nested closures, one for each
 * operation; later calls run the same closures with other variables. Names are looked up only
 * while evaluating. Failures of both steps leave get as a FatalError with the first error as its
 * cause.
 */
import { FatalError } from "./errors";
import { register } from "./registry";

type Value = number | string | boolean | null;
type Variables = Readonly<Record<string, unknown>>;
type Evaluate = (variables: Variables) => Value;

/**
 * Sticky, so a match must start right at lastIndex and no character is skipped. Longer operators
 * stand before shorter ones, or "===" would be read as "==" and a stray "=". The last alternative
 * matches the end, also after trailing blanks. A single "=", a bracket "[" or a lone dot matches
 * nothing and is refused.
 */
const token =
  /\s*(?:(\d+\.?\d*(?:e[+-]?\d+)?|\.\d+(?:e[+-]?\d+)?)|("(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*')|([a-z_$][\w$]*)|([=!]==|[=!<>]=|&&|\|\||[-+*/%<>!?:()])|$)/iy;
/** What the groups of `token` hold. */
const kinds = ["", "number", "text", "name", "operator"];
/**
 * Plain decimal numbers only, with sign and exponent; blank or hexadecimal text, which Number
 * would accept, is not numeric here.
 */
const numericText = /^\s*[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?\s*$/i;
const escapes: Readonly<Record<string, string>> = { n: "\n", r: "\r", t: "\t" };

/** The binary operators, loosest first; those of one level go from left to right. */
const levels = [
  ["||"],
  ["&&"],
  ["==", "!=", "===", "!=="],
  ["<", "<=", ">", ">="],
  ["+", "-"],
  ["*", "/", "%"],
];

/** A sum, size or title in product data. It can reckon with its variables and do nothing else. */
export class Expression {
  static {
    register(this, "nuvel.Expression");
  }

  /**
   * The parsed form, made on demand. It stays unset when parsing fails, so the next get parses
   * again and throws again.
   */
  private evaluate?: Evaluate;

  constructor(private readonly source: string | number) {}

  static fromObject(value: string | number): Expression {
    return new Expression(value);
  }

  get(variables: Variables = {}): Value {
    try {
      this.evaluate ??= new Parser(String(this.source)).parse();
      return this.evaluate(variables);
    } catch (error) {
      throw new FatalError(`Unable to execute expression '${this.source}': ${error}`, error);
    }
  }

  /**
   * Compares the sources strictly: the number 210 and the text "210" are different expressions.
   */
  equals(other: unknown): boolean {
    return other instanceof Expression && this.source === other.source;
  }

  /**
   * Sharing is possible because the source never changes and the parsed form depends on it alone.
   */
  clone(): this {
    return this;
  }

  toObject(): string | number {
    return this.source;
  }

  toString(): string {
    return String(this.source);
  }
}

/**
 * Descends from the loosest binding to the tightest: conditional, binary levels, unary, primary.
 * The current token is always read ahead in kind and word, and each method leaves the first token
 * it did not use.
 */
class Parser {
  private position = 0;
  private kind = "end";
  private word = "";

  constructor(private readonly source: string) {
    this.next();
  }

  parse(): Evaluate {
    const result = this.conditional();
    // Catches leftovers: in "1 2" the expression is complete after 1, and the 2 is an error.
    if (this.kind !== "end") {
      this.fail();
    }
    return result;
  }

  private next(): void {
    token.lastIndex = this.position;
    const match = token.exec(this.source);
    if (!match) {
      throw new SyntaxError(`Unexpected character "${this.source.slice(this.position).trim()[0]}"`);
    }
    this.position = token.lastIndex;
    // Exactly one group is filled, except at the end of the source. There the index is -1, and
    // both lookups fall back to their defaults.
    const group = match.findIndex((part, i) => i > 0 && part !== undefined);
    this.kind = kinds[group] ?? "end";
    this.word = match[group] ?? "";
  }

  private fail(): never {
    throw new SyntaxError(this.word ? `Unexpected ${this.word}` : "Unexpected end");
  }

  private accept(operator: string): boolean {
    if (this.kind !== "operator" || this.word !== operator) {
      return false;
    }
    this.next();
    return true;
  }

  private expect(operator: string): void {
    if (!this.accept(operator)) {
      this.fail();
    }
  }

  private conditional(): Evaluate {
    const condition = this.binary(0);
    if (!this.accept("?")) {
      return condition;
    }
    const yes = this.conditional();
    this.expect(":");
    const no = this.conditional();
    // Only the chosen branch is evaluated, so an unknown name in the other one does no harm.
    return (variables) => (condition(variables) ? yes(variables) : no(variables));
  }

  private binary(level: number): Evaluate {
    if (level === levels.length) {
      return this.unary();
    }
    // Operands come from the next tighter level, and the loop puts each result on the left: 10 - 4
    // - 3 becomes (10 - 4) - 3 = 3. Recursion on the same level would give 10 - (4 - 3) = 9.
    let result = this.binary(level + 1);
    while (this.kind === "operator" && levels[level].includes(this.word)) {
      const operator = this.word;
      this.next();
      result = combine(operator, result, this.binary(level + 1));
    }
    return result;
  }

  private unary(): Evaluate {
    const { word } = this;
    if (this.kind !== "operator" || !["-", "+", "!"].includes(word)) {
      return this.primary();
    }
    this.next();
    // Calls itself, so signs can be stacked, and binds tighter than any binary operator: -(1 + 2)
    // * -2 is -3 * -2 = 6.
    const operand = this.unary();
    if (word === "!") {
      return (variables) => !operand(variables);
    }
    const sign = word === "-" ? -1 : 1;
    return (variables) => sign * toNumber(operand(variables));
  }

  private primary(): Evaluate {
    if (this.accept("(")) {
      const inner = this.conditional();
      this.expect(")");
      return inner;
    }
    const { kind, word } = this;
    if (kind === "operator" || kind === "end") {
      this.fail();
    }
    this.next();
    if (kind === "name") {
      return variable(word);
    }
    // The quotes are cut off and the escapes resolved: \n, \r and \t become control characters,
    // and any other escaped letter stands for itself.
    const value =
      kind === "number"
        ? Number(word)
        : word.slice(1, -1).replace(/\\(.)/g, (_, letter: string) => escapes[letter] ?? letter);
    return () => value;
  }
}

function variable(name: string): Evaluate {
  if (name === "true") {
    return () => true;
  }
  if (name === "false") {
    return () => false;
  }
  if (name === "null") {
    return () => null;
  }
  return (variables) => {
    // Own properties only; otherwise "constructor" would reach the prototype of the variables.
    if (!Object.hasOwn(variables, name)) {
      throw new ReferenceError(`${name} is not defined`);
    }
    // A variable that is present but undefined counts as null.
    const value = variables[name] ?? null;
    if (typeof value === "string") {
      return numericText.test(value) ? Number(value) : value;
    }
    if (typeof value === "number" || typeof value === "boolean" || value === null) {
      return value;
    }
    throw new TypeError(`${name} is neither a number nor a text`);
  };
}

function combine(operator: string, left: Evaluate, right: Evaluate): Evaluate {
  if (operator === "||") {
    // Gives back one of the operands, not a boolean, and leaves the right one alone when the left
    // decides: 0 || '' || 'last' is "last".
    return (variables) => left(variables) || right(variables);
  }
  if (operator === "&&") {
    return (variables) => left(variables) && right(variables);
  }
  return (variables) => calculate(operator, left(variables), right(variables));
}

function calculate(operator: string, a: Value, b: Value): Value {
  switch (operator) {
    case "===":
      return a === b;
    case "!==":
      return a !== b;
    case "==":
      return isSame(a, b);
    case "!=":
      return !isSame(a, b);
    case "+":
      // One text is enough to join instead of adding. Null and booleans then appear as words, but
      // count as 0 and 1 in a sum.
      return typeof a === "string" || typeof b === "string"
        ? `${a}${b}`
        : toNumber(a) + toNumber(b);
    case "-":
      return toNumber(a) - toNumber(b);
    case "*":
      return toNumber(a) * toNumber(b);
    case "/":
      return toNumber(a) / toNumber(b);
    case "%":
      return toNumber(a) % toNumber(b);
  }
  // Two texts are compared by characters, so '10' < '9' holds; with a number on either side both
  // become numbers, and 10 > '9' holds. Text that is not numeric becomes NaN, which makes the
  // comparison false.
  const isText = typeof a === "string" && typeof b === "string";
  const [x, y] = isText ? [a, b] : [toNumber(a), toNumber(b)];
  switch (operator) {
    case "<":
      return x < y;
    case "<=":
      return x <= y;
    case ">":
      return x > y;
    default:
      return x >= y;
  }
}

function toNumber(value: Value): number {
  if (typeof value !== "string") {
    return Number(value);
  }
  return numericText.test(value) ? Number(value) : Number.NaN;
}

/** A number and a text of the same number are the same; nothing but null is the same as null. */
function isSame(a: Value, b: Value): boolean {
  // Two texts must match exactly, so '1.0' == '1' is false, although 1 == '1.0' is true.
  if (typeof a === typeof b || a === null || b === null) {
    return a === b;
  }
  return toNumber(a) === toNumber(b);
}
