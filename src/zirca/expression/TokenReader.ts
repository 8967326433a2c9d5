/*
 * Turns source text into tokens on demand, without gaps between them. Each call of `read` picks a
 * rule by the next one or two characters; the rule moves the cursor and gathers the text in
 * `code`, then `read` wraps the result into a token and starts the next one where this one ended.
 * Whether a slash divides or opens a regular expression depends on the tokens before it, so the
 * reader carries that state along and can go through its text only once, from front to back.
 */
import { IllegalArgumentError } from "../errors";
import {
  isAlpha,
  isAlphaNumeric,
  isBinary,
  isDecimal,
  isHexadecimal,
  isOctal,
  isWhiteSpace,
  unescapeBackslashes,
} from "../string";
import { ExpressionError, ExpressionPosition } from "./ExpressionError";
import { Token, TokenType, type TokenValue } from "./Token";

type CharacterTest = (character: string) => boolean;

/**
 * Looked up with the complete name, so `inner` stays an identifier although it begins with `in`.
 */
const KEYWORDS: ReadonlyMap<string, TokenType> = new Map([
  ["in", TokenType.IN],
  ["new", TokenType.NEW],
  ["null", TokenType.NULL],
  ["true", TokenType.BOOLEAN],
  ["false", TokenType.BOOLEAN],
  ["typeof", TokenType.TYPEOF],
  ["instanceof", TokenType.INSTANCEOF],
]);

/** Every beginning of a sign is a sign itself, except for "=". */
const SIGNS: ReadonlyMap<string, TokenType> = new Map([
  ["(", TokenType.LEFT_PAREN],
  [")", TokenType.RIGHT_PAREN],
  ["{", TokenType.LEFT_BRACE],
  ["}", TokenType.RIGHT_BRACE],
  ["[", TokenType.LEFT_SQUARE],
  ["]", TokenType.RIGHT_SQUARE],
  [".", TokenType.PERIOD],
  ["~", TokenType.BITNOT],
  ["?", TokenType.HOOK],
  ["??", TokenType.NULLISH],
  [",", TokenType.COMMA],
  [":", TokenType.COLON],
  ["^", TokenType.BITXOR],
  ["<", TokenType.LT],
  ["<<", TokenType.LSH],
  ["<=", TokenType.LE],
  ["==", TokenType.EQ],
  ["===", TokenType.SHEQ],
  ["=>", TokenType.ARROW],
  [">", TokenType.GT],
  [">=", TokenType.GE],
  [">>", TokenType.RSH],
  [">>>", TokenType.URSH],
  ["|", TokenType.BITOR],
  ["||", TokenType.OR],
  ["-", TokenType.SUB],
  ["!", TokenType.NOT],
  ["!=", TokenType.NE],
  ["!==", TokenType.SHNE],
  ["*", TokenType.MUL],
  ["**", TokenType.POW],
  ["&", TokenType.BITAND],
  ["&&", TokenType.AND],
  ["%", TokenType.MOD],
  ["+", TokenType.ADD],
  ["/", TokenType.DIV],
]);

/** By the letter after a leading zero. */
const BASES: ReadonlyMap<string, readonly [name: string, isDigit: CharacterTest]> = new Map([
  ["x", ["hexadecimal number", isHexadecimal]],
  ["o", ["octal number", isOctal]],
  ["b", ["binary number", isBinary]],
]);

/**
 * The greedy body runs to the last slash, so `/a[/]b+/i` splits into `a[/]b+` and `i`. The dot
 * doesn't match a line break, so a body that contains one finds no match and `decode` throws.
 */
const REGEXP_PATTERN = /^\/(.*)\/([a-z]*)$/;

/** Cuts the text of an expression into tokens, white space and comments included. */
export class TokenReader implements Iterator<Token, Token> {
  private readonly characters: readonly string[];
  private offset = 0;
  private line = 1;
  private column = 1;
  /**
   * Where the current token starts. `fail` reports this position, so it moves on only when a token
   * is complete.
   */
  private begin = new ExpressionPosition();
  private code = "";
  /** Whether a slash divides here; elsewhere it starts a regular expression. */
  private division = false;
  private openParentheses = 0;

