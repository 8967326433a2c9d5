/*
 * Turns a stream of tokens into one expression tree by recursive descent with backtracking.
 * Control falls from expression through conditional, the binary levels, unary and the chains of
 * calls and members down to primary, which returns to expression inside brackets. The rules share
 * the cursor and the list of tokens; the reader is asked only when the cursor passes the end of
 * that list, so going back never reads a token twice. take and advance move the cursor on, and
 * attempt puts it back when a rule fails.
 */
import { ExpressionError, type ExpressionPosition } from "./ExpressionError";
import {
  ArrayLiteral,
  BinaryExpression,
  CallExpression,
  ConditionalExpression,
  type Expression,
  FunctionExpression,
  Identifier,
  Literal,
  MemberExpression,
  NewExpression,
  ObjectLiteral,
  type Property,
  UnaryExpression,
} from "./nodes";
import { type Token, TokenType } from "./Token";
import type { TokenReader } from "./TokenReader";

/** From the loosest to the tightest; each level groups from the left, the exponent too. */
const BINARY_LEVELS: readonly (readonly TokenType[])[] = [
  [TokenType.OR],
  [TokenType.AND],
  [TokenType.NULLISH],
  [TokenType.BITOR],
  [TokenType.BITXOR],
  [TokenType.BITAND],
  [TokenType.EQ, TokenType.SHEQ, TokenType.NE, TokenType.SHNE],
  [TokenType.LT, TokenType.GT, TokenType.LE, TokenType.GE, TokenType.INSTANCEOF, TokenType.IN],
  [TokenType.LSH, TokenType.RSH, TokenType.URSH],
  [TokenType.ADD, TokenType.SUB],
  [TokenType.MUL, TokenType.DIV, TokenType.MOD],
  [TokenType.POW],
];

const UNARY = [TokenType.BITNOT, TokenType.NOT, TokenType.SUB, TokenType.ADD, TokenType.TYPEOF];
const LITERALS = [
  TokenType.STRING,
  TokenType.NUMBER,
  TokenType.BOOLEAN,
  TokenType.NULL,
  TokenType.REGEXP,
];

/** What a rule has read, or null when it doesn't match. */
type Match<T = Expression> = T | null;

/**
 * Builds the syntax tree of one expression. Rules report no errors: one that doesn't match leaves the
 * cursor where it was, so the only syntax error names the first token that no rule could take.
 */
export class Parser {
  /** The significant tokens read so far. */
  private readonly tokens: Token[] = [];
  /**
   * Index of the current token; it is -1 only until the constructor's first advance.
   */
  private cursor = -1;
  /** By first token. Without it, going back over a broken text doubles the work at each nesting. */
  private readonly known = new Map<number, { readonly node: Match; readonly end: number }>();

  constructor(private readonly reader: TokenReader) {
    this.advance();
  }

  parse(): Expression {
    const node = this.expression();
    // A tree alone is not enough: in "a b" the rules stop after "a", and the rest must raise the
    // error.
    if (node && this.token.is(TokenType.EOF)) return node;
    // In "a + )" the plus is named, because the missing right side puts the cursor back before the
    // operator.
    throw new ExpressionError(`Unexpected token '${this.token}'`, this.token.begin);
  }

  private expression(): Match {
    const start = this.cursor;
    // node must stand before end, as the cursor is to be read after conditional has moved it.
    // Failures are remembered too, with an end equal to the start.
    const result = this.known.get(start) ?? { node: this.conditional(), end: this.cursor };
    this.known.set(start, result);
    this.cursor = result.end;
    return result.node;
  }

  private conditional(): Match {
    const position = this.token.begin;
    const condition = this.binary(0);
    if (!condition) return null;
    // Without a complete "? :" part the cursor returns to the question mark and the condition
    // stands alone. Both branches are full expressions, so "a ? b : c ? d : e" nests in the last
    // one.
    const conditional = this.attempt(() => {
      const ifTrue = this.take(TokenType.HOOK) && this.expression();
      const ifFalse = ifTrue && this.take(TokenType.COLON) && this.expression();
      return ifFalse && new ConditionalExpression(position, condition, ifTrue, ifFalse);
    });
    return conditional ?? condition;
  }

