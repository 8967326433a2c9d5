/*
 * Holds the kinds of token and the read-only record of one token: its kind, its text, its decoded
 * value and the two positions that enclose it.
 */
import type { ExpressionPosition } from "./ExpressionError";

export enum TokenType {
  WHITESPACE,
  COMMENT,
  IDENTIFIER,
  LEFT_PAREN,
  RIGHT_PAREN,
  LEFT_BRACE,
  RIGHT_BRACE,
  LEFT_SQUARE,
  RIGHT_SQUARE,
  PERIOD,
  BITNOT,
  HOOK,
  COMMA,
  COLON,
  STRING,
  REGEXP,
  BOOLEAN,
  NUMBER,
  NULL,
  TYPEOF,
  INSTANCEOF,
  BITXOR,
  LT,
  LSH,
  LE,
  EQ,
  SHEQ,
  GT,
  GE,
  RSH,
  URSH,
  BITOR,
  OR,
  SUB,
  NOT,
  NE,
  SHNE,
  MUL,
  BITAND,
  AND,
  MOD,
  ADD,
  DIV,
  EOF,
  IN,
  POW,
  NEW,
  ARROW,
  NULLISH,
}

export type TokenValue = string | number | boolean | RegExp | null;

/** One word or sign of an expression: `code` as it was written, `value` what it stands for. */
export class Token {
  constructor(
    readonly type: TokenType,
    readonly begin: ExpressionPosition,
    readonly end: ExpressionPosition,
    readonly code: string,
    readonly value: TokenValue,
  ) {}

  /**
   * Counts in the reader's offsets, which step by whole characters, so `'😀'` has size 3 although
   * its `code.length` is 4.
   */
  get size(): number {
    return this.end.offset - this.begin.offset;
  }

  is(...types: readonly TokenType[]): boolean {
    return types.includes(this.type);
  }

  /**
   * A falsy value is left out, so the number 0 prints as `NUMBER` while 5 prints as `NUMBER(5)`.
   */
  toString(): string {
    const name = TokenType[this.type];
    return this.value ? `${name}(${this.value})` : name;
  }
}