  constructor(source: string) {
    // Splits by code points, so an emoji that takes two units of the string counts as one offset
    // and one column.
    this.characters = Array.from(source);
  }

  [Symbol.iterator](): this {
    return this;
  }

  /** The `EOF` token arrives together with the end of the iteration. */
  next(): IteratorResult<Token, Token> {
    const value = this.read();
    // A `for...of` loop drops the value that comes with `done`, so the `EOF` token is seen only by
    // callers of `next` or `read`.
    return { value, done: value.is(TokenType.EOF) };
  }

  /** At the end of the text every call returns an `EOF` token. */
  read(): Token {
    const type = this.readCode();
    // Must run once for each token, since it also counts parentheses, and only after `readCode`,
    // which still needs the answer left by the token before.
    this.division = this.isDivisionAfter(type);
    const end = new ExpressionPosition(this.offset, this.line, this.column);
    const token = new Token(type, this.begin, end, this.code, decode(type, this.code));
    this.begin = end;
    this.code = "";
    return token;
  }

  private readCode(): TokenType {
    const first = this.peek();
    if (first === "") return TokenType.EOF;
    if (this.takeAll(isWhiteSpace)) return TokenType.WHITESPACE;
    if (first === '"' || first === "'") return this.readString();
    if (isDecimal(first) || (first === "." && isDecimal(this.peek(1)))) return this.readNumber();
    if (isAlpha(first) || first === "$" || first === "_") return this.readName();
    if (first === "/") {
      if (this.peek(1) === "/" || this.peek(1) === "*") return this.readComment();
      if (!this.division) return this.readRegExp();
    }
    return this.readSign();
  }

  private readString(): TokenType {
    const quote = this.take();
    // A backslash takes the next character along, so an escaped quote doesn't end the string. At
    // the end of the text `take` returns the empty text, which never equals the quote and so
    // reaches the check below.
    for (let character = this.take(); character !== quote; character = this.take()) {
      if (character === "") throw new IllegalArgumentError("Unexpected EOF in string");
      if (character === "\\") this.take();
    }
    return TokenType.STRING;
  }

  private readNumber(): TokenType {
    // The prefix stays in `code` because `Number` understands it later: `0x1F` becomes 31. Any
    // other leading zero falls through to the decimal rule, so `010` becomes 10.
    const base = this.peek() === "0" ? BASES.get(this.peek(1)) : undefined;
    if (base) {
      this.take();
      this.take();
      this.demandDigits(...base);
      return TokenType.NUMBER;
    }
    // May take nothing: in `.5e1` the period comes first, then `5`, then the exponent, which makes
    // 5. Digits after the period may be absent too, so `1.` is 1.
    this.takeAll(isDecimal);
    if (this.takeOneOf(".")) this.takeAll(isDecimal);
    if (this.takeOneOf("eE")) {
      this.takeOneOf("+-");
      this.demandDigits("exponent", isDecimal);
    }
    return TokenType.NUMBER;
  }

  /**
   * The exponent and the prefixed numbers need at least one digit. The error points at the
   * beginning of the number, so `1 + 0xZ` fails at column 5, not at the `Z`.
   */
  private demandDigits(name: string, isDigit: CharacterTest): void {
    if (this.takeAll(isDigit)) return;
    throw this.fail(`Unexpected character '${this.characters[this.offset]}' in ${name}`);
  }

  private readName(): TokenType {
    this.takeAll((character) => isAlphaNumeric(character) || "_$\\".includes(character));
    return KEYWORDS.get(this.code) ?? TokenType.IDENTIFIER;
  }

  private readComment(): TokenType {
    this.take();
    if (this.take() === "/") {
      // The line break is left over and becomes part of the next white space token.
      this.takeAll((character) => character !== "\n");
      return TokenType.COMMENT;
    }
    for (;;) {
      const character = this.take();
      if (character === "") throw this.fail("Unexpected EOF in comment");
      if (character === "*" && this.takeOneOf("/")) return TokenType.COMMENT;
    }
  }