  /**
   * Operands come from the next tighter level: in "a + b * c" the right side of the plus is
   * already the whole product. Past the last level come the unary operators, so a minus before a
   * power belongs to its base.
   */
  private binary(level: number): Match {
    if (level === BINARY_LEVELS.length) return this.unary();
    return this.extend(this.binary(level + 1), (left) => {
      const operator = this.take(...BINARY_LEVELS[level]);
      const right = operator && this.binary(level + 1);
      return right && new BinaryExpression(operator.begin, operator.code, left, right);
    });
  }

  private unary(): Match {
    // The order matters: newWithoutArguments tried first would take only "new X" from "new X(1)"
    // and leave the arguments over.
    if (!this.token.is(...UNARY)) return this.optionalChain() ?? this.newWithoutArguments();
    return this.attempt(() => {
      const operator = this.advance();
      const operand = this.unary();
      return operand && new UnaryExpression(operator.begin, operator.code, operand);
    });
  }

  private optionalChain(): Match {
    const start = this.callChain();
    return this.extend(start, (object) => {
      // While nothing optional has been read, callChain has already taken the plain calls, so the
      // chain ends. After an optional step, a call is marked optional too, as in "a?.b(c)".
      if (!this.take(TokenType.HOOK)) return object === start ? null : this.call(object, true);
      // A question mark without a period may belong to a conditional, so null makes attempt give
      // it back.
      if (!this.take(TokenType.PERIOD)) return null;
      return this.call(object, true) ?? this.namedMember(this.token.begin, object, true);
    });
  }

  private callChain(): Match {
    return this.extend(this.memberChain(), (object) => this.call(object) ?? this.member(object));
  }

  private memberChain(): Match {
    if (!this.token.is(TokenType.NEW)) {
      return this.extend(this.arrowFunction() ?? this.primary(), (object) => this.member(object));
    }
    return this.attempt(() => {
      const position = this.advance().begin;
      // The constructor is read without calls, so in "new a.b(c)" the arguments go to the new
      // expression. In "new new X(a)(b)" the inner one takes (a) and the outer one (b).
      const init = this.memberChain();
      const args = init && this.list(() => this.expression());
      return args && new NewExpression(position, init, args);
    });
  }

  private newWithoutArguments(): Match {
    return this.attempt(() => {
      const keyword = this.take(TokenType.NEW);
      // memberChain covers an inner new with arguments, the recursion one without, as in "new new
      // X".
      const init = keyword && (this.memberChain() ?? this.newWithoutArguments());
      return init && new NewExpression(keyword.begin, init, []);
    });
  }

  private call(func: Expression, optional = false): Match {
    const position = this.token.begin;
    const args = this.list(() => this.expression());
    return args && new CallExpression(position, func, args, optional);
  }

  private member(object: Expression): Match {
    const position = this.token.begin;
    // When no name follows, the period stays taken here; the attempt around each step in extend
    // gives it back.
    if (this.take(TokenType.PERIOD)) return this.namedMember(position, object, false);
    const name = this.enclosed(TokenType.LEFT_SQUARE, TokenType.RIGHT_SQUARE, () =>
      this.expression(),
    );
    return name && new MemberExpression(position, object, name);
  }

  private namedMember(position: ExpressionPosition, object: Expression, optional: boolean): Match {
    const name = this.take(TokenType.IDENTIFIER);
    // The name becomes a literal, so "a.b" and "a["b"]" give the same form of node.
    return (
      name && new MemberExpression(position, object, new Literal(name.begin, name.code), optional)
    );
  }

  private arrowFunction(): Match {
    // An identifier or a parenthesis can also start a plain value, so this is tried before primary
    // and undone when no arrow follows.
    return this.attempt(() => {
      const position = this.token.begin;
      const single = this.identifier();
      const params = single ? [single] : this.list(() => this.identifier());
      const body = params && this.take(TokenType.ARROW) && this.expression();
      return body && new FunctionExpression(position, params, body);
    });
  }

