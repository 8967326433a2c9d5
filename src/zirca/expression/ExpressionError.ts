import { error, RuntimeException } from "../errors";

/** A place in the text of an expression. It counts code points; only a line feed ends a line. */
export class ExpressionPosition {
  constructor(
    readonly offset = 0,
    readonly line = 1,
    readonly column = 1,
  ) {}

  toString(): string {
    return `at line ${this.line} column ${this.column}`;
  }
}

/** An expression that can't be read or evaluated. The message ends with the place of the fault. */
@error("ExpressionError")
export class ExpressionError extends RuntimeException {
  constructor(
    message: string,
    readonly position: ExpressionPosition,
  ) {
    super(`${message} ${position}`);
  }
}