  private readRegExp(): TokenType {
    this.take();
    let isInClass = false;
    // Inside square brackets a slash is an ordinary character, so `/a[/]b+/` ends at its last
    // slash. An escaped character is skipped, so `\/` doesn't end the expression and `\[` doesn't
    // open a class.
    for (let character = this.take(); character !== "/" || isInClass; character = this.take()) {
      if (character === "") throw this.fail("Unexpected EOF in regular expression");
      if (character === "\\") this.take();
      else if (character === "[") isInClass = true;
      else if (character === "]") isInClass = false;
    }
    // Takes any lower-case letters; whether they are valid flags is decided by the `RegExp`
    // constructor in `decode`.
    this.takeAll((character) => character >= "a" && character <= "z");
    return TokenType.REGEXP;
  }

  private readSign(): TokenType {
    this.take();
    // Takes the longest sign: `>>>` grows through `>` and `>>`, while `--` is no sign, so `a--b`
    // gives two `SUB` tokens. Without the test for the end this would loop forever after a sign
    // such as `+`, since adding the empty text leaves a known sign and `take` no longer moves.
    while (this.peek() !== "" && SIGNS.has(this.code + this.peek())) this.take();
    const type = SIGNS.get(this.code);
    if (type !== undefined) return type;
    if (this.code === "=") throw new IllegalArgumentError("Unexpected assignment in expression");
    throw this.fail(`Unexpected character '${this.code}'`);
  }

  private isDivisionAfter(type: TokenType): boolean {
    switch (type) {
      case TokenType.WHITESPACE:
      case TokenType.COMMENT:
      case TokenType.PERIOD:
      case TokenType.EOF:
        return this.division;
      case TokenType.IDENTIFIER:
      case TokenType.NUMBER:
      case TokenType.STRING:
      case TokenType.REGEXP:
      case TokenType.RIGHT_SQUARE:
        return true;
      case TokenType.LEFT_PAREN:
        this.openParentheses++;
        return false;
      case TokenType.RIGHT_PAREN:
        if (this.openParentheses === 0) return false;
        this.openParentheses--;
        return true;
      default:
        return false;
    }
  }

  /** The empty text stands for the end. */
  private peek(ahead = 0): string {
    return this.characters[this.offset + ahead] ?? "";
  }

  /**
   * The only place that moves the cursor, which keeps offset, line and column in step. At the end
   * it returns the empty text and changes nothing.
   */
  private take(): string {
    const character = this.peek();
    if (character === "") return character;
    this.code += character;
    this.offset++;
    if (character === "\n") {
      this.line++;
      this.column = 1;
    } else {
      this.column++;
    }
    return character;
  }

  private takeOneOf(characters: string): boolean {
    // Every string includes the empty text, so at the end of the source the first test passes and
    // the second has to give the false.
    return characters.includes(this.peek()) && this.take() !== "";
  }

  /** Returns whether there was at least one. */
  private takeAll(test: CharacterTest): boolean {
    const start = this.offset;
    // The end is tested apart because a test such as "not a line break" accepts the empty text and
    // would never stop.
    while (this.peek() !== "" && test(this.peek())) this.take();
    return this.offset > start;
  }

  private fail(message: string): ExpressionError {
    return new ExpressionError(message, this.begin);
  }
}

function decode(type: TokenType, code: string): TokenValue {
  switch (type) {
    case TokenType.BOOLEAN:
      return code === "true";
    case TokenType.NUMBER:
      return Number(code);
    case TokenType.STRING:
      // Cuts off the quotes before the escapes are resolved.
      return unescapeBackslashes(code.slice(1, -1));
    case TokenType.IDENTIFIER:
    case TokenType.WHITESPACE:
    case TokenType.COMMENT:
      return code;
    case TokenType.REGEXP: {
      const match = REGEXP_PATTERN.exec(code);
      if (!match) throw new IllegalArgumentError("REGEXP_PATTERN didn't match");
      return new RegExp(match[1], match[2]);
    }
    default:
      return null;
  }
}