  private primary(): Match {
    const position = this.token.begin;
    return (
      this.identifier() ??
      this.literal(...LITERALS) ??
      this.enclosed(
        TokenType.LEFT_SQUARE,
        TokenType.RIGHT_SQUARE,
        () => new ArrayLiteral(position, this.elements()),
      ) ??
      this.enclosed(
        TokenType.LEFT_BRACE,
        TokenType.RIGHT_BRACE,
        () => new ObjectLiteral(position, this.properties()),
      ) ??
      this.enclosed(TokenType.LEFT_PAREN, TokenType.RIGHT_PAREN, () => this.expression())
    );
  }

  private identifier(): Match<Identifier> {
    const token = this.take(TokenType.IDENTIFIER);
    return token && new Identifier(token.begin, token.code);
  }

  private literal(...types: readonly TokenType[]): Match<Literal> {
    const token = this.take(...types);
    return token && new Literal(token.begin, token.value);
  }

  /** A number counts holes. */
  private elements(): (Expression | number)[] {
    const elements: (Expression | number)[] = [];
    do {
      let holes = 0;
      // The comma after an element is taken by the loop's condition, so only further commas are
      // holes: "[a,,b]" gives a, 1, b, while "[a,]" gives just a.
      while (this.take(TokenType.COMMA)) holes++;
      if (holes > 0) elements.push(holes);
      const element = this.expression();
      if (!element) break;
      elements.push(element);
    } while (this.take(TokenType.COMMA));
    return elements;
  }

  private properties(): Property[] {
    const properties = this.separated(() => {
      const key = this.identifier() ?? this.literal(TokenType.STRING, TokenType.NUMBER);
      const value = key && this.take(TokenType.COLON) && this.expression();
      return value && { key, value };
    });
    // separated gives back a comma that no property follows, so a trailing one is taken here.
    // Argument lists have no such step and don't match with one.
    this.take(TokenType.COMMA);
    return properties;
  }

  /** Arguments or parameters, with their parentheses. */
  private list<T>(item: () => Match<T>): Match<T[]> {
    return this.enclosed(TokenType.LEFT_PAREN, TokenType.RIGHT_PAREN, () => this.separated(item));
  }

  private separated<T>(item: () => Match<T>): T[] {
    const items: T[] = [];
    let next = this.attempt(item);
    while (next) {
      items.push(next);
      next = this.attempt(() => this.take(TokenType.COMMA) && item());
    }
    return items;
  }

  private enclosed<T>(open: TokenType, close: TokenType, content: () => Match<T>): Match<T> {
    return this.attempt(() => {
      // The content must be truthy to count as a match. An empty array is, so "()" gives an empty
      // list and not a failure.
      const result = this.take(open) && content();
      return result && this.take(close) && result;
    });
  }

  /** Applies a step to a node for as long as it matches. */
  private extend(start: Match, step: (node: Expression) => Match): Match {
    let node = start;
    while (node) {
      const current = node;
      // Each matching step must take at least one token, or this loop would not end.
      node = this.attempt(() => step(current));
      if (!node) return current;
    }
    return null;
  }

  private attempt<T>(rule: () => Match<T>): Match<T> {
    const start = this.cursor;
    const result = rule();
    // Only null marks a failure; a rule that returned false or undefined would leave the cursor
    // moved.
    if (result === null) this.cursor = start;
    return result;
  }

  private get token(): Token {
    return this.tokens[this.cursor];
  }

  private take(...types: readonly TokenType[]): Match<Token> {
    return this.token.is(...types) ? this.advance() : null;
  }

  /** Returns the token that the cursor leaves. */
  private advance(): Token {
    const left = this.token;
    this.cursor++;
    // Runs only at the end of the list and skips whitespace and comments until a significant token
    // is added. No rule takes the EOF token, so the reader isn't asked for more after it.
    while (this.cursor === this.tokens.length) {
      const token = this.reader.read();
      if (!token.is(TokenType.WHITESPACE, TokenType.COMMENT)) this.tokens.push(token);
    }
    return left;
  }
}
